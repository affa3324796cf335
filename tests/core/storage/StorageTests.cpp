/*
 * Runs the local storages over preferences held in memory, so that a test can plant the stored
 * JSON text and read it back exactly. The fixture owns the preferences, the connection, the player
 * and the clock, and a storage reaches them through Services. A restart is played by making a new
 * storage over the same entries, a sign-in by setting Player.Id and then raising OnConnected. The
 * last test takes the storages from a container instead and lets them talk to a server made of two
 * lambdas.
 */
#include "core/storage/LocalMutableStorage.h"
#include "core/storage/StorageRegistration.h"
#include "engine/base/Container.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Preferences.h"

#include <boost/describe/class.hpp>
#include <gtest/gtest.h>

#include <chrono>
#include <vector>

namespace Vorsk::Shared
{

// Its default of 3 marks a value that was reset or never read; the tests store other numbers to
// tell the two apart.
struct Lure
{
    int bait = 3;
};
BOOST_DESCRIBE_STRUCT(Lure, (), (bait))

namespace
{

using namespace std::chrono_literals;

// Members are built from top to bottom: Preferences wraps Entries, and Services needs the four
// above it, so the order must stay.
class Storages : public testing::Test
{
protected:
    struct FakeConnection final : Online::IConnectionHandler
    {
        Engine::Task<> Connect() override { co_return; }
        bool IsConnected() const override { return true; }
    };
    struct FakeUser final : Online::ICurrentUser
    {
        std::int64_t UserId() const override { return Id; }
        // 0 stands for nobody having signed in yet.
        std::int64_t Id = 0;
    };

