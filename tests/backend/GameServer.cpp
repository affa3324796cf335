/*
 * Runs a small HTTP and websocket server on localhost, in a thread of its own, and lets tests
 * steer it from theirs. A connection is accepted, passes the TLS handshake if there is one, and
 * brings one request, which is either answered or turned into a websocket that lives on in
 * TalkAsync. Faults queued by Spoil are taken one at a time and change how a request or call is
 * answered. The mutex guards the state that both threads use, while the lines are only written to
 * and closed on the server's thread, so tests hand such work over with Post. Stop ends the
 * connections but keeps the state, and Start goes on with it at the same port.
 */
#include "tests/backend/GameServer.h"

#include "tests/backend/Certificate.h"
#include "tests/backend/Exchange.h"
#include "tests/backend/GameState.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>

#include <algorithm>
#include <array>
#include <atomic>
#include <deque>
#include <future>
#include <map>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <thread>

namespace Vorsk::Tests
{

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace json = boost::json;
namespace websocket = beast::websocket;
using asio::ip::tcp;

namespace
{

using PlainStream = beast::tcp_stream;
using SecureStream = asio::ssl::stream<PlainStream>;
using HttpRequest = http::request<http::string_body>;
using HttpResponse = http::response<http::string_body>;

constexpr std::string_view streamPath = "/v1/stream";

// The websocket to one player.
class Line
{
public:
    explicit Line(PlayerId player)
        : Player(player)
    {
    }
    virtual ~Line() = default;

    // These four must run on the server's thread, as a websocket stream doesn't bear use from two
    // threads at once.
    virtual void Send(std::string text) = 0;
    virtual void Close(int code) = 0;
    virtual void CloseAndStay(int code) = 0;
    virtual void Cut() = 0;

    const PlayerId Player;
};

// One template serves plain and TLS streams, and the rest of the server sees only Line. Handlers
// hold a shared pointer to the line, so it outlives its place in the list until its last operation
// is done.
template <class Stream>
class WebsocketLine final : public Line, public std::enable_shared_from_this<WebsocketLine<Stream>>
{
public:
    WebsocketLine(PlayerId player, Stream stream)
        : Line(player)
        , Socket(std::move(stream))
    {
    }

    void Send(std::string text) override
    {
        _unsent.push_back(std::move(text));
        // A stream allows one write at a time. A size of 1 means that nothing was under way;
        // otherwise the handler of the current write takes the next text when it is done.
        if (_unsent.size() == 1)
            SendNext();
    }

    void Close(int code) override
    {
        // A stream must be closed only once, so further calls do nothing.
        if (std::exchange(_isClosing, true))
            return;
        Socket.async_close(static_cast<websocket::close_code>(code),
                           [self = this->shared_from_this()](auto) {});
    }

    void CloseAndStay(int code) override
    {
        // A close frame made by hand: 0x88 is a final frame of the kind "close", 2 is the length,
        // and the code follows with its high byte first. 1001, which is 0x03E9, gives 0x03 and
        // 0xE9. It is written beneath the websocket layer, which therefore doesn't know of it and
        // keeps the connection open. The handler holds the bytes until they are sent.
        const auto frame = std::make_shared<std::array<std::uint8_t, 4>>(
            std::array{std::uint8_t{0x88}, std::uint8_t{2}, static_cast<std::uint8_t>(code >> 8),
                       static_cast<std::uint8_t>(code)});
        asio::async_write(Socket.next_layer(), asio::buffer(*frame),
                          [self = this->shared_from_this(), frame](auto...) {});
    }

    // Closes the TCP socket itself, with neither a close frame nor a TLS goodbye, as when the
    // network breaks.
    void Cut() override { beast::get_lowest_layer(Socket).close(); }

