#pragma once

#include "core/storage/Backend.h"
#include "engine/base/Completion.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"

#include <string_view>

namespace Engine
{
class IApplication;
class IWebsocket;
enum class WebsocketCloseCode : int;
} // namespace Engine

namespace Vorsk::Shared::Online
{

class BackOffController;
class CookieManager;
class ISignInService;
struct OnlineEnvironment;

// Keeps the game connected: signs in, opens the websocket, and does so again whenever it has closed. What the
// backend sends is handled inside the fixed step.
class ConnectionHandler final : public IConnectionHandler, public Engine::IFixedTickable
{
public:
    ConnectionHandler(const OnlineEnvironment& environment, Engine::IWebsocket& websocket,
                      ISignInService& signInService, BackOffController& backOffController,
                      CookieManager& cookieManager, const Engine::IApplication& application);

    Engine::Task<> Connect() override;
    bool IsConnected() const override;
    void FixedTick() override;

private:
    Engine::Task<> RunAttemptAsync();
    Engine::Task<> ConnectAsync();
    Engine::Task<bool> SignInAsync();
    bool HasSignedOutMeanwhile() const;
    bool IsClosed() const;
    void OnOpen();
    void OnError(std::string_view error);
    void OnClose(Engine::WebsocketCloseCode code);

    Engine::IWebsocket& _webSocket;
    ISignInService& _signInService;
    BackOffController& _backOffController;
    CookieManager& _cookieManager;
    const Engine::IApplication& _application;
    const bool _isOnline;
    bool _isConnecting = false;
    bool _isClosing = false; // by our own wish
    Engine::Completion<> _attempt;
    Engine::Completion<> _openedOrClosed;
    Engine::Connection _opened;
    Engine::Connection _failed;
    Engine::Connection _closed;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared::Online
