/*
 * Talks to the analytics backend: fetches the log configuration and submits journaled events. Both
 * go through Ask, which adds the token, waits for the response and reads it as JSON. They share
 * one Backoff, so a failure of either raises the level for both. Callers get an empty optional for
 * every failed exchange or unreadable answer.
 */
#include "analytics/client/BackendApi.h"

#include "engine/base/Errors.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"

#include <algorithm>
#include <string_view>
#include <utility>

namespace Vorsk::Dorvik::Client
{

namespace
{

// "https://host:443" of "https://host:443/any/path". A path that begins with a slash replaces the whole path.
std::string_view OriginOf(std::string_view endpoint)
{
    const std::size_t scheme = endpoint.find("://");
    if (scheme == std::string_view::npos || !endpoint.starts_with("http") || scheme + 3 == endpoint.size())
        throw Engine::ArgumentError("The endpoint is not an absolute address");
    return endpoint.substr(0, endpoint.find('/', scheme + 3));
}

} // namespace

void Backoff::Fail()
{
    _level = std::min(9, _level + 1);
    // Doubles with each level, and the random part spreads out clients that failed together. Level
    // 1 waits 2000 to 3999 ms; level 9, the highest, 512000 to 1023999 ms.
    const std::int64_t base = std::int64_t{1000} << _level;
    const std::chrono::milliseconds interval(
        base + std::uniform_int_distribution<std::int64_t>(0, base - 1)(_random));
    _release = _clock.Monotonic() + interval;
}

BackendApi::BackendApi(const BackendAddress& address, HttpExchange exchange, const Engine::IClock& clock)
    : _configurationUrl(std::string(OriginOf(address.Endpoint)) + address.ConfigurationEndpoint)
    , _ingestionUrl(std::string(OriginOf(address.Endpoint)) + address.IngestionEndpoint)
    , _token(address.AuthorizationToken)
    , _exchange(std::move(exchange))
    , _backoff(clock)
{
}

std::optional<LogConfiguration> BackendApi::FetchLogConfiguration()
{
    return Ask<LogConfiguration>({.Url = _configurationUrl}, "Failed to fetch log configuration");
}

std::optional<IngestionResponse> BackendApi::SubmitEvents(std::span<const std::string> lines)
{
    std::string body = "[";
    // The first exchange yields "", later ones a comma, so two lines become [a,b] and none become
    // []. Each line must already be JSON.
    for (const char* separator = ""; const std::string& line : lines)
        body.append(std::exchange(separator, ",")).append(line);
    body += ']';
    return Ask<IngestionResponse>(
        {.Method = Engine::HttpMethod::Post, .Url = _ingestionUrl, .Body = std::move(body)},
        "Failed to submit event data");
}

template <class Answer>
std::optional<Answer> BackendApi::Ask(Engine::HttpRequest request, const char* failure)
{
    if (!Available())
        return std::nullopt;
    request.Headers = {{"Authorization", "Bearer " + _token}};
    request.Timeout = std::chrono::seconds(12);
    const Engine::HttpResponse response = _exchange(std::move(request));
    std::string problem = response.Error;
    if (problem.empty())
    {
        try
        {
            // An answer that can't be parsed counts as a failure too, so Success comes only after
            // this.
            Answer answer = Engine::FromJson<Answer>(response.Body);
            _backoff.Success();
            return answer;
        }
        catch (const std::exception& error)
        {
            problem = error.what();
        }
    }
    _backoff.Fail();
    Engine::Log(Engine::LogLevel::Information, std::string(failure) + ": " + problem);
    return std::nullopt;
}

} // namespace Vorsk::Dorvik::Client