    websocket::stream<Stream, false> Socket; // never compresses

private:
    void SendNext()
    {
        const auto onSent = [self = this->shared_from_this()](beast::error_code error, std::size_t)
        {
            // The text that failed stays in front, so the queue never gets back to a size of 1 and
            // Send starts no more writes on a dead line.
            if (error)
                return;
            self->_unsent.pop_front();
            if (!self->_unsent.empty())
                self->SendNext();
        };
        // The buffer only refers to the text, so the text stays in the queue until it is sent. A
        // deque doesn't move it when others are added behind.
        Socket.async_write(asio::buffer(_unsent.front()), onSent);
    }

    std::deque<std::string> _unsent;
    bool _isClosing = false;
};

} // namespace

struct GameServer::Implementation
{
    // Everything that ends when the server stops.
    struct Session
    {
        // First, and so destroyed last: the acceptor and the lines need it for as long as they
        // exist. The 1 tells Asio that a single thread runs it.
        asio::io_context Io{1};
        std::optional<tcp::acceptor> Acceptor;
        std::vector<std::shared_ptr<Line>> Lines;
        std::thread Thread;
    };

    // Atomic, since tests set these two without the mutex while the server's thread reads them.
    std::atomic<bool> CutsOnClose = false;
    std::atomic<bool> IsFrozen = false;

    explicit Implementation(Security security)
        : IsSecure(security == Security::Tls)
    {
        if (!IsSecure)
            return;
        // Made once for each server and not at each start, so clients that trust it can come back
        // after a restart.
        Known = MakeCertificate("localhost");
        Tls.use_certificate_chain(asio::buffer(Known.Text));
        Tls.use_private_key(asio::buffer(Known.Key), asio::ssl::context::pem);
    }

    void Start()
    {
        // Only for a server that is stopped: replacing a session whose thread hasn't been joined
        // would end the program.
        Running = std::make_unique<Session>();
        const tcp::endpoint place(asio::ip::address_v4::loopback(), Port);
        // The port is 0 at first, which lets the system choose a free one. The chosen one is kept,
        // so the addresses given out earlier hold after a restart.
        Port = Running->Acceptor.emplace(Running->Io, place).local_endpoint().port();
        // Must come before the thread starts, because run() returns at once when there is nothing
        // to do.
        asio::co_spawn(Running->Io, AcceptAsync(), asio::detached);
        Running->Thread = std::thread([&io = Running->Io] { io.run(); });
    }

    // Connections live on, since the system keeps them. The thread must be the same afterwards: coroutines
    // remember where its own variables lie.
    void Freeze()
    {
        // Freezing twice would queue a second halt, so the exchange lets only the first one
        // through.
        if (!Running || IsFrozen.exchange(true))
            return;
        std::promise<void> halt;
        const std::future<void> halted = halt.get_future();
        asio::post(Running->Io,
                   [this, halt = std::move(halt)]() mutable
                   {
                       halt.set_value();
                       // Blocks the server's thread inside a handler, so nothing else runs there:
                       // no reading, no timers, no posted actions. The mutex isn't held meanwhile,
                       // so tests can still look at the state.
                       IsFrozen.wait(true);
                   });
        // Returns only when the thread really stands still, so nothing is answered after Freeze.
        halted.wait();
    }

    void Thaw()
    {
        IsFrozen = false;
        IsFrozen.notify_all();
    }

    void Stop()
    {
        if (!Running)
            return;
        // The order matters. Io is stopped first, so that a frozen thread handles nothing more
        // once it wakes. Without the thaw the join would wait forever, and the session must
        // outlive the thread, which still uses it.
        Running->Io.stop();
        Thaw();
        Running->Thread.join();
        Running = nullptr;
    }

    // Does something on the server's thread.
    template <class Action>
    void Post(Action action)
    {
        // Without a running server the action is dropped and not kept for the next start.
        if (Running)
            asio::post(Running->Io, std::move(action));
    }

