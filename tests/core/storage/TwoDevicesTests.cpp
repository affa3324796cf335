/*
 * Plays random games on two phones that share a server, and looks for progress that falls or
 * passes from one player to another. DoSomething takes one random step on a phone, the merge and
 * the server check what reaches them, and Settle brings phone and server together at the end. All
 * chance comes from one generator seeded by the number of the game, so a failing seed can be
 * played again exactly.
 */
#include "LongRun.h"
#include "core/KeyValueStore.h"
#include "core/storage/LocalMutableStorage.h"
#include "core/storage/OnlineOfflineMutableStorage.h"
#include "engine/base/Preferences.h"

#include <boost/describe/class.hpp>
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <map>
#include <random>

namespace Vorsk::Shared
{

// The level never falls by itself, so of two journeys of one player the higher is the later one.
struct Journey
{
    int level = 1;
    std::int64_t player = 0; // who has reached it; 0 before the first sign-in
};
BOOST_DESCRIBE_STRUCT(Journey, (), (level, player))

namespace
{

using namespace std::chrono_literals;

// Takes the higher level, and the known player over 0: level 5 of nobody and level 3 of player 2
// give level 5 of player 2. Two different known players must never meet here.
struct JourneyMergeStrat final : IMergeStrat<Journey>
{
    Journey Merge(const Journey& local, const Journey& remote) const override
    {
        EXPECT_TRUE(local.player == 0 || remote.player == 0 || local.player == remote.player);
        return {std::max(local.level, remote.level), std::max(local.player, remote.player)};
    }
    bool GuardsUploads() const override { return true; }
    Journey MergeUpload(const Journey& local, const Journey& remote) const override
    {
        return Merge(local, remote);
    }
};

// Refuses to lose anything, and to give anything of one player to another.
struct JourneyServer
{
    std::map<std::int64_t, Journey> Journeys;

    void Save(std::int64_t player, const Journey& journey)
    {
        // A player not seen before starts in the map at level 1. An equal level has to pass, since
        // a phone sends its journey again when the answer was lost.
        EXPECT_GE(journey.level, Journeys[player].level) << "the progress falls";
        EXPECT_TRUE(journey.player == 0 || journey.player == player);
        Journeys[player] = journey;
    }
};

// A phone with the game on it. The server answers at once or not at all: no player finishes levels on two
// phones in the same moment.
class Phone final : Online::IConnectionHandler, Online::ICurrentUser
{
public:
    Phone(JourneyServer& server, std::mt19937& random)
        : _server(server)
        , _random(random)
    {
        Start();
    }

    void DoSomething(std::int64_t player)
    {
        // Of eight numbers one cuts the connection, two sign in, one kills the game, one writes
        // the disk and the remaining three finish a level.
        switch (_random() % 8)
        {
        case 0:
            _isConnected = false;
            break;
        case 1:
        case 2:
            // The player has to be set before the event, because its listeners ask UserId for him.
            _user = player;
            _isConnected = true;
            OnConnected.Raise();
            break;
        case 3: // killed: only what was on the disk is left, and who has signed in
            _preferences = _disk;
            Start();
            break;
        case 4:
            // Whatever is saved after this copy is gone if the game is killed before the next one.
            _disk = _preferences;
            break;
        default:
            Journey& journey = _progress->Data();
            ++journey.level;
            // Before the first sign-in this stays 0, so the progress can still go to whoever signs
            // in first.
            journey.player = std::max(journey.player, _user);
            _progress->Save();
            // A second, purely local record of the same journey, to see that it changes hands
            // along with the first.
            _unsent->Data() = journey;
            _unsent->Save();
        }
        // At most 699 ms, less than the 1000 ms given to the storage, so further steps can fall
        // into that time.
        _clock.Step(std::chrono::milliseconds(_random() % 700));
        EXPECT_TRUE(_user == 0 || _unsent->Data().player == 0 || _unsent->Data().player == _user);
    }

