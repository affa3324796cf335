#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "online/IRequestSender.h"

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>

namespace Engine
{
class IWebsocket;
}

namespace Vorsk::Shared::Online
{

class NotificationHandlerRegistry;

// Speaks the backend's protocol. A message has five fields with colons between them: the version "1", the
// kind, the number of the request, the method and a body, which may hold colons of its own.
//
//     1:REQ:7:FriendService.RemoveFriend:{"id":42}                 a request
//     1:RES:7::{"targetUser":{"id":42},"error":0}                  its answer
//     1:ERR:7::No such friend                                      or its failure
//     1:NOT::FriendService.OnFriendOnline:{"id":42,"online":true}  a notification
class WebsocketRequestHandler final : public IRequestSender
{
public:
    WebsocketRequestHandler(Engine::IWebsocket& websocket, NotificationHandlerRegistry& notifications,
                            Engine::FrameClock& clock);

private:
    struct PendingRequest
    {
        Engine::FrameClock::Duration Deadline;
        Engine::Completion<Result<std::string>> Answer = {};
    };

    Engine::Task<Result<std::string>> SendTextAsync(std::string_view method, std::string request) override;
    void Read(std::string_view message);
    void EndRequest(std::string_view id, Result<std::string> result);
    void Notify(std::string_view name, std::string_view payload);
    Engine::Task<> EndLateRequestsAsync();

    Engine::IWebsocket& _webSocket;
    NotificationHandlerRegistry& _notificationRegistry;
    Engine::FrameClock& _clock;
    std::uint32_t _requestIdCounter = 0;
    std::deque<PendingRequest> _pendingRequests; // the last one has the id before the counter
    Engine::Connection _messages;
    Engine::Connection _closed;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared::Online