    asio::awaitable<void> AcceptAsync()
    {
        for (;;)
        {
            tcp::socket socket = co_await Running->Acceptor->async_accept(asio::use_awaitable);
            // Sends small frames at once instead of gathering them, which would add delays to the
            // tests.
            socket.set_option(tcp::no_delay(true));
            PlainStream stream(std::move(socket));
            // An error ends only this connection.
            if (IsSecure)
                asio::co_spawn(Running->Io, ServeSecurelyAsync(SecureStream(std::move(stream), Tls)),
                               asio::detached);
            else
                asio::co_spawn(Running->Io, ServeAsync(std::move(stream)), asio::detached);
        }
    }

    asio::awaitable<void> ServeSecurelyAsync(SecureStream stream)
    {
        co_await stream.async_handshake(asio::ssl::stream_base::server, asio::use_awaitable);
        co_await ServeAsync(std::move(stream));
    }

    // Serves exactly one request and then closes, unless it becomes a websocket. Where a fault
    // strikes decides what the server has done by then: Cut and Refused come before the game state
    // is asked, Lost, Garbage and Oversized after it.
    template <class Stream>
    asio::awaitable<void> ServeAsync(Stream stream)
    {
        beast::flat_buffer buffer;
        HttpRequest request;
        co_await http::async_read(stream, buffer, request, asio::use_awaitable);
        // Before any fault, so that tests also see the requests that were spoiled.
        Remember(request);

        const std::optional<Fault> fault = TakeFault(request.target());
        const auto isFault = [&](Fault::Kind kind) { return fault && fault->What == kind; };
        if (isFault(Fault::Kind::Late))
            co_await WaitAsync(fault->Delay);
        // Leaving destroys the stream, which closes the connection without a word.
        if (isFault(Fault::Kind::Cut))
            co_return;

        const std::optional<PlayerId> player = PlayerOf(request);
        // Without the upgrade header the stream's path is treated like any other and goes to
        // Answer.
        const bool isStream = request.target() == streamPath && websocket::is_upgrade(request);
        HttpResponse response(http::status::ok, request.version());
        if (isFault(Fault::Kind::Refused))
        {
            response.result(static_cast<unsigned>(fault->Code));
            response.body() = fault->Text;
        }
        else if (isStream && !player)
            response.result(http::status::unauthorized);
        else if (!isStream)
            Answer(request, player, response);

        // The request has had its effect, but the client hears nothing. The server waits for more
        // instead, and when the client gives up and closes, the read fails and ends this
        // coroutine.
        if (isFault(Fault::Kind::Lost))
            co_await http::async_read(stream, buffer, request, asio::use_awaitable);
        // Only the body changes: the status and the type still promise a proper answer. A request
        // for the stream gets this as plain HTTP instead of an upgrade.
        if (isFault(Fault::Kind::Garbage))
            response.body() = "<html>Welcome to the station! Please accept our terms.</html>";
        else if (isFault(Fault::Kind::Oversized))
            response.body().assign(fault->Size, ' ');
        else if (isStream && response.result() == http::status::ok)
        {
            // Closed matters for a websocket only; any other request with this fault is answered
            // as usual.
            const std::optional<int> closeCode =
                isFault(Fault::Kind::Closed) ? std::optional(fault->Code) : std::nullopt;
            co_await TalkAsync(std::make_shared<WebsocketLine<Stream>>(*player, std::move(stream)),
                               std::move(request), closeCode);
            co_return;
        }
        // Tells the client not to reuse the connection, since no second request would be read.
        response.keep_alive(false);
        // Sets the length of the content, so the body must be final by now.
        response.prepare_payload();
        co_await http::async_write(stream, response, asio::use_awaitable);
    }

    void Answer(const HttpRequest& request, std::optional<PlayerId> player, HttpResponse& response)
    {
        // Held during the whole answer, because tests read and change the same state from their
        // own thread.
        const std::lock_guard lock(Mutex);
        HttpAnswer answer =
            AnswerHttp(State, std::string(request.method_string()) + " " + std::string(request.target()),
                       player, request.body());
        response.result(static_cast<unsigned>(answer.Status));
        response.body() = std::move(answer.Body);
        response.set(http::field::content_type, "application/json");
        if (!answer.Cookie.empty())
            response.set(http::field::set_cookie, answer.Cookie);
    }