    // A run without any trouble, after which the server and the phone know the same.
    void Settle(std::int64_t player)
    {
        // Starts from the preferences and not from the disk, so nothing is lost here.
        Start();
        _isReliable = true;
        _user = player;
        _isConnected = true;
        OnConnected.Raise();
        for (int second = 0; second < 5; ++second)
            _clock.Step(1s);
        EXPECT_EQ(_progress->Data().level, _server.Journeys[player].level);
    }

private:
    using Storage = OnlineOfflineMutableStorage<Journey>;

    Engine::Task<> Connect() override { co_return; }
    bool IsConnected() const override { return _isConnected; }
    std::int64_t UserId() const override { return _user; }

    void Start()
    {
        // The old storages go before the new ones are made, so that no two of them work on the
        // same entries.
        _progress = nullptr;
        _unsent = nullptr;
        // Without a connection the load from the server fails, and the game begins with what the
        // phone has stored.
        _isConnected = false;
        const StorageServices services{_store, *this, *this, _clock};
        _progress = std::make_unique<Storage>(
            services, [this](Online::Empty) { return Load(); }, std::make_shared<JourneyMergeStrat>(),
            [this](Journey journey) { return Save(journey); }, 1000ms);
        _unsent = std::make_unique<LocalMutableStorage<Journey>>(services, "unsent");
        _progress->Load();
        _unsent->Load();
    }

    Engine::Task<Online::Result<Journey>> Load()
    {
        if (IsLost())
            co_return Online::Result<Journey>::Error("Websocket not connected");
        co_return Online::Result<Journey>::Success(_server.Journeys[_user]);
    }

    Engine::Task<Online::Result<Online::Response>> Save(Journey journey)
    {
        // Lost on the way there: the server knows nothing of the journey. Lost on the way back,
        // below, it has the journey though the phone is told of an error. The storage has to cope
        // with both.
        if (IsLost())
            co_return Online::Result<Online::Response>::Error("Websocket not connected");
        _server.Save(_user, journey);
        if (IsLost()) // the answer
            co_return Online::Result<Online::Response>::Error("Websocket Timeout");
        co_return Online::Result<Online::Response>::Success({});
    }

    // Draws a number just when the phone is connected and not yet reliable; then one message in
    // eight is lost.
    bool IsLost() { return !_isConnected || (!_isReliable && _random() % 8 == 0); }

    JourneyServer& _server;
    std::mt19937& _random;
    Engine::FrameClock _clock;
    Engine::MemoryPreferences _disk;
    Engine::MemoryPreferences _preferences;
    // Works on _preferences in place, so it sees the content of the disk as soon as that is copied
    // back.
    Core::PreferencesKeyValueStore _store{_preferences};
    std::int64_t _user = 0;
    bool _isConnected = false;
    bool _isReliable = false;
    // The storages come last and are thus destroyed first, while the clock and the store they use
    // still exist.
    std::unique_ptr<Storage> _progress;
    std::unique_ptr<LocalMutableStorage<Journey>> _unsent;
};

// SWITCHER_LONG_TESTS=1 core_storage_tests --gtest_filter='TwoDevices.*' runs all of it.
TEST(TwoDevices, NeverLoseProgressNorMixPlayers)
{
    for (unsigned seed = 0; seed < (IsLongRun ? 100'000 : 1'000); ++seed)
    {
        SCOPED_TRACE(seed);
        std::mt19937 random(seed);
        JourneyServer server;
        // The phones are built in place and never moved, which matters because their storages keep
        // pointing at them.
        std::array<Phone, 2> phones{Phone(server, random), Phone(server, random)};
        // In half of the games an account changes now and then.
        std::int64_t player = 1;
        for (int step = 0; step < 100; ++step)
        {
            // Even seeds stay with player 1. In odd ones 3 - player swaps 1 and 2, about five
            // times in 100 steps.
            if (seed % 2 == 1 && random() % 20 == 0)
                player = 3 - player;
            phones[random() % 2].DoSomething(player);
        }
        // The first phone needs a second turn. With levels 4 and 6 the server has 4 after the
        // first turn and 6 after the second, and the third brings the 6 to the first phone.
        for (const int phone : {0, 1, 0})
            phones[phone].Settle(player);
        if (testing::Test::HasFailure())
            break;
    }
}

} // namespace
} // namespace Vorsk::Shared
