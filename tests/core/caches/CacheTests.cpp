#include "ResultOf.h"
#include "core/caches/ChainedCache.h"
#include "core/caches/DeferredLoadingCache.h"
#include "core/caches/DelegateCache.h"
#include "core/caches/ExpiringCache.h"
#include "core/caches/KeyValueStoreCacheAdapter.h"
#include "engine/base/Clock.h"
#include "engine/base/Preferences.h"

#include <gtest/gtest.h>

#include <chrono>
#include <map>
#include <stdexcept>
#include <string>

namespace Vorsk::Shared
{
namespace
{

using namespace std::chrono_literals;

using Cache = ICache<int, std::string>;
using Text = std::optional<std::string>;

// Answers at once, or, while it is slow, when the test completes the load.
struct Source
{
    std::map<int, std::string> Texts;
    std::vector<int> Loaded;
    bool IsSlow = false;
    Engine::Completion<Text> Answer;

    Engine::Task<Text> Load(int key)
    {
        Loaded.push_back(key);
        if (IsSlow)
            co_return co_await Answer;
        const auto found = Texts.find(key);
        co_return found == Texts.end() ? Text() : Text(found->second);
    }

    DelegateCache<int, std::string> AsCache()
    {
        return DelegateCache<int, std::string>([this](int key) { return Load(key); },
                                               [this](int key, Text text)
                                               { return Save(key, std::move(text)); });
    }

    Engine::Task<> Save(int key, Text text)
    {
        Texts[key] = text.value_or("absent");
        co_return;
    }
};

class DeferredLoading : public testing::Test
{
protected:
    DeferredLoadingCache<int, std::string> MakeCache(int maxItems = 100)
    {
        return {std::make_unique<DelegateCache<int, std::string>>([this](int key) { return Game.Load(key); }),
                maxItems, 2h, [this] { return Clock.UtcNow(); }};
    }

