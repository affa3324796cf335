/*
 * Checks how Event calls its handlers when connections come and go, also in the middle of a raise,
 * and how a coroutine can wait for a raise. A handler stays connected as long as its Connection
 * lives, so the tests steer it through the scopes of those objects. What was called is collected
 * in a string whose order matters. Query does the same for handlers that return a value.
 */
#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <tuple>
#include <vector>

using namespace Engine;

TEST(Event, CallsHandlersInOrderUntilTheirConnectionDies)
{
    Event<char> event;
    std::string heard;
    // The handler takes name by value because it outlives this call, and heard by reference so
    // that the handlers write into one text.
    const auto note = [&](std::string name)
    { return [&heard, name](char what) { heard += name + what + ' '; }; };
    const Connection first = event.Connect(note("a"));
    {
        const Connection second = event.Connect(note("b"));
        const Connection twice = event.Connect(note("a"));
        event.Raise('1');
    }
    event.Raise('2');
    EXPECT_EQ(heard, "a1 b1 a1 a2 ");
}

TEST(Event, ChangesDuringARaiseCountFromTheNext)
{
    Event<> event;
    std::string heard;
    std::vector<Connection> connections;
    connections.push_back(event.Connect(
        [&]
        {
            heard += 'a';
            // Connected again in the second raise, so a third raise would call two of them.
            connections.push_back(event.Connect([&] { heard += 'c'; }));
        }));
    connections.push_back(event.Connect([&] { heard += 'b'; }));
    event.Raise();
    EXPECT_EQ(heard, "ab");
    event.Raise();
    EXPECT_EQ(heard, "ababc");

    heard.clear();
    event.Clear();
    const Connection clearing = event.Connect(
        [&]
        {
            event.Clear();
            heard += 'x';
        });
    // Clear waits for the next raise, so this handler still runs once after it: "xy", then nothing
    // more.
    const Connection behind = event.Connect([&] { heard += 'y'; });
    event.Raise();
    EXPECT_EQ(heard, "xy");
    event.Raise();
    EXPECT_EQ(heard, "xy");
    EXPECT_TRUE(event.IsEmpty());
}

// Unlike Clear, a dying Connection counts at once, since its handler may refer to things that die
// with it.
TEST(Event, AHandlerWhoseOwnerDiesDuringTheRaiseIsNotCalled)
{
    Event<> event;
    int called = 0;
    auto owner = std::make_unique<Connection>();
    const Connection killer = event.Connect([&] { owner.reset(); });
    *owner = event.Connect([&] { ++called; });
    event.Raise();
    EXPECT_EQ(called, 0);
}

TEST(Event, MayBeDestroyedByItsHandler)
{
    auto event = std::make_unique<Event<>>();
    int called = 0;
    const Connection killer = event->Connect([&] { event.reset(); });
    const Connection behind = event->Connect([&] { ++called; });
    event->Raise();
    // The raise goes on to the second handler although the event is gone, so it must not rely on
    // the event's own memory by then.
    EXPECT_EQ(called, 1);
}

TEST(Event, RaisesInsideARaise)
{
    Event<int> event;
    std::string heard;
    const Connection countdown = event.Connect(
        [&](int left)
        {
            heard += std::to_string(left);
            if (left > 0)
                event.Raise(left - 1);
        });
    event.Raise(3);
    EXPECT_EQ(heard, "3210");
}

TEST(Event, MayBeAwaitedForOneRaise)
{
    Event<const std::string&, int> event;
    std::string heard;
    const Connection before = event.Connect([&](const std::string&, int) { heard += '('; });
    const auto listen = [&]() -> Task<>
    {
        const auto [first, count] = co_await event;
        const std::string second = std::get<0>(co_await event);
        heard += first + std::to_string(count) + second;
    };
    // Runs up to its first co_await at once, which puts it between the two handlers.
    const Task<> task = listen();
    const Connection after = event.Connect([&](const std::string&, int) { heard += ')'; });
    event.Raise("a", 1);
    EXPECT_EQ(heard, "()");
    event.Raise("b", 2);
    // The second wait was connected during the first raise, so it now stands behind the handler of
    // ")" and "a1b" comes last.
    EXPECT_EQ(heard, "()()a1b");
    event.Raise("c", 3);
    EXPECT_EQ(heard, "()()a1b()");

    Event<std::unique_ptr<int>&> lent;
    const auto take = [&]() -> Task<> { heard = std::to_string(*std::move(co_await lent)); };
    const Task<> taker = take();
    {
        // Destroyed while it waits, so the raise below must reach taker alone.
        const Task<> gone = take();
    }
    auto value = std::make_unique<int>(8);
    lent.Raise(value);
    EXPECT_EQ(heard, "8");
}

TEST(Query, GivesTheLastAnswer)
{
    Query<int(int)> query;
    EXPECT_EQ(query.Ask(1), std::nullopt);
    const Connection doubled = query.Connect([](int value) { return 2 * value; });
    const Connection tripled = query.Connect([](int value) { return 3 * value; });
    // Both handlers are connected, giving 10 and 15; the later answer is kept.
    EXPECT_EQ(query.Ask(5), 15);
}
