#include "core/storage/CacheItem.h"
#include "core/storage/PersistentKeyValueStorage.h"
#include "core/storage/PureJsonDataStore.h"
#include "engine/base/Files.h"
#include "engine/base/TemporaryFolder.h"

#include <boost/describe/class.hpp>
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>

namespace Vorsk::Shared
{

struct Profile
{
    std::string name;
    int level = 0;
};
BOOST_DESCRIBE_STRUCT(Profile, (), (name, level))

namespace
{

using namespace std::chrono_literals;

class DataFiles : public testing::Test
{
protected:
    DataFiles() { Engine::SetUserDataFolder(Folder / "data"); }
    ~DataFiles() override { Engine::SetUserDataFolder({}); }

    std::filesystem::path Path(const char* name) const { return Folder / "data" / name; }
    std::string Content(const char* name) const { return Engine::ReadFile(Path(name)).value_or("no file"); }
    void Write(const char* name, std::string_view content) { Engine::WriteFileSafely(Path(name), content); }

    Engine::TemporaryFolder Folder;
    Engine::Worker Worker;
    Engine::FrameClock Clock;
};

TEST_F(DataFiles, KeepTheirFormat)
{
    JsonDataStore<int> store(Worker, "numbers");
    const Engine::Task<> save = store.Save({{"2", 20}, {"1", 10}});
    Worker.Finish();
    EXPECT_TRUE(save.IsDone());
    EXPECT_EQ(Content("numbers.ds"), "2=20\n1=10\n");

    PureJsonDataStore<Profile> pureStore(Worker, "me");
    const Engine::Task<> pureSave = pureStore.Save({"Ann", 3});
    Worker.Finish();
    EXPECT_EQ(Content("me.ds"), R"({"name":"Ann","level":3})");
    EXPECT_EQ(pureStore.Load().name, "Ann");
}

TEST_F(DataFiles, ReadWhatOtherToolsWrite)
{
    Write("names.ds", "\xEF\xBB\xBF"
                      "a=\"x=y\"\r\n\r\n=\"no key\"\rb=\"old\"\nb=\"new\"");
    const JsonDataStore<std::string> store(Worker, "names");
    const JsonDataStore<std::string>::Dictionary expected{{"a", "x=y"}, {"", "no key"}, {"b", "new"}};
    EXPECT_EQ(store.LoadSync(), expected);
    EXPECT_FALSE(std::filesystem::exists(Path("names.ds.damaged")));

    const auto load = store.Load();
    Worker.Finish();
    EXPECT_TRUE(load.IsDone());
}

TEST_F(DataFiles, NeverStopAStart)
{
    std::string binary(100'000, '\0');
    for (std::size_t i = 0; i < binary.size(); ++i)
        binary[i] = static_cast<char>(i * i * 31 >> 3);
    const std::string line = "7={\"name\":\"Ann\",\"level\":3}\n";
    const struct
    {
        const char* Name;
        std::string Content;
        int ExpectedCount;
    } cases[] = {
        {"empty", "", 0},
        {"cut off", line + "8={\"name\":\"Be", 1},
        {"other keys", line + "x" + line + "=" + line, 1},
        {"binary", line + binary, 1},
        {"huge", line + std::string(100 << 20, 'x'), 1},
        {"deep", line + "8=" + std::string(1 << 20, '['), 1},
    };
    for (const auto& damaged : cases)
    {
        Write("user_profiles.ds", damaged.Content);
        for (const char* start : {"first start", "second start"})
        {
            SCOPED_TRACE(std::string(damaged.Name) + ", " + start);
            const PersistentKeyValueStorage<Profile> storage(Worker, Clock, "user_profiles");
            EXPECT_EQ(storage.Count(), damaged.ExpectedCount);
        }
        PureJsonDataStore<Profile> cookie(Worker, "gclb-cookie");
        Write("gclb-cookie.ds", damaged.Content);
        EXPECT_EQ(cookie.Load().level, 0) << damaged.Name;
        EXPECT_EQ(cookie.Load().level, 0) << damaged.Name;
    }
    EXPECT_TRUE(std::filesystem::exists(Path("user_profiles.ds.damaged")));
}

// A file that were rewritten in place would be lost with a process that is killed meanwhile. The second name
// shows whether the old content stays untouched.
TEST_F(DataFiles, AreNeverRewrittenInPlace)
{
    Write("me.ds", R"({"name":"Ann"})");
    Write("numbers.ds", "1=10\n");
    std::filesystem::create_hard_link(Path("me.ds"), Path("me before"));
    std::filesystem::create_hard_link(Path("numbers.ds"), Path("numbers before"));

    PureJsonDataStore<Profile> profile(Worker, "me");
    JsonDataStore<int> numbers(Worker, "numbers");
    const Engine::Task<> saves[] = {profile.Save({"Be", 1}), numbers.Save({})};
    Worker.Finish();
    EXPECT_EQ(profile.Load().name, "Be");
    EXPECT_EQ(Content("numbers.ds"), "");
    EXPECT_EQ(Content("me before"), R"({"name":"Ann"})");
    EXPECT_EQ(Content("numbers before"), "1=10\n");
}

TEST_F(DataFiles, WriteABurstOfChangesOnce)
{
    PersistentKeyValueStorage<int> storage(Worker, Clock, "numbers");
    storage.Set(3, 30);
    Clock.Step(200ms);
    storage.Set(1, 10);
    storage.Set(2, 20);
    EXPECT_TRUE(storage.Remove(1));
    EXPECT_FALSE(storage.Remove(1));
    Clock.Step(55ms);
    Worker.Finish();
    EXPECT_EQ(Content("numbers.ds"), "no file");
    Clock.Step(1ms);
    storage.Set(4, 40); // too late for this write
    Worker.Finish();
    EXPECT_EQ(Content("numbers.ds"), "3=30\n2=20\n");

    Clock.Step(1s);
    Worker.Finish();
    EXPECT_EQ(Content("numbers.ds"), "3=30\n2=20\n");
    storage.Set(5, 50);
    Clock.Step(1s);
    Worker.Finish();
    const PersistentKeyValueStorage<int> nextRun(Worker, Clock, "numbers");
    EXPECT_EQ(nextRun.Count(), 4);
    EXPECT_EQ(nextRun[4], 40);
    EXPECT_THROW(nextRun.Get(1), Engine::KeyNotFoundError);
}

TEST_F(DataFiles, KeepCachedRecordsWithTheirAge)
{
    const auto storedAt = Engine::DateTime::FromUnixMilliseconds(1'700'000'000'500);
    PersistentKeyValueStorage<CacheItem<Profile>> storage(Worker, Clock, "user_profiles");
    storage.Set(9007199254740993, {{"Ann", 3}, storedAt});
    Clock.Step(1s);
    Worker.Finish();
    EXPECT_EQ(Content("user_profiles.ds"), "9007199254740993={\"Data\":{\"name\":\"Ann\",\"level\":3},"
                                           "\"Timestamp\":\"2023-11-14T22:13:20.5Z\"}\n");
    const PersistentKeyValueStorage<CacheItem<Profile>> nextRun(Worker, Clock, "user_profiles");
    EXPECT_EQ(nextRun[9007199254740993].Timestamp, storedAt);
}

TEST_F(DataFiles, WriteAgainAfterAFailure)
{
    PersistentKeyValueStorage<int> storage(Worker, Clock, "numbers");
    Write("numbers.ds.new/in the way", "");
    storage.Set(1, 10);
    Clock.Step(1s);
    Worker.Finish();
    EXPECT_EQ(Content("numbers.ds"), "no file");

    std::filesystem::remove_all(Path("numbers.ds.new"));
    storage.Set(2, 20);
    Clock.Step(1s);
    Worker.Finish();
    EXPECT_EQ(Content("numbers.ds"), "1=10\n2=20\n");
}

} // namespace
} // namespace Vorsk::Shared