    template <class Stream>
    asio::awaitable<void> TalkAsync(std::shared_ptr<WebsocketLine<Stream>> line, HttpRequest upgrade,
                                    std::optional<int> closeCode)
    {
        co_await line->Socket.async_accept(upgrade, asio::use_awaitable);
        // The handshake succeeds first, so the game sees an open stream that closes at once. The
        // loop below still runs until the closing is done.
        if (closeCode)
            line->Close(*closeCode);
        // The stream owns this callback and the line owns the stream. A shared pointer here would
        // close the circle and keep the line alive forever, hence the weak one.
        line->Socket.control_callback(
            [this, known = std::weak_ptr(line)](websocket::frame_type kind, beast::string_view)
            {
                if (const auto closed = known.lock();
                    closed && kind == websocket::frame_type::close && CutsOnClose)
                    closed->Cut();
            });
        SetOnline(line, true);
        beast::flat_buffer buffer;
        beast::error_code error;
        for (;;)
        {
            // The error is stored and not thrown, so that a line which ends in whatever way still
            // reaches SetOnline below and leaves the list.
            co_await line->Socket.async_read(buffer, asio::redirect_error(asio::use_awaitable, error));
            if (error)
                break;
            Hear(line, beast::buffers_to_string(buffer.data()));
            // Reading appends to the buffer, so without this the next text would begin with the
            // old one.
            buffer.clear();
        }
        SetOnline(line, false);
    }

    // Answers one text of the game. Unless the call is refused, the game state carries it out
    // before the fault has its say, so a lost or broken answer leaves a call that did have its
    // effect.
    void Hear(const std::shared_ptr<Line>& line, std::string text)
    {
        {
            const std::lock_guard lock(Mutex);
            // Everything is kept, including pings and texts that are no calls.
            Heard.push_back(text);
        }
        if (text == "ping")
            return line->Send("pong");
        const std::optional<Frame> call = ReadCall(text);
        if (!call)
            return line->Close(websocket::close_code::protocol_error);

        // Calls are looked up by their method, such as "UserInboxService.Load", and HTTP requests
        // by their path, both in the same map.
        const std::optional<Fault> fault = TakeFault(call->Method);
        Frame answer = *call;
        if (fault && fault->What == Fault::Kind::Refused)
        {
            answer.Kind = "ERR";
            answer.Body = fault->Text;
        }
        else
        {
            const std::lock_guard lock(Mutex);
            answer = AnswerCall(State, line->Player, *call);
        }
        // Outside the lock, since it takes the mutex itself and would otherwise wait for its own
        // thread. Notifications that a call causes thus go out before its answer.
        SpreadNotifications();

        if (!fault)
            return line->Send(answer.Text());
        switch (fault->What)
        {
        case Fault::Kind::Refused:
            break;
        case Fault::Kind::Late:
            // The answer is settled now and only sent later, so answers to later calls may
            // overtake it.
            return asio::co_spawn(Running->Io, SendLateAsync(line, answer.Text(), fault->Delay),
                                  asio::detached);
        case Fault::Kind::Lost:
            // The line stays open, and only this answer never comes.
            return;
        case Fault::Kind::Cut:
            return line->Cut();
        case Fault::Kind::WrongId:
            // An id of 7 becomes 1007, which fits no call unless the game has made that many. The
            // id must be a number, or stoul raises an error.
            answer.Id = std::to_string(std::stoul(answer.Id) + 1000);
            break;
        case Fault::Kind::Garbage:
            // The frame itself is sound, so the game finds its call and fails only at the JSON.
            answer.Body = "{\"broken";
            break;
        case Fault::Kind::Oversized:
            answer.Body.assign(fault->Size, ' ');
            break;
        case Fault::Kind::Closed:
            return line->Close(fault->Code);
        }
        line->Send(answer.Text());
    }

