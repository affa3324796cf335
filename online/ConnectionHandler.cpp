/*
 * Keeps the game connected to its backend. FixedTick hands out the socket's messages and, with
 * AutoReconnect, starts an attempt when the socket is closed and the back-off allows it. An
 * attempt closes the old connection, signs in if needed, sets the headers and waits until the
 * socket opens or closes. The socket's callbacks end that wait, feed the back-off and drop a login
 * that may be at fault. _isConnecting keeps attempts from overlapping.
 */
#include "online/ConnectionHandler.h"

#include "core/Debug.h"
#include "engine/base/Application.h"
#include "engine/base/Log.h"
#include "engine/net/IWebsocket.h"
#include "online/BackOffController.h"
#include "online/CookieManager.h"
#include "online/ISignInService.h"
#include "online/OnlineEnvironment.h"

#include <exception>
#include <optional>
#include <string>
#include <utility>

namespace Vorsk::Shared::Online
{

ConnectionHandler::ConnectionHandler(const OnlineEnvironment& environment, Engine::IWebsocket& websocket,
                                     ISignInService& signInService, BackOffController& backOffController,
                                     CookieManager& cookieManager, const Engine::IApplication& application)
    : _webSocket(websocket)
    , _signInService(signInService)
    , _backOffController(backOffController)
    , _cookieManager(cookieManager)
    , _application(application)
    , _isOnline(environment.IsOnline())
{
    if (!_isOnline)
        Debug::Log("No backend is set, so the game plays offline.");
    _opened = _webSocket.OnOpen.Connect([this] { OnOpen(); });
    _failed = _webSocket.OnError.Connect([this](std::string_view error) { OnError(error); });
    _closed = _webSocket.OnClose.Connect([this](Engine::WebsocketCloseCode code) { OnClose(code); });
}

void ConnectionHandler::FixedTick()
{
    _webSocket.DispatchMessages();
    if (AutoReconnect && !_isConnecting && IsClosed() && _backOffController.CanConnect())
        _tasks.Start(Connect());
}

Engine::Task<> ConnectionHandler::Connect()
{
    if (!_isOnline)
        co_return;
    if (_isConnecting)
    {
        // Who has signed out waits for the account that comes then.
        if (!_signInService.IsSignedIn())
            co_await _attempt;
        // A signed-in caller returns while the attempt still runs, so the end of Connect doesn't
        // mean that there is a connection.
        co_return;
    }
    _isConnecting = true;
    // A fresh one for those who join this attempt. RunAttemptAsync completes it on failure too, so
    // they don't wait forever.
    _attempt = {};
    co_await _tasks.Run(RunAttemptAsync());
}

Engine::Task<> ConnectionHandler::RunAttemptAsync()
{
    try
    {
        // A connection opened with a login that was given up meanwhile is that of the account before.
        do
            co_await ConnectAsync();
        while (HasSignedOutMeanwhile());
    }
    catch (...)
    {
        _backOffController.IncrementFails();
        Debug::LogError("Could not connect: " + Engine::Describe(std::current_exception()));
    }
    _isConnecting = false;
    _attempt.Complete();
}

Engine::Task<> ConnectionHandler::ConnectAsync()
{
    // Tells OnClose that this close is our own: it must neither count as a failure nor sign the
    // player out.
    _isClosing = true;
    co_await _webSocket.CloseAsync();
    _isClosing = false;
    // Checked here too, since Connect can be called without FixedTick's check, and closing takes
    // time.
    if (!_backOffController.CanConnect())
        co_return;
    if (!_signInService.IsSignedIn() && !co_await SignInAsync())
        co_return;

    Engine::HttpHeaders headers{{"X-Client-Version", _application.Version()},
                                {"Authorization", "Bearer " + _signInService.Login().token}};
    if (const std::optional<Cookie> cookie = _cookieManager.GetCookie())
        headers.emplace_back("Cookie", cookie->ToCookieString());
    _webSocket.SetHeaders(std::move(headers));

    // Renewed before Connect, so that an answer that comes at once isn't lost. OnOpen and OnClose
    // complete it; OnError doesn't.
    _openedOrClosed = {};
    _webSocket.Connect();
    co_await _openedOrClosed;
}

Engine::Task<bool> ConnectionHandler::SignInAsync()
{
    const Result<LoginResponse> login = co_await _signInService.SignIn();
    if (login.HasError())
    {
        _backOffController.IncrementFails();
        Debug::LogWarning("Could not sign in: " + login.ErrorMessage);
    }
    co_return !login.HasError();
}

bool ConnectionHandler::HasSignedOutMeanwhile() const
{
    // A socket that has closed meanwhile doesn't repeat the attempt at once; that is left to
    // FixedTick and the back-off.
    const Engine::WebsocketState state = _webSocket.State();
    return (state == Engine::WebsocketState::Connecting || state == Engine::WebsocketState::Open) &&
           !_signInService.IsSignedIn();
}

bool ConnectionHandler::IsConnected() const
{
    return _webSocket.State() == Engine::WebsocketState::Open;
}

bool ConnectionHandler::IsClosed() const
{
    return _webSocket.State() == Engine::WebsocketState::Closed ||
           _webSocket.State() == Engine::WebsocketState::Aborted;
}

void ConnectionHandler::OnOpen()
{
    _backOffController.Open();
    _openedOrClosed.Complete();
    // Completing the wait may let the attempt go on and close a connection whose player has signed
    // out, so the state is read again.
    if (IsConnected())
        OnConnected.Raise();
}

void ConnectionHandler::OnError(std::string_view error)
{
    // The login may be what the backend refuses.
    _signInService.SignOut();
    Debug::LogWarning("Could not open the connection: " + std::string(error));
}

void ConnectionHandler::OnClose(Engine::WebsocketCloseCode code)
{
    const bool hasHeld = _backOffController.Close();
    // A normal close after 15 seconds costs nothing. An abnormal one then counts as the first
    // failure, since Close has reset the row: 2 seconds of pause. After 3 seconds any close adds
    // to the row, so three failures become four and the pause 16 seconds.
    if (!_isClosing && (code != Engine::WebsocketCloseCode::Normal || !hasHeld))
        _backOffController.IncrementFails();
    if (!_isClosing && !hasHeld) // some servers look at the login only when the connection is open
        _signInService.SignOut();
    // Also ends the wait of an attempt whose connection never opened.
    _openedOrClosed.Complete();
}

} // namespace Vorsk::Shared::Online
