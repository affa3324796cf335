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

struct Lure
{
    int bait = 3;
};
BOOST_DESCRIBE_STRUCT(Lure, (), (bait))

namespace
{

using namespace std::chrono_literals;

class Storages : public testing::Test
{
protected:
    Engine::MemoryPreferences Entries;
    Core::PreferencesKeyValueStore Preferences{Entries};
};

TEST_F(Storages, KeepTheirRecordUnderItsNameOrTheirKey)
{
    LocalMutableStorage<Lure> named(Preferences);
    LocalMutableStorage<Lure> keyed(Preferences, "lure");
    LocalMutableStorage<std::vector<Lure>> list(Preferences);
    named.Data().bait = 4;
    EXPECT_FALSE(Entries.Has("Lure"));
    named.Save();
    keyed.Reset();
    list.Data().emplace_back();
    list.Save();
    EXPECT_EQ(Entries.GetString("Lure"), R"({"bait":4})");
    EXPECT_EQ(Entries.GetString("lure"), R"({"bait":3})");
    EXPECT_EQ(Entries.GetString("List`1"), R"([{"bait":3}])");
}

TEST_F(Storages, KeepTheirValueWhenThereIsNothingToRead)
{
    LocalMutableStorage<Lure> storage(Preferences);
    storage.Data().bait = 5;
    storage.Load();
    Entries.SetString("Lure", "");
    storage.Load();
    Entries.SetString("Lure", "{\"bait\":");
    EXPECT_ANY_THROW(storage.Load());
    EXPECT_EQ(storage.Data().bait, 5);

    LoadOrReset(storage);
    EXPECT_EQ(storage.Data().bait, 3);
    EXPECT_NO_THROW(storage.Load());
}

TEST_F(Storages, AreFoundByWhatTheGameMayDoWithThem)
{
    struct FakeConnection final : Online::IConnectionHandler
    {
        Engine::Task<> Connect() override { co_return; }
        bool IsConnected() const override { return true; }
    } connection;
    struct Nobody final : Online::ICurrentUser
    {
        std::int64_t UserId() const override { return 0; }
    } nobody;
    Engine::FrameClock clock;
    int saves = 0;

    const auto install = [&](Engine::ContainerBuilder& builder)
    {
        builder.Instance(Preferences).As<Core::IKeyValueStore>();
        builder.Instance(connection).As<Online::IConnectionHandler>();
        builder.Instance(nobody).As<Online::ICurrentUser>();
        builder.Instance(clock);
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
        RegisterMutableStorage<Lure>(builder, load, save);
        RegisterImmutableStorage<Lure>(builder, load, std::make_shared<RemoteMergeStrat<Lure>>(), "other");
    };
    Engine::Scope scope(install);
    EXPECT_EQ(scope.All<IMutableStorage<>>().size(), 1u);
    EXPECT_EQ(scope.All<IImmutableStorage<>>().size(), 1u);

    scope.Get<IImmutableStorage<Lure>>().Load();
    EXPECT_EQ(Entries.GetString("other"), R"({"bait":9})") << "the server is right";
    scope.Get<IMutableStorage<Lure>>().Save();
    EXPECT_EQ(Entries.GetString("Vorsk.Shared.Lure"), R"({"bait":3})");
    clock.Step(1s);
    EXPECT_EQ(saves, 1);
}

} // namespace
} // namespace Vorsk::Shared
