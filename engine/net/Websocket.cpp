#include "engine/net/Websocket.h"

#include "engine/base/Completion.h"
#include "engine/base/Log.h"
#include "engine/net/NetworkThread.h"
#include "engine/net/Wire.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include <atomic>
#include <deque>
#include <optional>
#include <utility>
#include <variant>
#include <vector>

namespace Engine
{

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;

namespace
{

// Hears on the main thread what became of an attempt.
struct Listener
{
    std::function<void()> Opened;
    std::function<void(std::string)> Failed; // Closed follows
    std::function<void(WebsocketCloseCode)> Closed;
    std::function<void(std::string)> Received;
};

// When somebody was last heard: the server on the network thread, or the game on the main thread. The other
// thread asks.
struct SignOfLife
{
    explicit SignOfLife(std::shared_ptr<const IClock> clock)
        : Clock(std::move(clock))
    {
    }

    void Note() { Last = Clock->Monotonic(); }
    std::chrono::nanoseconds Age() const { return Clock->Monotonic() - Last.load(); }

    const std::shared_ptr<const IClock> Clock;
    std::atomic<std::chrono::nanoseconds> Last = {};
};

// One attempt and the connection that comes of it, on the network thread.
class Session : public std::enable_shared_from_this<Session>
{
public:
    // Streams that never compress.
    using Stream = std::variant<websocket::stream<Detail::PlainStream, false>,
                                websocket::stream<Detail::SecureStream, false>>;

    Session(Detail::NetworkThread& network, Detail::Address address, Listener listener,
            std::shared_ptr<SignOfLife> server, std::shared_ptr<const SignOfLife> game)
        : _network(network)
        , _wire(network, std::move(address))
        , _stream(_wire.To().IsSecure ? Stream(std::in_place_index<1>, network.Io(), network.Tls())
                                      : Stream(std::in_place_index<0>, network.Io()))
        , _listener(std::move(listener))
        , _server(std::move(server))
        , _game(std::move(game))
    {
    }

    void Start(HttpHeaders headers)
    {
        _wire.SetDeadline(_network.Settings().HandshakeTimeout,
                          [self = shared_from_this()] { self->Fail(self->_wire.Late()); });
        const auto onEnd = [self = shared_from_this()](std::exception_ptr error)
        {
            if (error)
                self->Fail(self->_wire.Failure(error));
        };
        std::visit(
            [&](auto& stream) {
                asio::co_spawn(_network.Io(), RunAsync(shared_from_this(), stream, std::move(headers)),
                               onEnd);
            },
            _stream);
    }

    void Send(std::string text)
    {
        _unsent.push_back(std::move(text));
        if (_unsent.size() == 1)
            SendNext();
    }

    // Without a word to the server.
    void GiveUp()
    {
        _isClosing = true;
        End(WebsocketCloseCode::Normal);
    }

    void Close()
    {
        if (std::exchange(_isClosing, true))
            return;
        if (!_isOpen)
            return End(WebsocketCloseCode::Normal);
        _wire.SetDeadline(_network.Settings().CloseTimeout,
                          [self = shared_from_this()] { self->End(WebsocketCloseCode::Normal); });
        const auto onClosed = [self = shared_from_this()](beast::error_code)
        { self->End(WebsocketCloseCode::Normal); };
        std::visit([&](auto& stream) { stream.async_close(websocket::close_code::normal, onClosed); },
                   _stream);
    }

private:
    template <class S>
    static asio::awaitable<void> RunAsync(std::shared_ptr<Session> self, S& stream, HttpHeaders headers)
    {
        co_await self->OpenAsync(stream, headers);
        self->_wire.LiftDeadline();
        self->_isOpen = true;
        self->_server->Note();
        self->_network.Tell(self->_listener.Opened);
        co_await self->ReadAsync(stream);
    }

