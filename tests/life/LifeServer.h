#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Completion.h"
#include "engine/net/IHttpClient.h"
#include "engine/net/IWebsocket.h"
#include "life/LifePlan.h"
#include "tests/backend/Exchange.h"
#include "tests/backend/RepeatedEvents.h"

#include <chrono>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <random>
#include <string>
#include <vector>

namespace Engine
{
class ContainerBuilder;
}

namespace Vorsk::Tests
{

enum class ServerMood
{
    Well,
    Slow,
    Silent, // takes all calls, and never answers
    Mad,    // answers nonsense
    Closed  // refuses everybody
};

class LifeSocket;

// The test backend and the way to it, in the time of a life: what is under way arrives when its time has come
// and somebody calls Step.
class LifeServer
{
public:
    using Time = std::chrono::nanoseconds;

    explicit LifeServer(const Engine::IClock& clock);

    // Who lives near the player. Some have a newer version, with pets, flags and faces that his doesn't know.
    std::vector<PlayerId> SettleNeighbours();
    void ListEvents();
    // False when the deed isn't one of the server's.
    bool Do(const LifeStep& step);

    // All that happens by chance is drawn from it.
    void SetLuck(std::uint32_t luck) { _random.seed(luck); }
    int Draw(int limit) { return static_cast<int>(_random() % static_cast<std::uint32_t>(limit)); }

    Time Now() const { return _clock.Monotonic(); }
    void After(Time time, std::function<void()> action) { _due.emplace(Now() + time, std::move(action)); }
    void Step();

    // What one way takes.
    Time TravelTime();
    Engine::HttpResponse Answer(const Engine::HttpRequest& request);
    void Hear(LifeSocket& socket, const std::string& text);
    void HearLast(PlayerId player, const std::string& text);
    void SpreadNews();
    // Somebody else asks, and may be refused.
    void Ask(PlayerId player, const char* call, const boost::json::object& request);
    void LiveADay(PlayerId player); // in all events
    void GiveGift(PlayerId from, PlayerId to);
    bool RefusesLogins() const { return Mood == ServerMood::Closed || Now() < _opensAgain; }
    bool IsWell() const { return Mood == ServerMood::Well && _brokenCall.empty(); }
    void MendCall() { _brokenCall.clear(); }

    GameState State;
    ServerMood Mood = ServerMood::Well;
    bool Tells = false;               // each call, on the error stream
    std::vector<LifeSocket*> Sockets; // the open ones
    PlayerId LastGuest = 0;           // who was online last
    std::map<PlayerId, int> Gifts;    // that others have sent
    bool HasLostPlayers = false;      // who have left the game

private:
    void AnswerBroken(LifeSocket& socket, const Frame& call);
    void CountCall(PlayerId player, const std::string& name);
    void AnswerNonsense(LifeSocket& socket, Frame answer);
    void Introduce(PlayerId player, const std::string& name, bool isNewer);
    void ListEvent(const RepeatedEvent& event);
    void ChangeEvent(const RepeatedEvent& event);
    void ActMeanwhile(LifeDeed deed);
    void HangUp();

    const Engine::IClock& _clock;
    std::mt19937 _random;
    std::multimap<Time, std::function<void()>> _due;
    Time _thaws{};
    Time _opensAgain{};
    std::string _brokenCall;
    int _brokenHow = 0;
    std::map<std::pair<PlayerId, std::string>, std::deque<Time>> _calls; // of the last minute
};

// A phone's connection. It breaks with the phone's network, and now and then by itself.
class LifeSocket final : public Engine::IWebsocket
{
public:
    LifeSocket(LifeServer& server, const bool& hasNetwork);
    ~LifeSocket() override;

    void SetHeaders(Engine::HttpHeaders headers) override { _headers = std::move(headers); }
    void Connect() override;
    Engine::Task<> CloseAsync() override;
    Engine::WebsocketState State() const override { return _state; }
    void Send(std::string text) override;
    void DispatchMessages() override;

    PlayerId Player() const { return _player; }
    // From the server's side, once the time has passed.
    void Bring(LifeServer::Time time, std::string text);
    void Break(Engine::WebsocketCloseCode code = Engine::WebsocketCloseCode::Abnormal);

private:
    // It happens unless the connection has ended by then.
    void Later(LifeServer::Time time, std::function<void()> action);
    void Open();
    void Refuse(const char* reason);
    void Leave();
    bool IsDeaf() const { return !_hasNetwork || _server.Mood == ServerMood::Silent; }

    LifeServer& _server;
    const bool& _hasNetwork;
    Engine::HttpHeaders _headers;
    Engine::WebsocketState _state = Engine::WebsocketState::Closed;
    std::shared_ptr<int> _connection;
    PlayerId _player = 0;
    LifeServer::Time _lastSign{};
    LifeServer::Time _lastArrival{}; // of what was sent last: nothing overtakes it
    std::deque<std::string> _received;
};

class LifeHttp final : public Engine::IHttpClient
{
public:
    LifeHttp(LifeServer& server, const bool& hasNetwork)
        : _server(server)
        , _hasNetwork(hasNetwork)
    {
    }

    Engine::Task<Engine::HttpResponse> SendAsync(Engine::HttpRequest request) override;

private:
    LifeServer& _server;
    const bool& _hasNetwork;
};

// The game reaches this server, and no other.
void InstallWayTo(LifeServer& server, const bool& hasNetwork, Engine::ContainerBuilder& builder);

} // namespace Vorsk::Tests
