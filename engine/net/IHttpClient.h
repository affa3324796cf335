#pragma once

#include "engine/base/Task.h"

#include <chrono>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Engine
{

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

enum class HttpMethod
{
    Get,
    Post
};

struct HttpRequest
{
    HttpMethod Method = HttpMethod::Get;
    std::string Url = {};
    HttpHeaders Headers = {};
    std::string ContentType = {}; // no such header when empty
    std::string Body = {};
    std::chrono::milliseconds Timeout = std::chrono::seconds(30); // real time, for the whole exchange
};

struct HttpResponse
{
    int Status = 0; // 0 when no answer came
    HttpHeaders Headers = {};
    std::string Body = {};
    std::string Error = {}; // why there is no answer, or the refusal of the server ("404 Not Found")

    bool HasError() const { return !Error.empty(); }

    // The first header of that name, whatever its case; null when there is none.
    const std::string* Header(std::string_view name) const;
};

// One exchange with a web server. A failure of any kind is a response with an error; nothing is raised.
// Dropping the task cancels the exchange. No cookie is kept and no redirection followed.
//
//     HttpRequest request{.Url = environment.ReleaseInfoUrl()};
//     const HttpResponse response = co_await WithTimeout(clock, 7s, http.SendAsync(std::move(request)));
class IHttpClient
{
public:
    virtual ~IHttpClient() = default;

    virtual Task<HttpResponse> SendAsync(HttpRequest request) = 0;
};

} // namespace Engine
