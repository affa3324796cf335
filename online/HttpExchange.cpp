/*
 * Puts a time limit on an HTTP request and turns running out of time into an ordinary response
 * with an error.
 */
#include "online/HttpExchange.h"

#include "engine/base/Timeout.h"

#include <chrono>
#include <utility>

namespace Vorsk::Shared::Online
{

Engine::Task<Engine::HttpResponse> SendInTimeAsync(Engine::IHttpClient& http, Engine::FrameClock& clock,
                                                   Engine::HttpRequest request)
{
    try
    {
        // Awaited inside the try block, or the timeout would escape the catch below. Other
        // exceptions still reach the caller.
        co_return co_await Engine::WithTimeout(clock, std::chrono::seconds(7),
                                               http.SendAsync(std::move(request)));
    }
    catch (const Engine::TimeoutError& late)
    {
        co_return Engine::HttpResponse{.Error = late.what()};
    }
}

} // namespace Vorsk::Shared::Online