    template <class S>
    asio::awaitable<void> OpenAsync(S& stream, const HttpHeaders& headers)
    {
        const NetworkSettings& settings = _network.Settings();
        co_await _wire.OpenAsync(stream.next_layer());

        _wire.Step = "Opening the websocket";
        stream.set_option(websocket::stream_base::timeout{
            .handshake_timeout = settings.HandshakeTimeout,
            .idle_timeout = settings.SilenceTimeout,
            .keep_alive_pings = true,
        });
        stream.set_option(websocket::stream_base::decorator(
            [&headers](websocket::request_type& request)
            {
                for (const auto& [name, value] : headers)
                    request.insert(name, value);
            }));
        stream.read_message_max(settings.MaxReceivedSize);
        beast::error_code error;
        websocket::response_type answer;
        co_await stream.async_handshake(answer, _wire.To().HostAndPort, _wire.To().Target,
                                        asio::redirect_error(asio::use_awaitable, error));
        if (error == websocket::error::upgrade_declined)
            throw std::runtime_error(Detail::StatusText(answer.result()));
        if (error)
            throw beast::system_error(error);

        // The rest of a proper close waits until the server hangs up, which it may never do.
        stream.control_callback(
            [&network = _network, &stream, server = _server, game = _game,
             known = weak_from_this()](websocket::frame_type kind, beast::string_view)
            {
                server->Note();
                if (kind == websocket::frame_type::close)
                    asio::post(network.Io(),
                               [known, code = stream.reason().code]
                               {
                                   if (const auto closed = known.lock())
                                       closed->EndWith(code);
                               });
                else if (game->Age() > network.Settings().LongestAbsence)
                    asio::post(network.Io(),
                               [known]
                               {
                                   if (const auto idle = known.lock())
                                       idle->Close();
                               });
            });
    }

    template <class S>
    asio::awaitable<void> ReadAsync(S& stream)
    {
        beast::error_code error;
        beast::flat_buffer buffer;
        for (;;)
        {
            co_await stream.async_read(buffer, asio::redirect_error(asio::use_awaitable, error));
            if (error)
                break;
            _server->Note();
            _network.Tell(
                [receive = _listener.Received, text = beast::buffers_to_string(buffer.data())]() mutable
                { receive(std::move(text)); });
            buffer.clear();
        }

        if (error == websocket::error::closed)
            EndWith(stream.reason().code);
        else
            End(WebsocketCloseCode::Abnormal, error.message());
    }

    void EndWith(std::uint16_t code)
    {
        End(code == websocket::close_code::none ? WebsocketCloseCode::Missing
                                                : static_cast<WebsocketCloseCode>(code));
    }

    void SendNext()
    {
        const auto onSent = [self = shared_from_this()](beast::error_code error, std::size_t)
        {
            // What breaks sending also breaks receiving, which ends the session.
            if (error)
                return;
            self->_unsent.pop_front();
            if (!self->_unsent.empty())
                self->SendNext();
        };
        std::visit([&](auto& stream) { stream.async_write(asio::buffer(_unsent.front()), onSent); }, _stream);
    }

    void Fail(std::string error)
    {
        if (_isClosing)
            End(WebsocketCloseCode::Normal);
        else if (Cut())
        {
            _network.Tell([failed = _listener.Failed, error = std::move(error)] { failed(error); });
            _network.Tell([closed = _listener.Closed] { closed(WebsocketCloseCode::Abnormal); });
        }
    }

    void End(WebsocketCloseCode code, const std::string& reason = {})
    {
        if (!Cut())
            return;
        // Whatever the server made of a close that we asked for.
        if (_isClosing)
            code = WebsocketCloseCode::Normal;
        else if (!reason.empty())
            Log(LogLevel::Information, "Websocket lost: " + reason);
        _network.Tell([closed = _listener.Closed, code] { closed(code); });
    }

    bool Cut()
    {
        return std::visit([&](auto& stream) { return _wire.Cut(beast::get_lowest_layer(stream)); }, _stream);
    }

    Detail::NetworkThread& _network;
    Detail::Wire _wire;
    Stream _stream;
    Listener _listener;
    std::shared_ptr<SignOfLife> _server;
    std::shared_ptr<const SignOfLife> _game;
    std::deque<std::string> _unsent;
    bool _isOpen = false;
    bool _isClosing = false;
};

} // namespace

// The state on the main thread. Sessions know it weakly: what they tell after the websocket has gone is lost.
struct Websocket::Implementation : std::enable_shared_from_this<Implementation>
{
    Implementation(Websocket& owner, Detail::NetworkThread& network, std::string url,
                   std::shared_ptr<const IClock> clock)
        : Owner(owner)
        , Network(network)
        , Url(std::move(url))
        , Server(std::make_shared<SignOfLife>(clock))
        , Game(std::make_shared<SignOfLife>(std::move(clock)))
    {
    }

    // Does something with the session on the network thread, unless it has ended.
    template <class Action>
    void WithSession(Action action)
    {
        if (auto session = Session.lock())
            asio::post(Network.Io(), [session = std::move(session), action = std::move(action)]() mutable
                       { action(*session); });
    }