    asio::awaitable<void> WaitAsync(std::chrono::milliseconds delay)
    {
        // The wait is a timer of the server's loop, so other connections go on meanwhile.
        asio::steady_timer timer(Running->Io, delay);
        co_await timer.async_wait(asio::use_awaitable);
    }

    // Takes its arguments by value: they live in the coroutine, while references would point to
    // variables of Hear that are gone after the delay.
    asio::awaitable<void> SendLateAsync(std::shared_ptr<Line> line, std::string text,
                                        std::chrono::milliseconds delay)
    {
        co_await WaitAsync(delay);
        line->Send(std::move(text));
    }

    void SetOnline(const std::shared_ptr<Line>& line, bool isOnline)
    {
        {
            // The list is changed under the mutex because IsOnline reads it from the tests'
            // thread.
            const std::lock_guard lock(Mutex);
            if (isOnline)
                Running->Lines.push_back(line);
            else
                std::erase(Running->Lines, line);
            State.SetOnline(line->Player, isOnline);
        }
        SpreadNotifications();
    }

    void SpreadNotifications()
    {
        // Taken under the mutex but sent without it. Sending touches the lines, so this must run
        // on the server's thread.
        std::vector<Notification> notifications;
        {
            const std::lock_guard lock(Mutex);
            notifications = State.TakeNotifications();
        }
        for (const auto& [to, name, body] : notifications)
            SendTo(to, "1:NOT:0:" + name + ":" + json::serialize(body));
    }

    void SendTo(PlayerId player, const std::string& text)
    {
        // Needs no lock, as the list changes only on this same thread. A player with several lines
        // gets the text on each, and one without a line gets nothing.
        for (const auto& line : Running->Lines)
            if (line->Player == player)
                line->Send(text);
    }

    void Remember(const HttpRequest& request)
    {
        ReceivedRequest received{std::string(request.target()), {}, request.body()};
        for (const auto& field : request)
            received.Headers.emplace_back(field.name_string(), field.value());
        const std::lock_guard lock(Mutex);
        Received.push_back(std::move(received));
    }

    std::optional<PlayerId> PlayerOf(const HttpRequest& request)
    {
        constexpr std::string_view scheme = "Bearer ";
        // A missing header reads as an empty text, which doesn't start with the scheme, so there
        // is no player.
        const std::string_view authorization = request[http::field::authorization];
        const std::lock_guard lock(Mutex);
        return authorization.starts_with(scheme) ? State.PlayerWithToken(authorization.substr(scheme.size()))
                                                 : std::nullopt;
    }

    // Uses up the oldest fault for this name. The next request or call gets the one after it, and
    // once the queue is empty all goes well again.
    std::optional<Fault> TakeFault(std::string_view callOrPath)
    {
        const std::lock_guard lock(Mutex);
        const auto faults = Faults.find(callOrPath);
        if (faults == Faults.end() || faults->second.empty())
            return std::nullopt;
        Fault fault = std::move(faults->second.front());
        faults->second.pop_front();
        return fault;
    }

    const bool IsSecure;
    Tests::Certificate Known;
    asio::ssl::context Tls{asio::ssl::context::tls_server};
    std::uint16_t Port = 0;

    mutable std::mutex Mutex; // guards what follows, and the lines' list
    GameState State;
    // The transparent comparison lets TakeFault search with a string_view without making a string.
    std::map<std::string, std::deque<Fault>, std::less<>> Faults;
    std::vector<ReceivedRequest> Received;
    std::vector<std::string> Heard;

