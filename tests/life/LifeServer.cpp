/*
 * Plays the game's backend and the network to it without a real connection, and draws its chances
 * from one seeded generator. Requests and socket messages wait in a queue by the time they are
 * due, and Step runs those whose time has come, so nothing arrives unless somebody keeps calling
 * it. Calls are carried out on the shared GameState, and SpreadNews then takes the resulting
 * notifications to the open sockets. The server's mood, one broken call and the moments until
 * which it is frozen or shut decide how an answer is delayed, spoilt or lost. A socket stands in
 * the server's list from its opening until it breaks.
 */
#include "life/LifeServer.h"

#include "engine/base/Container.h"
#include "online/OnlineEnvironment.h"
#include "tests/backend/JsonRecords.h"
#include "tests/backend/LiveEvents.h"

#include <boost/json/serialize.hpp>

#include <algorithm>
#include <array>
#include <iostream>
#include <stdexcept>
#include <utility>

namespace Vorsk::Tests
{

using namespace std::chrono_literals;
using Engine::WebsocketCloseCode;
using Engine::WebsocketState;

namespace
{

constexpr auto patience = 30s; // after which a silent connection is taken for dead
// BringLevels stops here: 480 and 15 more give 490, not 495.
constexpr std::int64_t lastLevel = 490;
constexpr std::array repeatedEvents = {RepeatedShow, RepeatedHurdles, RepeatedLongRun, RepeatedDuel};

// The first bearer token decides, even if it belongs to nobody; an Authorization header with
// another scheme is passed over. Header name and scheme must match in upper and lower case.
std::optional<PlayerId> PlayerIn(const GameState& game, const Engine::HttpHeaders& headers)
{
    constexpr std::string_view scheme = "Bearer ";
    for (const auto& [name, value] : headers)
        if (name == "Authorization" && value.starts_with(scheme))
            return game.PlayerWithToken(std::string_view(value).substr(scheme.size()));
    return std::nullopt;
}

} // namespace

LifeServer::LifeServer(const Engine::IClock& clock)
    : _clock(clock)
{
    // The game state is stamped in wall-clock milliseconds, while the queue and all delays run on
    // the monotonic clock, so the two must not be compared. The clock is held by reference and has
    // to outlive the server.
    State.Now = [&clock] { return clock.UtcNow().UnixMilliseconds(); };
}

// Neighbours 3 and 7 are the newer ones, and the levels run from 20 to 27. The list is also kept
// in the world's state, where ActMeanwhile looks for it: this has to run before any deed that
// happens meanwhile.
std::vector<PlayerId> LifeServer::SettleNeighbours()
{
    std::vector<PlayerId> neighbours;
    for (int i = 0; i < 8; ++i)
    {
        const std::string name = "Neighbour " + std::to_string(i);
        const PlayerId player = neighbours.emplace_back(State.PlayerOf(name));
        // Comes before the level is set, because it writes a whole new profile with level 20.
        Introduce(player, name, i % 4 == 3);
        State.Of(player).at("profile").as_object()["level"] = 20 + i;
    }
    State.Of(GameServer::World)["neighbours"] = boost::json::array(neighbours.begin(), neighbours.end());
    return neighbours;
}

// Replaces the profile as a whole, so a player introduced again loses his old level and creation
// time. Without the newer values, the pet's type follows from whether the id is even or odd.
void LifeServer::Introduce(PlayerId player, const std::string& name, bool isNewer)
{
    State.Of(player)["profile"] = {{"id", player},
                                   {"name", name},
                                   {"country", isNewer ? "QX" : "DK"},
                                   {"avatar", {{"headId", isNewer ? 999 : 5}, {"hairId", isNewer ? 999 : 0}}},
                                   {"pet",
                                    {{"name", "Pet of " + name},
                                     {"type", isNewer           ? 300
                                              : player % 2 == 0 ? 100
                                                                : 200}}},
                                   {"level", 20},
                                   {"lastSeen", State.Now()},
                                   {"created", State.Now()}};
}

// Writes the event in two places, the offers by id and the plugin state by type number, and both
// containers must exist already. The offer is reckoned from the present moment, so listing again
// renews it.
void LifeServer::ListEvent(const RepeatedEvent& event)
{
    boost::json::object& world = State.Of(GameServer::World);
    world.at("offers").as_object()[event.Id] = event.OfferFrom(State.Now());
    world.at("plugins").at("state").as_object()[std::to_string(event.Type)] = {{"id", event.Id},
                                                                               {"version", 1}};
}

void LifeServer::ListEvents()
{
    for (const RepeatedEvent& event : repeatedEvents)
        ListEvent(event);
}

// For the deeds that happen meanwhile, true means only that they are queued, not that they have
// happened.
bool LifeServer::Do(const LifeStep& step)
{
    boost::json::object& world = State.Of(GameServer::World);
    switch (step.Deed)
    {
    case LifeDeed::ServerIsWell:
    case LifeDeed::ServerIsSlow:
    case LifeDeed::ServerIsSilent:
    case LifeDeed::ServerIsMad:
    case LifeDeed::ServerIsClosed:
        // Needs the five deeds in the same order as ServerMood: ServerIsSilent has to stand two
        // after ServerIsWell, since 2 is Silent.
        Mood =
            static_cast<ServerMood>(static_cast<int>(step.Deed) - static_cast<int>(LifeDeed::ServerIsWell));
        // Closed is looked at only where somebody logs in or sends a request, so sockets that are
        // already open have to be cut here.
        if (Mood == ServerMood::Closed)
            HangUp();
        return true;
    case LifeDeed::BreakCall:
    {
        std::vector<std::string> calls = GameState::KnownCalls();
        calls.insert(calls.end(), {"/v2/login", "/v2/releaseinfo", "/v2/bind"});
        // One amount chooses both the call and how it fails. With 20 calls, 45 gives call 5 and
        // way 45 / 20 % 3 = 2. Way 0 refuses, 1 does the call and keeps silent, 2 does it and
        // answers unreadably; over HTTP, 1 and 2 are both unreadable.
        _brokenCall = calls.at(static_cast<std::size_t>(step.Amount) % calls.size());
        _brokenHow = step.Amount / static_cast<int>(calls.size()) % 3;
        return true;
    }
    case LifeDeed::MendCall:
        MendCall();
        return true;
    case LifeDeed::ListNoEvents:
        world.at("offers").as_object().clear();
        world.at("plugins").at("state").as_object().clear();
        return true;
    case LifeDeed::ListEvents:
        ListEvents();
        return true;
    case LifeDeed::BringLevels:
    {
        boost::json::value& last = world.at("releaseInfo").at("maxLevel");
        last = std::min(last.to_number<std::int64_t>() + step.Amount, lastLevel);
        return true;
    }
    default:
        // Needs every deed that happens meanwhile to stand from EndFriendship on, as whatever
        // comes before it is left to somebody else.
        if (step.Deed < LifeDeed::EndFriendship)
            return false;
        // Comes at a random moment of the next 30 seconds, so it can fall between a call and its
        // answer.
        After(std::chrono::milliseconds(Draw(30'000)),
              [this, deed = step.Deed]
              {
                  ActMeanwhile(deed);
                  SpreadNews();
              });
        return true;
    }
}

// The first switch holds what happens without a guest, the second what is done to the last one who
// was online. Drawing from an empty list would divide by zero, so there must be neighbours.
void LifeServer::ActMeanwhile(LifeDeed deed)
{
    using enum LifeDeed;
    boost::json::object& world = State.Of(GameServer::World);
    const auto anyOf = [this](const boost::json::array& list) -> const boost::json::value&
    { return list.at(static_cast<std::size_t>(Draw(static_cast<int>(list.size())))); };
    const boost::json::array& neighbours = world.at("neighbours").as_array();
    // Drawn even for deeds that don't need it. Moving or dropping this draw would change all the
    // luck that follows for the same seed.
    const PlayerId other = anyOf(neighbours).to_number<PlayerId>();
    if (Tells)
        std::cerr << Now() / 1s << " s: " << Engine::EnumName(deed) << " by " << other << "\n";
    switch (deed)
    {
    case ChangeEvent:
        // Needs the this, since using enum has brought in a deed of the same name that hides the
        // method.
        return this->ChangeEvent(repeatedEvents.at(static_cast<std::size_t>(Draw(repeatedEvents.size()))));
    case MoveRacers:
        for (const boost::json::value& racer : neighbours)
            LiveADay(racer.to_number<PlayerId>());
        return;
    case ChangeRelease:
        // Raised first, because the minimum below may be copied from it. In one case of four the
        // guest's version is then shut out.
        Add(world.at("releaseInfo").at("latest").as_object(), "minor", 1);
        world.at("releaseInfo").as_object()["nextRelease"] = State.Now() + Draw(7) * 86'400'000LL;
        if (Draw(4) == 0) // his own is too old from now on
            world.at("releaseInfo").as_object()["minimum"] = world.at("releaseInfo").at("latest");
        Do({.Deed = BringLevels, .Amount = 1 + Draw(20)});
        return;
    case RefuseLogins:
        // Set before the sockets break, so that whoever reconnects on hearing of it is refused
        // already. It lasts 0 to 59 seconds.
        _opensAgain = Now() + std::chrono::seconds(Draw(60));
        [[fallthrough]];
    case CutConnection:
        return HangUp();
    case FreezeServer:
        // Only what sets out from now on waits for the thaw; what is already under way keeps its
        // time.
        _thaws = Now() + std::chrono::seconds(Draw(20));
        return;
    case ChangeProfile:
        Introduce(other, "Newcomer " + std::to_string(Draw(100)), Draw(2) == 0);
        return State.SetOnline(other, true);
    case LeaveGame:
        // Stays true even if the same neighbour is introduced again later.
        HasLostPlayers = true;
        State.Of(other)["profile"] = nullptr;
        return State.SetOnline(other, false);
    default:
        break;
    }
    // Nobody has been online yet, so there is nobody to do the rest to.
    if (LastGuest == 0)
        return;
    boost::json::object& guest = State.Of(LastGuest);
    switch (deed)
    {
    case EndFriendship:
        if (const auto& friends = guest.at("friends").at("list").as_array(); !friends.empty())
            Ask(Number(anyOf(friends).as_object(), "id"), "FriendService.RemoveFriend", {{"id", LastGuest}});
        return;
    case AskForFriendship:
        return Ask(other, "FriendService.SendFriendRequest", {{"userId", LastGuest}, {"fromCode", false}});
    case LifeDeed::GiveGift:
        return this->GiveGift(other, LastGuest);
    case LurePet:
        Ask(other, "SaveLureService.NotifyLure", {{"id", LastGuest}, {"time", State.Now()}});
        return Ask(other, "WorldEventLureService.PetLuredByEventId",
                   {{"eventId", RepeatedShow.Id}, {"userId", LastGuest}});
    case BringPetHome:
        Remove(guest.at("saveTargets").as_object()["ids"], "id", other);
        return Ask(other, "WorldEventLureService.PetLuredByEventId",
                   {{"eventId", RepeatedShow.Id}, {"userId", other}});
    default:
        return;
    }
}

void LifeServer::HangUp()
{
    // Goes through a copy, because each Break takes its socket out of the list.
    for (LifeSocket* socket : std::vector(Sockets))
        socket->Break();
}

// An event that isn't offered or hasn't begun is listed anew. A running one gets another end: at
// once in half the cases, otherwise 0 to 47 hours later than planned.
void LifeServer::ChangeEvent(const RepeatedEvent& event)
{
    boost::json::object& world = State.Of(GameServer::World);
    const boost::json::value offer = LiveEvents::Get(State, GameServer::World, {{"id", event.Id}});
    if (offer.is_null() || Number(offer.as_object(), "startTime") > State.Now())
        return ListEvent(event);
    const std::int64_t end =
        Draw(2) == 0 ? State.Now() : Number(offer.as_object(), "endTime") + Draw(48) * 3'600'000LL;
    boost::json::object& known = world.at("offers").at(event.Id).as_object();
    known["startTime"] = offer.at("startTime");
    known["endTime"] = end;
    // Groups that are still playing must end together with the offer, while those that have ended
    // keep their time.
    for (auto& [id, group] : world.at("events").as_object())
        if (Text(group.as_object(), "eventId") == event.Id && Number(group.as_object(), "endedAt") == 0)
            group.as_object()["endsAt"] = end;
    Ask(GameServer::World, "WorldEventService.Status", {{"id", event.Id}}); // tells who was in it
}

void LifeServer::Step()
{
    while (!_due.empty() && _due.begin()->first <= Now())
    {
        // Taken out before it runs, since the action may queue others. The first entry is looked
        // up anew each time, so what is queued without delay still runs in this Step. Entries of
        // the same moment keep the order in which they were queued.
        const auto first = _due.extract(_due.begin());
        first.mapped()();
    }
}

LifeServer::Time LifeServer::TravelTime()
{
    // What is left of a freeze comes on top: with 8 s to the thaw, a well server takes 8.010 to
    // 8.089 s. Each call draws anew, so two messages sent together may arrive in either order.
    return std::max(_thaws - Now(), Time()) + (Mood == ServerMood::Slow
                                                   ? std::chrono::milliseconds(200 + Draw(5'000))
                                                   : std::chrono::milliseconds(10 + Draw(80)));
}

Engine::HttpResponse LifeServer::Answer(const Engine::HttpRequest& request)
{
    // Counted before anything is refused, so asking a closed server again and again is noticed
    // too.
    CountCall(0, request.Url);
    if (RefusesLogins())
        return {.Status = 503, .Error = "503 Service Unavailable"};
    const bool isBroken = request.Url == _brokenCall;
    // A mad server gives a third each of refusals, unreadable pages and proper answers. The broken
    // call fails in any mood, and always in its chosen way.
    const bool isMad = isBroken || (Mood == ServerMood::Mad && Draw(3) != 0);
    if (isMad && (isBroken ? _brokenHow : Draw(2)) == 0)
        return {.Status = 500, .Error = "500 Internal Server Error"};
    // From here on the call has been carried out. The unreadable page and the broken connection
    // below only hide that from the client, who may ask for the same thing again.
    HttpAnswer answer =
        AnswerHttp(State, (request.Method == Engine::HttpMethod::Get ? "GET " : "POST ") + request.Url,
                   PlayerIn(State, request.Headers), request.Body);
    if (isMad)
        return {.Status = 200, .Body = "<html>Please wait.</html>"};
    if (Draw(100) == 0)
        return {.Error = "The connection broke"};
    Engine::HttpResponse response{.Status = answer.Status, .Body = std::move(answer.Body)};
    if (answer.Status != 200)
        response.Error = std::to_string(answer.Status);
    if (!answer.Cookie.empty())
        response.Headers.emplace_back("Set-Cookie", std::move(answer.Cookie));
    return response;
}

void LifeServer::Hear(LifeSocket& socket, const std::string& text)
{
    // As over HTTP, a mad server refuses a third of the calls undone, does a third with a nonsense
    // answer, and treats a third properly.
    const bool isMad = Mood == ServerMood::Mad && Draw(3) != 0;
    const bool isCarriedOut = !isMad || Draw(2) == 0;
    // Answered before the call is counted or read, since a ping is no call.
    if (text == "ping")
        return socket.Bring(TravelTime(), "pong");
    if (Draw(400) == 0)
        return socket.Break(); // before it has arrived
    // Throws when the client sends something that can't be read as a call, which ends the life as
    // a fault.
    const Frame call = ReadCall(text).value();
    CountCall(socket.Player(), call.Method);
    if (call.Method == _brokenCall)
        return AnswerBroken(socket, call);
    Frame answer = isCarriedOut ? AnswerCall(State, socket.Player(), call)
                                : Frame{"ERR", call.Id, call.Method, "Internal Server Error"};
    if (Tells)
        std::cerr << Now() / 1s << " s: " << socket.Player() << " " << text << "\n    " << answer.Text()
                  << "\n";
    // News and answer each draw their own travel time, so the news of a call may arrive before its
    // answer.
    SpreadNews();
    // The call is done by now, and only its answer is lost.
    if (Draw(400) == 0)
        socket.Break();
    else if (isMad && isCarriedOut)
        AnswerNonsense(socket, std::move(answer));
    else if (Mood != ServerMood::Silent)
        socket.Bring(TravelTime(), answer.Text());
}

// Always in the same way: refused, or done and answered with silence or what nobody can read.
void LifeServer::AnswerBroken(LifeSocket& socket, const Frame& call)
{
    if (_brokenHow == 0)
        return socket.Bring(TravelTime(), Frame{"ERR", call.Id, call.Method, "Internal Server Error"}.Text());
    Frame answer = AnswerCall(State, socket.Player(), call);
    SpreadNews();
    if (_brokenHow == 1)
        return;
    answer.Body = "<html>Please wait.</html>";
    socket.Bring(TravelTime(), answer.Text());
}

// Whoever asks and asks would bring down a server in trouble.
void LifeServer::CountCall(PlayerId player, const std::string& name)
{
    // Requests start with a slash and are counted for player 0, 30 a minute for each address.
    // Calls over the socket are counted by player and method, up to 300.
    const std::size_t most = name.starts_with('/') ? 30 : 300; // in a minute
    std::deque<Time>& moments = _calls[{player, name}];
    moments.push_back(Now());
    // Never runs empty, because the moment just added is not older than a minute.
    while (moments.front() < Now() - 1min)
        moments.pop_front();
    // Thrown out of Step to whoever drives the life: the 31st request to one address within a
    // minute is a fault.
    if (moments.size() > most)
        throw std::runtime_error("The server hears nothing but " + name);
}

// The socket has left its player by now, so the sender remembers who it was. A text that is no
// call is passed over here, whereas Hear throws.
void LifeServer::HearLast(PlayerId player, const std::string& text)
{
    if (Tells)
        std::cerr << Now() / 1s << " s: " << player << " " << text << "\n    (nobody waits for the answer)\n";
    if (const std::optional<Frame> call = ReadCall(text))
        AnswerCall(State, player, *call);
    SpreadNews();
}

// What it was asked is done, but nobody can tell from the answer.
void LifeServer::AnswerNonsense(LifeSocket& socket, Frame answer)
{
    switch (Draw(5))
    {
    case 0:
        return socket.Break(static_cast<WebsocketCloseCode>(1011));
    case 1:
        // Call 7 is answered as 1007, so the one who waits for 7 hears nothing. The id has to
        // start with a number, or stoul throws.
        answer.Id = std::to_string(std::stoul(answer.Id) + 1000);
        break;
    case 2:
        answer.Body = "{\"broken";
        break;
    case 3:
        answer.Body = "{\"message\":\"Too many requests\"}";
        break;
    default:
        answer.Body = "[\"What?\"]";
    }
    socket.Bring(TravelTime(), answer.Text());
}

// Has to follow whatever changes the state, or the news waits for the next call. News for a player
// without an open socket reaches nobody.
void LifeServer::SpreadNews()
{
    for (const Notification& news : State.TakeNotifications())
        for (LifeSocket* socket : Sockets)
            if (socket->Player() == news.To)
                socket->Bring(TravelTime(), "1:NOT:0:" + news.Name + ":" + boost::json::serialize(news.Body));
}

// Chance deeds often don't fit the state, so a runtime_error is no fault here. Other exceptions go
// on to the caller, and the news is spread after a refusal too.
void LifeServer::Ask(PlayerId player, const char* call, const boost::json::object& request)
{
    try
    {
        State.Call(player, call, request);
    }
    catch (const std::runtime_error&)
    {
        // is not in the event
    }
    SpreadNews();
}

void LifeServer::LiveADay(PlayerId player)
{
    // The events draw from the server's own luck, which keeps a day the same for the same seed.
    for (const RepeatedEvent& event : repeatedEvents)
        event.LiveADay([this](int limit) { return Draw(limit); },
                       [&](const char* call, const boost::json::object& request)
                       { Ask(player, call, request); });
}

void LifeServer::GiveGift(PlayerId from, PlayerId to)
{
    Ask(from, "FriendService.SendSocialGift", {{"id", to}});
    ++Gifts[to];
}

LifeSocket::LifeSocket(LifeServer& server, const bool& hasNetwork)
    : _server(server)
    , _hasNetwork(hasNetwork)
{
}

LifeSocket::~LifeSocket()
{
    Leave();
}

// The connection's pointer is a sign of life and its number means nothing. Leave drops it, so
// actions of an ended connection do nothing, even after a reconnect or once the socket is
// destroyed.
void LifeSocket::Later(LifeServer::Time time, std::function<void()> action)
{
    _server.After(time,
                  [connection = std::weak_ptr(_connection), action = std::move(action)]
                  {
                      if (!connection.expired())
                          action();
                  });
}

void LifeSocket::Connect()
{
    if (_state == WebsocketState::Connecting || _state == WebsocketState::Open)
        return;
    _state = WebsocketState::Connecting;
    _connection = std::make_shared<int>();
    if (!_hasNetwork)
        Later(100ms, [this] { Refuse("No network"); });
    else if (_server.Mood == ServerMood::Silent)
        Later(10s, [this] { Refuse("The handshake takes too long"); });
    else
        Later(2 * _server.TravelTime(), [this] { Open(); });
}

void LifeSocket::Open()
{
    // The token is looked up on opening, not when Connect was called, and the network may have
    // gone in between.
    const std::optional<PlayerId> player = PlayerIn(_server.State, _headers);
    if (!player || IsDeaf())
        return Refuse(player ? "Lost" : "401 Unauthorized");
    if (_server.RefusesLogins() || (_server.Mood == ServerMood::Mad && _server.Draw(3) == 0))
        return Refuse("502 Bad Gateway");
    _player = _server.LastGuest = *player;
    _state = WebsocketState::Open;
    // Starts afresh, or the silence before this connection would count against it in
    // DispatchMessages.
    _lastSign = _lastArrival = _server.Now();
    // Listed before the news is spread, so that this socket gets its share. OnOpen comes last,
    // when a listener can already send.
    _server.Sockets.push_back(this);
    _server.State.SetOnline(_player, true);
    _server.SpreadNews();
    OnOpen.Raise();
}

void LifeSocket::Refuse(const char* reason)
{
    // Listeners hear the error while the socket is still connecting, and then OnClose from Break.
    OnError.Raise(reason);
    Break();
}

void LifeSocket::Leave()
{
    _connection.reset();
    _received.clear();
    // A socket that never opened isn't in the list, and so has no player to take offline.
    if (std::erase(_server.Sockets, this) == 0)
        return;
    _server.State.SetOnline(std::exchange(_player, 0), false);
    _server.SpreadNews();
}

void LifeSocket::Break(WebsocketCloseCode code)
{
    if (_state != WebsocketState::Connecting && _state != WebsocketState::Open)
        return;
    // Everything is given up before OnClose is raised, so a listener may connect again at once
    // without losing the new connection. A second Break does nothing, which keeps it to one
    // OnClose for each connection.
    Leave();
    _state = code == WebsocketCloseCode::Abnormal ? WebsocketState::Aborted : WebsocketState::Closed;
    OnClose.Raise(code);
}

Engine::Task<> LifeSocket::CloseAsync()
{
    Break(WebsocketCloseCode::Normal);
    co_return;
}

// Drops the text without a word when the socket isn't open or the network is gone.
void LifeSocket::Send(std::string text)
{
    if (_state != WebsocketState::Open || !_hasNetwork)
        return;
    // If the last text arrives at 5.0 s, one sent at 4.8 s with 50 ms to go waits until 5.0 s too,
    // and the queue keeps their order.
    _lastArrival = std::max(_lastArrival, _server.Now() + _server.TravelTime());
    // Doesn't go through Later, because a text may arrive although its connection has ended.
    // Player and server are captured for that case, when the socket itself may no longer exist.
    _server.After(_lastArrival - _server.Now(),
                  [&server = _server, socket = this, player = _player,
                   connection = std::weak_ptr(_connection), text = std::move(text)]
                  {
                      if (!connection.expired())
                          server.Hear(*socket, text);
                      else if (server.Draw(2) == 0) // it had left the phone before the connection ended
                          server.HearLast(player, text);
                  });
}

// Whether the phone can hear is decided on arrival. What has arrived waits until DispatchMessages
// is called.
void LifeSocket::Bring(LifeServer::Time time, std::string text)
{
    Later(time,
          [this, text = std::move(text)]
          {
              if (!IsDeaf())
                  _received.push_back(text);
          });
}

void LifeSocket::DispatchMessages()
{
    // The phone may have been put aside meanwhile, which is no failure.
    if (_state == WebsocketState::Open && _server.Now() - _lastSign > patience)
        return Break(IsDeaf() ? WebsocketCloseCode::Abnormal : WebsocketCloseCode::Normal);
    // Renewed only after the check above, or a long pause between two calls would go unnoticed.
    if (!IsDeaf())
        _lastSign = _server.Now();
    while (!_received.empty())
    {
        // Taken out before listeners hear it: one of them may break the connection, which clears
        // the queue and ends this loop.
        const std::string text = std::move(_received.front());
        _received.pop_front();
        OnMessage.Raise(text);
    }
}

// The request is carried out on arrival, one travel time after sending, and the answer takes
// another. Before a silent server nothing is queued, so the caller waits without end. The shared
// completion stays valid for answers that come after the caller has gone.
Engine::Task<Engine::HttpResponse> LifeHttp::SendAsync(Engine::HttpRequest request)
{
    const auto answer = std::make_shared<Engine::Completion<Engine::HttpResponse>>();
    if (!_hasNetwork)
        _server.After(100ms, [answer] { answer->Complete(Engine::HttpResponse{.Error = "No network"}); });
    else if (_server.Mood != ServerMood::Silent)
        _server.After(_server.TravelTime(),
                      [&server = _server, answer, request = std::move(request)]
                      {
                          server.After(server.TravelTime(), [answer, response = server.Answer(request)]
                                       { answer->Complete(response); });
                      });
    co_return co_await *answer;
}

// The server and the network flag are kept by reference and must outlive whatever the container
// makes. The flag is read anew at each use, so the caller can switch the network off in the middle
// of a life.
void InstallWayTo(LifeServer& server, const bool& hasNetwork, Engine::ContainerBuilder& builder)
{
    using Shared::Online::OnlineEnvironment;
    builder.Instance(
        std::make_unique<OnlineEnvironment>(OnlineEnvironment{.ProviderName = "LIFE",
                                                              .SignInUrl = "/v2/login",
                                                              .BindUrl = "/v2/bind",
                                                              .WebsocketURL = "/v1/stream",
                                                              .ReleaseInfoUrl = "/v2/releaseinfo"}));
    builder
        .Single<LifeSocket>([&](Engine::Scope&) { return std::make_unique<LifeSocket>(server, hasNetwork); })
        .As<Engine::IWebsocket>();
    builder.Single<LifeHttp>([&](Engine::Scope&) { return std::make_unique<LifeHttp>(server, hasNetwork); })
        .As<Engine::IHttpClient>();
}

} // namespace Vorsk::Tests