    Engine::MemoryPreferences Entries;
    Core::PreferencesKeyValueStore Preferences{Entries};
    FakeConnection Connection;
    FakeUser Player;
    Engine::FrameClock Clock;
    StorageServices Services{Preferences, Connection, Player, Clock};
};

TEST_F(Storages, KeepTheirRecordUnderItsNameOrTheirKey)
{
    LocalMutableStorage<Lure> named(Services);
    LocalMutableStorage<Lure> keyed(Services, "lure");
    LocalMutableStorage<std::vector<Lure>> list(Services);
    named.Data().bait = 4;
    // A change of Data stays in memory until Save.
    EXPECT_FALSE(Entries.Has("Lure"));
    named.Save();
    // Reset writes the default at once, which is why "lure" holds 3 below without a Save.
    keyed.Reset();
    list.Data().emplace_back();
    list.Save();
    EXPECT_EQ(Entries.GetString("Lure"), R"({"bait":4})");
    EXPECT_EQ(Entries.GetString("lure"), R"({"bait":3})");
    // The name given to a list without a key says nothing of what its elements are.
    EXPECT_EQ(Entries.GetString("List`1"), R"([{"bait":3}])");
}

TEST_F(Storages, KeepTheirValueWhenThereIsNothingToRead)
{
    // Three records are tried: none, an empty one and JSON that is cut off. The first two are
    // passed over in silence and the third throws, but the 5 in memory outlives them all.
    LocalMutableStorage<Lure> storage(Services);
    storage.Data().bait = 5;
    storage.Load();
    Entries.SetString("Lure", "");
    storage.Load();
    Entries.SetString("Lure", "{\"bait\":");
    EXPECT_ANY_THROW(storage.Load());
    EXPECT_EQ(storage.Data().bait, 5);

    // Here the error ends in a reset, from 5 to 3. The broken text is replaced too, or the last
    // Load would throw again.
    LoadOrReset(storage);
    EXPECT_EQ(storage.Data().bait, 3);
    EXPECT_NO_THROW(storage.Load());
}

TEST_F(Storages, StartAnewWithAnotherPlayer)
{
    // Each call is a fresh start. The first two results are dropped at once, so just the third
    // storage is left to hear OnConnected further down.
    const auto startWithBait = [&](int bait)
    {
        auto storage = std::make_unique<LocalMutableStorage<Lure>>(Services);
        storage->Load();
        EXPECT_EQ(storage->Data().bait, bait);
        return storage;
    };
    // What was stored before the first sign-in belongs to the first player.
    Entries.SetString("Lure", R"({"bait":7})");
    startWithBait(7);
    Player.Id = 1;
    // Player 1 is the first to sign in and takes over the 7 stored under player 0.
    startWithBait(7);
    Player.Id = 2;
    // The 7 now belongs to player 1, so player 2 gets the default.
    auto storage = startWithBait(3);
    storage->Data().bait = 8;
    storage->Save();

    // The same without a restart.
    Player.Id = 1;
    // The 8 is player 2's, so it gives way to the default both in memory and in the entry. Player
    // 1 doesn't get the old 7 back either, as this kind of storage has one record for whoever
    // plays.
    Connection.OnConnected.Raise();
    EXPECT_EQ(storage->Data().bait, 3);
    EXPECT_EQ(Entries.GetString("Lure"), R"({"bait":3})");
}

TEST_F(Storages, BelongToWhoSignsInFirst)
{
    LocalMutableStorage<Lure> storage(Services);
    storage.Data().bait = 7;
    storage.Save();
    // The first round goes from player 0 to 1 and keeps the 7; the second goes from 1 to 2 and
    // starts anew with 3.
    for (const int bait : {7, 3})
    {
        ++Player.Id;
        Connection.OnConnected.Raise();
        EXPECT_EQ(storage.Data().bait, bait);
    }
}

// One that can't be read must not keep the others from changing over.
TEST_F(Storages, FollowThePlayerWhateverIsStoredOfHim)
{
    Player.Id = 1;
    // KeepsEach gives each player a record of his own, so the 7 of player 1 is there again when he
    // returns. The storage named next has no such record.
    LocalMutableStorage<Lure> kept(Services, "kept", PlayerChange::KeepsEach);
    LocalMutableStorage<Lure> next(Services);
    for (auto* storage : {&kept, &next})
    {
        storage->Data().bait = 7;
        storage->Save();
    }
    // This is where the record of player 2 is looked for. It can't be parsed, so the value falls
    // back to 3.
    Entries.SetString("kept-of-2", "{\"bait\":");
    Player.Id = 2;
    Connection.OnConnected.Raise();
    EXPECT_EQ(kept.Data().bait, 3);
    EXPECT_EQ(next.Data().bait, 3);
    Player.Id = 1;
    Connection.OnConnected.Raise();
    EXPECT_EQ(kept.Data().bait, 7);
}

TEST_F(Storages, AreFoundByWhatTheGameMayDoWithThem)
{
    int saves = 0;

    const auto install = [&](Engine::ContainerBuilder& builder)
    {
        builder.Instance(Preferences).As<Core::IKeyValueStore>();
        builder.Instance(Connection).As<Online::IConnectionHandler>();
        builder.Instance(Player).As<Online::ICurrentUser>();
        builder.Instance(Clock);
        // Both lambdas answer without waiting for anything, so the results can be checked right
        // after the calls.
        const auto load = [](Engine::Scope&)
        {
            return [](Online::Empty) -> Engine::Task<Online::Result<Lure>>
            { co_return Online::Result<Lure>::Success({9}); };
        };
        const auto save = [&](Engine::Scope&)
        {
            return [&](Lure) -> Engine::Task<Online::Result<Online::Response>>
            {
                ++saves;
                co_return Online::Result<Online::Response>::Success({});
            };
        };
        RegisterMutableStorage<Lure>(builder, "lure", load, save);
        RegisterImmutableStorage<Lure>(builder, "other", load);
    };
    Engine::Scope scope(install);
    // Each registration is found under its own interface and not under the other, hence one of
    // each.
    EXPECT_EQ(scope.All<IMutableStorage<>>().size(), 1u);
    EXPECT_EQ(scope.All<IImmutableStorage<>>().size(), 1u);

    scope.Get<IImmutableStorage<Lure>>().Load();
    EXPECT_EQ(Entries.GetString("other"), R"({"bait":9})") << "the server is right";
    IMutableStorage<Lure>& storage = scope.Get<IMutableStorage<Lure>>();
    storage.Load();
    storage.Data().bait = 8;
    // The preferences have the 8 at once, while the server hears of it when the clock moves on:
    // one Save, one upload.
    storage.Save();
    EXPECT_EQ(Entries.GetString("lure"), R"({"bait":8})");
    Clock.Step(1s);
    EXPECT_EQ(saves, 1);
}

} // namespace
} // namespace Vorsk::Shared
