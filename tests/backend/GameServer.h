#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A small real game server for tests: sign-in, binding and release information over HTTP, and the websocket
// with all remote calls. It runs on this machine in a thread of its own. What players save is loaded again.
//
//     GameServer server;
//     const auto ann = server.PlayerOf("Ann's phone");
//     server.Write(ann, "/progression/currentLevel", "12");
//     server.Spoil("LevelProgressionService.Save", Fault::Lost());
//     ... the game signs in from "Ann's phone" and plays ...
//     EXPECT_EQ(server.Read(ann, "/progression/currentLevel"), "13");
namespace Vorsk::Tests
{

// What goes wrong with one answer. The call itself is carried out, except when it is refused.
struct Fault
{
    enum class Kind
    {
        Late,
        Lost,
        Cut,
        WrongId,
        Garbage,
        Oversized,
        Refused,
        Closed
    };

    Kind What;
    std::chrono::milliseconds Delay = {};
    std::size_t Size = 0;
    int Code = 0;
    std::string Text = {};

    static Fault Late(std::chrono::milliseconds delay) { return {.What = Kind::Late, .Delay = delay}; }
    static Fault Lost() { return {.What = Kind::Lost}; }
    // The connection breaks in place of the answer.
    static Fault Cut() { return {.What = Kind::Cut}; }
    // For remote calls only.
    static Fault WrongId() { return {.What = Kind::WrongId}; }
    static Fault Garbage() { return {.What = Kind::Garbage}; }
    static Fault Oversized(std::size_t size) { return {.What = Kind::Oversized, .Size = size}; }
    // A remote call gets the text as its error, an HTTP request the status.
    static Fault Refused(std::string text, int status = 500)
    {
        return {.What = Kind::Refused, .Code = status, .Text = std::move(text)};
    }
    // The websocket is closed with the code in place of the answer. For remote calls and "/v1/stream".
    static Fault Closed(int code) { return {.What = Kind::Closed, .Code = code}; }
};

struct ReceivedRequest
{
    std::string Path;
    std::vector<std::pair<std::string, std::string>> Headers;
    std::string Body;

    // Empty when there is none.
    std::string Header(std::string_view name) const;
};

class Dialect;

class GameServer
{
public:
    using PlayerId = std::int64_t;

    enum class Security
    {
        Plain,
        Tls
    };

    // Holds what all players share.
    static constexpr PlayerId World = 0;

    explicit GameServer(Security security = Security::Plain);
    ~GameServer();

    // "/v2/login", "/v2/bind", "/v2/releaseinfo"
    std::string Url(std::string_view path) const;
    std::string StreamUrl() const;
    // The authority behind the server's certificate, for clients to trust, as PEM text.
    std::string Certificate() const;

    // The account that the device signs in to; a new one when it has none.
    PlayerId PlayerOf(std::string_view device);
    // What the websocket expects after "Bearer ", for tests that don't sign in.
    std::string TokenOf(PlayerId player);
    bool IsOnline(PlayerId player) const;
    // As if the player had signed in with "GOOGLE" or "META" on another device, and got this token there.
    void Link(PlayerId player, std::string_view provider, std::string_view token);

    // A player's state as JSON, in the form of the records; the place is a JSON pointer:
    //   /profile /progression /wallet /stats /friends /gatheredLives /lureTargets /saveTargets /inbox
    //   /inviteCode /purchases /plugins
    // and of the World:
    //   /releaseInfo /economy/CONFIG /duels /plugins (of everybody)
    //   /offers/EVENT /events/EVENT (see LiveEvents.h)
    //   /neighbours (ids of those who move in with others)
    // Read answers an empty text where there is nothing.
    std::string Read(PlayerId player, std::string_view place) const;
    void Write(PlayerId player, std::string_view place, std::string_view json);

    // Answers and news come in it from now on.
    void Speak(const Dialect& dialect);
    // The server's clock goes on from this moment, in Unix milliseconds.
    void SetTime(std::int64_t moment);

    // Does what a player's game may ask for, without one.
    std::string Call(PlayerId player, std::string_view method, std::string_view json);

    // Sends a notification to a player who is online.
    void Notify(PlayerId player, std::string_view name, std::string_view json);
    // Puts a message into the player's inbox and announces it.
    void PutIntoInbox(PlayerId player, int type, std::string_view json);
    // Sends a text as it stands.
    void SendRaw(PlayerId player, std::string_view text);

    // Spoils the next answers to a call ("FriendService.LoadFriends") or to a path ("/v2/login",
    // "/v1/stream").
    void Spoil(std::string_view callOrPath, Fault fault, int times = 1);

    void CloseStreams(int code);
    // Says goodbye and doesn't hang up.
    void CloseStreamsAndStay(int code);
    void CutStreams();
    // From now on a client that wants to close is cut off in place of an answer.
    void CutWhoeverCloses();
    // Refuses connections until it is started again, on the same port and with all its state.
    void Stop();
    void Start();
    // Connections stay and new ones come about, but nothing is read or answered until it thaws.
    void Freeze();
    void Thaw();

    // Everything that came in: requests to the paths, the websocket's among them, and the websocket's texts.
    std::vector<ReceivedRequest> Requests() const;
    std::vector<std::string> Messages() const;

private:
    struct Implementation;

    std::unique_ptr<Implementation> _implementation;
};

// Plays frames until the condition holds. False when it still doesn't after the limit.
bool PlayUntil(const std::function<void()>& frame, const std::function<bool()>& condition,
               std::chrono::milliseconds limit = std::chrono::minutes(1));

} // namespace Vorsk::Tests
