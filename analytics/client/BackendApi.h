#pragma once

#include "analytics/client/LogConfiguration.h"
#include "engine/base/Clock.h"
#include "engine/net/IHttpClient.h"

#include <boost/describe/class.hpp>

#include <chrono>
#include <cstdint>
#include <functional>
#include <optional>
#include <random>
#include <span>
#include <string>

namespace Vorsk::Dorvik::Client
{

// Sends a request and waits for the answer.
using HttpExchange = std::function<Engine::HttpResponse(Engine::HttpRequest)>;

// After n failures in a row nothing is sent for 2^n to 2^(n+1) seconds, with n up to 9.
class Backoff
{
public:
    explicit Backoff(const Engine::IClock& clock)
        : _clock(clock)
    {
    }

    bool TryAcquire() const { return _level == 0 || _clock.Monotonic() >= _release; }
    void Success() { _level = 0; }
    void Fail();

private:
    const Engine::IClock& _clock;
    std::minstd_rand _random{std::random_device()()};
    int _level = 0;
    std::chrono::nanoseconds _release{};
};

struct IngestionResponse
{
    std::int32_t published = 0;
    std::int64_t config = 0; // the version of the configuration that the server has now
};
BOOST_DESCRIBE_STRUCT(IngestionResponse, (), (published, config))

struct BackendAddress
{
    std::string Endpoint;
    std::string ConfigurationEndpoint = "/configuration";
    std::string IngestionEndpoint = "/ingestion";
    std::string AuthorizationToken;
};

// The server that takes the events. A request without a usable answer answers nothing, and holds back the
// next ones.
class BackendApi
{
public:
    // Throws an ArgumentError when the endpoint is no address of a web server.
    BackendApi(const BackendAddress& address, HttpExchange exchange, const Engine::IClock& clock);

    bool Available() const { return _backoff.TryAcquire(); }
    std::optional<LogConfiguration> FetchLogConfiguration();
    std::optional<IngestionResponse> SubmitEvents(std::span<const std::string> lines);

private:
    template <class Answer>
    std::optional<Answer> Ask(Engine::HttpRequest request, const char* failure);

    std::string _configurationUrl;
    std::string _ingestionUrl;
    std::string _token;
    HttpExchange _exchange;
    Backoff _backoff;
};

} // namespace Vorsk::Dorvik::Client