    // A function that is called with this state, as long as it lives.
    template <class... Args>
    auto Calling(void (Implementation::*method)(Args...))
    {
        return [known = weak_from_this(), method](Args... args)
        {
            if (const auto self = known.lock())
                ((*self).*method)(std::move(args)...);
        };
    }

    void OnOpened()
    {
        if (State != WebsocketState::Connecting)
            return;
        State = WebsocketState::Open;
        Owner.OnOpen.Raise();
    }

    void OnFailed(std::string error) { Owner.OnError.Raise(error); }

    void OnClosed(WebsocketCloseCode code)
    {
        // Servers hang up on a phone that sleeps. Taken for a failure, it would hold up the next connection.
        if (std::exchange(IsGivenUp, false) || WasAway())
            code = WebsocketCloseCode::Normal;
        State = code == WebsocketCloseCode::Abnormal ? WebsocketState::Aborted : WebsocketState::Closed;
        // Taken out, since a handler may connect again.
        Completion<> closed = std::exchange(Closed, {});
        Owner.OnClose.Raise(code);
        closed.Complete();
    }

    void OnReceived(std::string text) { Received.push_back(std::move(text)); }

    bool WasAway() const { return Game->Age() > Network.Settings().LongestAbsence; }

    Websocket& Owner;
    Detail::NetworkThread& Network;
    const std::string Url;
    const std::shared_ptr<SignOfLife> Server;
    const std::shared_ptr<SignOfLife> Game;
    HttpHeaders Headers;
    WebsocketState State = WebsocketState::Closed;
    std::weak_ptr<Engine::Session> Session;
    bool IsGivenUp = false;
    std::vector<std::string> Received;
    Completion<> Closed;
};

Websocket::Websocket(Network& network, std::string url, std::shared_ptr<const IClock> clock)
    : _implementation(
          std::make_shared<Implementation>(*this, *network._thread, std::move(url), std::move(clock)))
{
}

Websocket::~Websocket()
{
    _implementation->WithSession([](Session& session) { session.Close(); });
}

void Websocket::SetHeaders(HttpHeaders headers)
{
    _implementation->Headers = std::move(headers);
}

void Websocket::Connect()
{
    Implementation& self = *_implementation;
    if (self.State != WebsocketState::Closed && self.State != WebsocketState::Aborted)
        return;
    self.State = WebsocketState::Connecting;
    self.Game->Note();

    const Listener listener{
        .Opened = self.Calling(&Implementation::OnOpened),
        .Failed = self.Calling(&Implementation::OnFailed),
        .Closed = self.Calling(&Implementation::OnClosed),
        .Received = self.Calling(&Implementation::OnReceived),
    };
    std::optional<Detail::Address> address = Detail::ParseAddress(self.Url);
    if (!address || !Detail::AreValid(self.Headers))
    {
        self.Network.Tell([failed = listener.Failed] { failed("The address or a header is not valid"); });
        self.Network.Tell([closed = listener.Closed] { closed(WebsocketCloseCode::Abnormal); });
        return;
    }
    const auto session =
        std::make_shared<Session>(self.Network, std::move(*address), listener, self.Server, self.Game);
    self.Session = session;
    self.WithSession([headers = self.Headers](Session& started) { started.Start(headers); });
}

Task<> Websocket::CloseAsync()
{
    Implementation& self = *_implementation;
    if (self.State == WebsocketState::Closed || self.State == WebsocketState::Aborted)
        co_return;
    if (self.State != WebsocketState::Closing)
        self.WithSession([](Session& session) { session.Close(); });
    self.State = WebsocketState::Closing;
    co_await self.Closed;
}

WebsocketState Websocket::State() const
{
    return _implementation->State;
}

void Websocket::Send(std::string text)
{
    if (_implementation->State == WebsocketState::Open)
        _implementation->WithSession([text = std::move(text)](Session& session) mutable
                                     { session.Send(std::move(text)); });
}

void Websocket::DispatchMessages()
{
    Implementation& self = *_implementation;
    // The timers that end a silent connection stand still while the device sleeps. Who comes back shouldn't
    // wait for them.
    if (self.State == WebsocketState::Open &&
        (self.WasAway() || self.Server->Age() > 2 * self.Network.Settings().SilenceTimeout))
    {
        self.IsGivenUp = true;
        self.WithSession([](Session& dead) { dead.GiveUp(); });
    }
    self.Game->Note();
    for (const std::string& text : std::exchange(self.Received, {}))
    {
        try
        {
            OnMessage.Raise(text);
        }
        catch (...)
        {
            Log(LogLevel::Exception, std::current_exception());
        }
    }
}

} // namespace Engine