    Source Game;
    Engine::ManualClock Clock;
};

TEST_F(DeferredLoading, AnswersAtOnceWhenTheSourceDoes)
{
    auto cache = MakeCache();
    Game.Texts[1] = "Ann";
    const auto deferred = cache.Load(1);
    EXPECT_EQ(deferred->CurrentValue(), "Ann");
    int calls = 0;
    const auto connection = deferred->Then([&](int, const Text&) { ++calls; });
    EXPECT_EQ(calls, 1);
}

TEST_F(DeferredLoading, SharesOneLoadAndRefinesTheOlderCopy)
{
    auto cache = MakeCache();
    Game.Texts[1] = "old";
    cache.Load(1);
    Clock.Advance(2h);
    EXPECT_EQ(cache.Load(1)->CurrentValue(), "old");
    EXPECT_EQ(Game.Loaded.size(), 1u) << "two hours old is fresh";

    Clock.Advance(1ms);
    Game.IsSlow = true;
    std::string seen;
    const auto append = [&](int, const Text& text) { seen += text.value_or("nothing") + " "; };
    const auto first = cache.Load(1)->Then(append);
    const auto second = cache.Load(1)->Then(append);
    {
        const auto closedView = cache.Load(1)->Then(append);
    }
    const Engine::Task<Text> result = cache.Load(1)->Result();
    EXPECT_EQ(seen, "old old old ");
    EXPECT_EQ(Game.Loaded.size(), 2u);

    Game.Answer.Complete(Text("new"));
    EXPECT_EQ(seen, "old old old new new ");
    EXPECT_TRUE(result.IsDone());
    EXPECT_EQ(*cache.TryLoadLocal(1), "new");
}

TEST_F(DeferredLoading, FallsBackOnTheOlderCopyAndTriesAgain)
{
    auto cache = MakeCache();
    Game.IsSlow = true;
    const auto missing = cache.Load(2);
    std::string seen;
    const auto connection = missing->Then([&](int, const Text& text) { seen += text.value_or("nothing"); });
    EXPECT_EQ(seen, "");
    Game.Answer.Fail(std::runtime_error("no connection"));
    EXPECT_EQ(seen, "nothing");
    EXPECT_FALSE(cache.ContainsKey(2));

    Game.IsSlow = false;
    Game.Texts[2] = "Be";
    EXPECT_EQ(cache.Load(2)->CurrentValue(), "Be");

    Clock.Advance(3h);
    Game.Texts.clear();
    EXPECT_EQ(cache.Load(2)->CurrentValue(), "Be") << "the source has no answer any more";
}

TEST_F(DeferredLoading, SettlesAlsoWhenAnActionFails)
{
    auto cache = MakeCache();
    Game.IsSlow = true;
    const auto deferred = cache.Load(1);
    const auto other = cache.Load(1);
    const auto connection =
        deferred->Then([](int, const Text&) { throw std::runtime_error("the view is broken"); });
    std::string seen;
    const auto next = deferred->Then([&](int, const Text& text) { seen += text.value_or("nothing"); });
    const Engine::Task<Text> result = deferred->Result();
    Game.Answer.Complete(Text("Ann"));
    EXPECT_TRUE(result.IsDone());
    EXPECT_EQ(seen, "Ann");
    EXPECT_EQ(other->CurrentValue(), "Ann");
}

TEST_F(DeferredLoading, MakesRoomForNewItems)
{
    auto cache = MakeCache(3);
    const auto save = [&](int key) { EXPECT_TRUE(cache.Save(key, "text").IsDone()); };
    const auto keys = [&]
    {
        std::string present;
        for (int key = 1; key <= 9; ++key)
            if (cache.ContainsKey(key))
                present += std::to_string(key);
        return present;
    };
    save(2);
    Clock.Advance(10min);
    save(1);
    save(3);
    Clock.Advance(10min);
    save(4);
    EXPECT_EQ(keys(), "134") << "the oldest goes";
    save(5);
    EXPECT_EQ(keys(), "345") << "of two equally old ones, the first";

    Clock.Advance(2h);
    save(6);
    EXPECT_EQ(keys(), "456") << "one expired item is enough";

    Clock.SetUtcNow(Clock.UtcNow() - 5h);
    cache.Load(6);
    EXPECT_EQ(Game.Loaded, std::vector{6}) << "nothing stays fresh for as long as the clock was set back";
    save(7);
    EXPECT_EQ(keys(), "567");
}

TEST_F(DeferredLoading, StopsWithItsOwner)
{
    Game.IsSlow = true;
    auto cache = std::make_unique<DeferredLoadingCache<int, std::string>>(
        std::make_unique<DelegateCache<int, std::string>>([this](int key) { return Game.Load(key); }), 10,
        2h);
    const auto deferred = cache->Load(1);
    cache = nullptr;
    Game.Answer.Complete(Text("Ann"));
    EXPECT_EQ(deferred->CurrentValue(), std::nullopt);
}

TEST(ExpiringCache, AsksOnlyForWhatIsNotFresh)
{
    Source source;
    source.Texts = {{1, "one"}, {2, "two"}};
    auto backing = source.AsCache();
    Engine::ManualClock clock;
    ExpiringCache<int, std::string> cache(backing, 10, 1000ms, [&] { return clock.UtcNow(); });

    EXPECT_EQ(ResultOf(cache.Load(1)), "one");
    EXPECT_EQ(ResultOf(cache.Load(3)), std::nullopt);
    const Cache::Values all{{1, "one"}, {3, std::nullopt}, {2, "two"}};
    EXPECT_EQ(ResultOf(cache.BatchLoad({1, 2, 3})), all);
    EXPECT_EQ(source.Loaded, (std::vector{1, 3, 2})) << "that 3 has no value is known";

    clock.Advance(1000ms);
    ResultOf(cache.Load(1));
    clock.Advance(1ms);
    EXPECT_EQ(cache.TryLoadLocal(1), nullptr);
    ResultOf(cache.Load(1));
    EXPECT_EQ(source.Loaded, (std::vector{1, 3, 2, 1}));
}

TEST(ChainedCache, PassesOnWhatItsSwitchesSay)
{
    Source near, far;
    auto first = near.AsCache();
    auto second = far.AsCache();
    far.Texts = {{1, "one"}};

    auto writing = ChainedCacheExtension::WriteThrough<int, std::string>(first, second);
    EXPECT_EQ(ResultOf(writing.Load(1)), std::nullopt);
    EXPECT_TRUE(writing.Save(2, "two").IsDone());
    EXPECT_EQ(near.Texts[2] + far.Texts[2], "twotwo");

    auto reading = ChainedCacheExtension::ReadThrough<int, std::string>(first, second);
    EXPECT_EQ(ResultOf(reading.Load(1)), "one");
    EXPECT_EQ(near.Texts[1], "one") << "the first keeps a copy";
    EXPECT_TRUE(reading.Save(3, "three").IsDone());
    EXPECT_FALSE(far.Texts.contains(3));
}

TEST(KeyValueStoreCacheAdapter, MakesUpAMissingValueForOneKeyAndNotForMany)
{
    Engine::MemoryPreferences entries;
    Core::PreferencesKeyValueStore store(entries);
    KeyValueStoreCacheAdapter<int, std::string> cache(store);
    EXPECT_TRUE(cache.Save(-5, "five").IsDone());
    EXPECT_EQ(store.GetString("-5", ""), "\"five\"");
    EXPECT_EQ(ResultOf(cache.Load(-5)), "five");
    EXPECT_EQ(ResultOf(cache.Load(6)), "");
    EXPECT_EQ(ResultOf(cache.BatchLoad({6, -5})), (Cache::Values{{-5, "five"}}));
    EXPECT_TRUE(cache.Invalidate(-5).IsDone());
    EXPECT_EQ(cache.TryLoadLocal(-5), std::nullopt);
}

} // namespace
} // namespace Vorsk::Shared