    // Null while the server is stopped. As the last member it is destroyed first, while all that
    // its coroutines refer to still exists.
    std::unique_ptr<Session> Running;
};

std::string ReceivedRequest::Header(std::string_view name) const
{
    // Names of HTTP headers ignore case. Of several with the same name the first one counts, and a
    // missing one gives an empty text.
    for (const auto& [known, value] : Headers)
        if (beast::iequals(known, {name.data(), name.size()}))
            return value;
    return {};
}

GameServer::GameServer(Security security)
    : _implementation(std::make_unique<Implementation>(security))
{
    Start();
}

GameServer::~GameServer()
{
    // Needed even when a test never stops the server, because destroying a thread that wasn't
    // joined ends the program.
    Stop();
}

std::string GameServer::Url(std::string_view path) const
{
    // The name and not the IP address, because the certificate is made out to "localhost".
    return (_implementation->IsSecure ? "https://localhost:" : "http://localhost:") +
           std::to_string(_implementation->Port) + std::string(path);
}

std::string GameServer::StreamUrl() const
{
    return (_implementation->IsSecure ? "wss://localhost:" : "ws://localhost:") +
           std::to_string(_implementation->Port) + std::string(streamPath);
}

std::string GameServer::Certificate() const
{
    return _implementation->Known.Text;
}

GameServer::PlayerId GameServer::PlayerOf(std::string_view device)
{
    const std::lock_guard lock(_implementation->Mutex);
    return _implementation->State.PlayerOf(device);
}

std::string GameServer::TokenOf(PlayerId player)
{
    return _implementation->State.TokenOf(player);
}

void GameServer::Link(PlayerId player, std::string_view provider, std::string_view token)
{
    const std::lock_guard lock(_implementation->Mutex);
    _implementation->State.Link(player, provider, token);
}

bool GameServer::IsOnline(PlayerId player) const
{
    const std::lock_guard lock(_implementation->Mutex);
    const auto& running = _implementation->Running;
    return running &&
           std::ranges::any_of(running->Lines, [&](const auto& line) { return line->Player == player; });
}

// The place is a JSON pointer such as "/items/13". A place that doesn't exist gives an empty text,
// while an empty string found there comes back as two quotes.
std::string GameServer::Read(PlayerId player, std::string_view place) const
{
    const std::lock_guard lock(_implementation->Mutex);
    const json::value state = _implementation->State.Of(player);
    beast::error_code error;
    const json::value* found = state.find_pointer({place.data(), place.size()}, error);
    return found ? json::serialize(*found) : std::string();
}

// Sets one value inside the player's state. "/items/13" is split at the last slash into the parent
// "/items" and the name "13"; for "/level" the parent is the empty pointer, which means the whole
// state. The parent must exist already. In an object the member is made if it is missing, but in a
// list the index must be there.
void GameServer::Write(PlayerId player, std::string_view place, std::string_view text)
{
    const std::size_t slash = place.rfind('/');
    if (slash == std::string_view::npos)
        throw std::invalid_argument("A place begins with a slash");
    const std::lock_guard lock(_implementation->Mutex);
    json::object& state = _implementation->State.Of(player);
    // Pointers work on a value and not on an object, so the state is moved into one and moved back
    // at the end.
    json::value whole = std::move(state);
    json::value& parent = whole.at_pointer({place.data(), slash});
    const std::string name(place.substr(slash + 1));
    (parent.is_array() ? parent.as_array().at(std::stoul(name)) : parent.as_object()[name]) =
        json::parse({text.data(), text.size()});
    state = std::move(whole.as_object());
}

void GameServer::Speak(const Dialect& dialect)
{
    const std::lock_guard lock(_implementation->Mutex);
    _implementation->State.Dialect = dialect;
}

void GameServer::SetTime(std::int64_t moment)
{
    const std::lock_guard lock(_implementation->Mutex);
    _implementation->State.SetTime(moment);
}

// Makes a call in the name of a player without any connection, so neither faults nor the list of
// messages are touched. Errors reach the caller as exceptions instead of "ERR" frames.
std::string GameServer::Call(PlayerId player, std::string_view method, std::string_view text)
{
    std::string answer;
    {
        const std::lock_guard lock(_implementation->Mutex);
        answer = json::serialize(
            _implementation->State.Call(player, method, json::parse({text.data(), text.size()}).as_object()));
    }
    // The call runs on the tests' thread, but lines may be used only on the server's, so the
    // notifications are handed over. They may go out after this method has returned.
    _implementation->Post([server = _implementation.get()] { server->SpreadNotifications(); });
    return answer;
}

// Sends the text as it is: the game state doesn't know of it, and nothing checks that it is JSON.
void GameServer::Notify(PlayerId player, std::string_view name, std::string_view text)
{
    SendRaw(player, "1:NOT:0:" + std::string(name) + ":" + std::string(text));
}

void GameServer::PutIntoInbox(PlayerId player, int type, std::string_view text)
{
    {
        const std::lock_guard lock(_implementation->Mutex);
        _implementation->State.PutIntoInbox(player, type, json::parse({text.data(), text.size()}));
    }
    _implementation->Post([server = _implementation.get()] { server->SpreadNotifications(); });
}

void GameServer::SendRaw(PlayerId player, std::string_view text)
{
    // The text is copied, since the action runs when the caller's view may be gone.
    _implementation->Post([server = _implementation.get(), player, text = std::string(text)]
                          { server->SendTo(player, text); });
}

void GameServer::Spoil(std::string_view callOrPath, Fault fault, int times)
{
    const std::lock_guard lock(_implementation->Mutex);
    auto& faults = _implementation->Faults[std::string(callOrPath)];
    // Goes behind the faults that wait already. With times 2 the next two requests or calls of
    // that name are spoiled and the third is answered well.
    faults.insert(faults.end(), static_cast<std::size_t>(times), fault);
}

void GameServer::CloseStreams(int code)
{
    _implementation->Post(
        [server = _implementation.get(), code]
        {
            // This only begins the closing. The lines leave the list later, when their reads end,
            // so the loop isn't disturbed.
            for (const auto& line : server->Running->Lines)
                line->Close(code);
        });
}

void GameServer::CloseStreamsAndStay(int code)
{
    _implementation->Post(
        [server = _implementation.get(), code]
        {
            for (const auto& line : server->Running->Lines)
                line->CloseAndStay(code);
        });
}

void GameServer::CutWhoeverCloses()
{
    // Nothing switches this off again, and it also holds for lines that open later or after a
    // restart.
    _implementation->CutsOnClose = true;
}

void GameServer::CutStreams()
{
    _implementation->Post(
        [server = _implementation.get()]
        {
            for (const auto& line : server->Running->Lines)
                line->Cut();
        });
}

void GameServer::Stop()
{
    _implementation->Stop();
}

void GameServer::Start()
{
    _implementation->Start();
}

void GameServer::Freeze()
{
    _implementation->Freeze();
}

void GameServer::Thaw()
{
    _implementation->Thaw();
}

// Gives a copy, so tests can look through it without the mutex while the server goes on receiving.
std::vector<ReceivedRequest> GameServer::Requests() const
{
    const std::lock_guard lock(_implementation->Mutex);
    return _implementation->Received;
}

std::vector<std::string> GameServer::Messages() const
{
    const std::lock_guard lock(_implementation->Mutex);
    return _implementation->Heard;
}

// Runs frames until the condition holds, and tells whether it did in time. The frame runs at least
// once, and the condition is asked before the clock, so a success in the last frame counts even
// when the limit has passed. A frame that blocks makes the wait longer than the limit.
bool PlayUntil(const std::function<void()>& frame, const std::function<bool()>& condition,
               std::chrono::milliseconds limit)
{
    const auto end = std::chrono::steady_clock::now() + limit;
    for (;;)
    {
        frame();
        if (condition())
            return true;
        if (std::chrono::steady_clock::now() > end)
            return false;
        // A short pause lets the server's thread work without making the test noticeably slower.
        std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
}

} // namespace Vorsk::Tests
