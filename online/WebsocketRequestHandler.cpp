/*
 * Turns calls into numbered text frames on one websocket and matches the answers to the callers
 * that wait. SendTextAsync queues a PendingRequest for each frame it sends; Read splits what
 * arrives and passes answers and failures to EndRequest, notifications to the registry. The queue
 * holds consecutive ids, so a position follows from an id, and entries leave it only at the front.
 * EndLateRequestsAsync, started by the constructor, looks each frame for requests past their
 * deadline.
 */
#include "online/WebsocketRequestHandler.h"

#include "core/Debug.h"
#include "engine/base/Log.h"
#include "engine/base/ParseNumber.h"
#include "engine/net/IWebsocket.h"
#include "online/NotificationHandlerRegistry.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <exception>
#include <optional>
#include <utility>

namespace Vorsk::Shared::Online
{

namespace
{

using namespace std::chrono_literals;

constexpr auto answerTimeout = 5s;
constexpr auto farewell = 100ms; // in which the last answers of a closed connection are read

struct Frame
{
    // Views into the message given to Split, valid only as long as its text, so Read copies the
    // body for EndRequest.
    std::string_view Version, Kind, Id, Method, Body;
};

std::optional<Frame> Split(std::string_view message)
{
    std::array<std::string_view, 4> fields;
    for (std::string_view& field : fields)
    {
        const std::size_t end = message.find(':');
        if (end == std::string_view::npos)
            return {};
        field = message.substr(0, end);
        message.remove_prefix(end + 1);
    }
    // What is left after the fourth colon is the body, colons included: 1:RES:7::{"a":1} leaves
    // {"a":1}. Fewer than four colons give no frame.
    return Frame{fields[0], fields[1], fields[2], fields[3], message};
}

} // namespace

WebsocketRequestHandler::WebsocketRequestHandler(Engine::IWebsocket& websocket,
                                                 NotificationHandlerRegistry& notifications,
                                                 Engine::FrameClock& clock)
    : _webSocket(websocket)
    , _notificationRegistry(notifications)
    , _clock(clock)
{
    _messages = _webSocket.OnMessage.Connect([this](std::string_view message) { Read(message); });
    _closed = _webSocket.OnClose.Connect(
        [this](Engine::WebsocketCloseCode)
        {
            // Only shortens: a request with 3 s left now has 100 ms, one with 20 ms left keeps
            // them.
            for (PendingRequest& pending : _pendingRequests)
                pending.Deadline = std::min(pending.Deadline, _clock.Now() + farewell);
        });
    _tasks.Start(EndLateRequestsAsync());
}

Engine::Task<Result<std::string>> WebsocketRequestHandler::SendTextAsync(std::string_view method,
                                                                         std::string request)
{
    if (_webSocket.State() != Engine::WebsocketState::Open)
        co_return Result<std::string>::Error("Websocket not connected");

    std::string frame = "1:REQ:" + std::to_string(_requestIdCounter++) + ':';
    frame.append(method).append(":").append(request);
    _webSocket.Send(std::move(frame));

    PendingRequest& pending = _pendingRequests.emplace_back(PendingRequest{_clock.Now() + answerTimeout});
    co_return co_await pending.Answer;
}

void WebsocketRequestHandler::Read(std::string_view message)
{
    const std::optional<Frame> frame = Split(message);
    if (!frame || message.starts_with("FATAL"))
        return;
    if (frame->Kind == "RES")
        EndRequest(frame->Id, Result<std::string>::Success(std::string(frame->Body)));
    else if (frame->Kind == "ERR")
    {
        const std::string reason(frame->Body.empty() ? "The backend gave no reason" : frame->Body);
        Debug::LogWarning("The backend refused " + std::string(frame->Method) + ": " + reason);
        EndRequest(frame->Id, Result<std::string>::Error(reason));
    }
    else if (frame->Kind == "NOT")
        Notify(frame->Method, frame->Body);
}

void WebsocketRequestHandler::EndRequest(std::string_view idText, Result<std::string> result)
{
    const std::optional<std::uint32_t> id = Engine::ParseNumber<std::uint32_t>(idText);
    if (!id)
        return;
    // Ids follow one another and wrap, and so does this distance. Too large is an id that no longer waits.
    const std::uint32_t age = _requestIdCounter - 1 - *id;
    if (age >= _pendingRequests.size())
        return;
    // With the counter at 8 and ids 5, 6 and 7 waiting, an answer to 6 has age 1 and index 3 - 1 -
    // 1 = 1. An answer to 4 has age 3 and was dropped above.
    _pendingRequests[_pendingRequests.size() - 1 - age].Answer.Complete(std::move(result));
    // One answered early stays until those before it have ended, or positions would no longer
    // follow from ids.
    while (!_pendingRequests.empty() && _pendingRequests.front().Answer.IsDone())
        _pendingRequests.pop_front();
}

void WebsocketRequestHandler::Notify(std::string_view name, std::string_view payload)
{
    // A throwing handler is logged here, or its exception would pass through Read into the
    // socket's event.
    try
    {
        _notificationRegistry.TryInvoke(std::string(name), payload);
    }
    catch (...)
    {
        Debug::LogError("The notification " + std::string(name) +
                        " failed: " + Engine::Describe(std::current_exception()));
    }
}

Engine::Task<> WebsocketRequestHandler::EndLateRequestsAsync()
{
    for (;;)
    {
        co_await _clock.NextFrame();
        // Deadlines rise or stay equal from front to back, since all get the same timeout when
        // sent and a close cuts them alike. So the first that isn't due ends the search.
        while (!_pendingRequests.empty() && _pendingRequests.front().Deadline <= _clock.Now())
        {
            // The frame was sent, so the backend may have acted on it all the same.
            _pendingRequests.front().Answer.Complete(Result<std::string>::Error("Websocket Timeout", true));
            _pendingRequests.pop_front();
        }
    }
}

} // namespace Vorsk::Shared::Online
