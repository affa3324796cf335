#pragma once

#include "core/storage/Backend.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "online/IRequestSender.h"
#include "online/NotificationHandlerRegistry.h"

// What the backend's services are declared with. A service is a list of its operations and notifications:
//
//     struct FriendService : BackendService
//     {
//         Notification<PlayerOnline> OnFriendOnline{*this, "FriendService.OnFriendOnline"};
//         Operation<PlayerId, Response> RemoveFriend{*this, "FriendService.RemoveFriend"};
//     };
namespace Vorsk::Shared::Online
{

struct BackendService
{
    IRequestSender& Requests;
    NotificationHandlerRegistry& Notifications;
};

// To be called like a function. The request is sent at once; failures of any kind are in the result.
template <class Request, class Response>
class Operation
{
public:
    Operation(const BackendService& service, const char* method)
        : _requests(&service.Requests)
        , _method(method)
    {
    }

    Engine::Task<Result<Response>> operator()(const Request& request) const
    {
        return _requests->SendRequest<Response>(_method, request);
    }

private:
    IRequestSender* _requests;
    const char* _method;
};

// Raised inside the connection's fixed step. Who isn't listening then misses it.
template <class T>
class Notification : public Engine::Event<const T&>
{
public:
    Notification(const BackendService& service, const char* name)
    {
        service.Notifications.Register<T>(name, [this](const T& payload) { this->Raise(payload); });
    }
    Notification(const Notification&) = delete;
    Notification& operator=(const Notification&) = delete;
};

} // namespace Vorsk::Shared::Online
