#include "engine/base/Completion.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Log.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/base/Timeout.h"

#include <gtest/gtest.h>

#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

using namespace Engine;
using namespace std::chrono_literals;

namespace
{

Task<int> AnswerAsync(int value)
{
    co_return value;
}

Task<> FailAsync(Completion<>& wait)
{
    co_await wait;
    throw std::runtime_error("broken");
}

Task<> NoteAsync(Completion<>& wait, std::string& notes, char note)
{
    co_await wait;
    notes += note;
}

// Counts the locals of frames that are alive.
struct Counted
{
    explicit Counted(int& count)
        : Count(count)
    {
        ++Count;
    }
    ~Counted() { --Count; }
    Counted(const Counted&) = delete;
    Counted& operator=(const Counted&) = delete;

    int& Count;
};

Task<> HoldAsync(Completion<>& wait, int& alive, int& resumed)
{
    const Counted counted(alive);
    co_await wait;
    ++resumed;
}

} // namespace

TEST(Task, RunsInItsCallerUpToTheFirstUnfinishedWait)
{
    std::string notes;
    Completion<> wait;
    const auto run = [&]() -> Task<>
    {
        notes += 'a';
        notes += std::to_string(co_await AnswerAsync(1));
        co_await wait;
        notes += 'c';
    };
    const Task<> task = run();
    EXPECT_EQ(notes, "a1");
    notes += 'b';
    wait.Complete();
    EXPECT_EQ(notes, "a1bc");
    EXPECT_TRUE(task.IsDone());
}

TEST(Completion, ResumesItsWaitersInsideTheCallInTheirOrderAndOnce)
{
    std::string notes;
    Completion<> wait;
    const Task<> first = NoteAsync(wait, notes, '1');
    const Task<> second = NoteAsync(wait, notes, '2');
    EXPECT_TRUE(wait.Complete());
    EXPECT_EQ(notes, "12");
    EXPECT_FALSE(wait.Complete());
    EXPECT_FALSE(wait.Fail(std::runtime_error("late")));
    EXPECT_EQ(notes, "12");
}

TEST(Completion, MayBeDestroyedByItsFirstWaiter)
{
    auto answer = std::make_unique<Completion<std::string>>();
    std::string heard;
    const auto destroy = [&]() -> Task<>
    {
        heard += co_await *answer;
        answer.reset();
    };
    const auto listen = [&]() -> Task<> { heard += co_await *answer; };
    const Task<> first = destroy();
    const Task<> second = listen();
    answer->Complete("yes ");
    EXPECT_EQ(heard, "yes yes ");
}

TEST(Task, ErrorsReachWhoeverAwaits)
{
    Completion<> wait;
    std::string caught;
    const auto run = [&]() -> Task<>
    {
        try
        {
            co_await FailAsync(wait);
        }
        catch (const std::runtime_error& error)
        {
            caught = error.what();
        }
    };
    const Task<> task = run();
    wait.Complete();
    EXPECT_EQ(caught, "broken");
    EXPECT_FALSE(task.HasFailed());
}

TEST(TaskScope, LogsTheErrorOfATaskThatNobodyAwaits)
{
    std::vector<std::string> lines;
    const LogSink sink([&](LogLevel, std::string_view text) { lines.emplace_back(text); });
    Completion<> wait;
    TaskScope scope;
    scope.Start(FailAsync(wait));
    wait.Complete();
    ASSERT_EQ(lines.size(), 1u);
    EXPECT_NE(lines[0].find("broken"), std::string::npos);
    EXPECT_TRUE(scope.IsEmpty());
}

TEST(TaskScope, EndsAThousandSuspendedTasksWithoutResumingOne)
{
    int alive = 0;
    int resumed = 0;
    Completion<> wait;
    {
        TaskScope scope;
        for (int i = 0; i < 1000; ++i)
        {
            const auto outer = [](Completion<>& end, int& living, int& woken) -> Task<>
            {
                const Counted counted(living);
                co_await HoldAsync(end, living, woken);
                ++woken;
            };
            scope.Start(outer(wait, alive, resumed));
        }
        EXPECT_EQ(alive, 2000);
    }
    EXPECT_EQ(alive, 0);
    wait.Complete();
    EXPECT_EQ(resumed, 0);
}

TEST(TaskScope, AFlowMayEndTheScopeItRunsIn)
{
    int alive = 0;
    std::string notes;
    Completion<> wait;
    Completion<> never;
    std::optional<TaskScope> scope(std::in_place);
    const auto inner = [&]() -> Task<>
    {
        const Counted counted(alive);
        co_await wait;
        scope.reset();
        notes += "goes on to its next wait";
        co_await never;
        notes += ", not further";
    };
    const auto outer = [&]() -> Task<>
    {
        const Counted counted(alive);
        co_await inner();
        notes += ", nor its caller";
    };
    scope->Start(outer());
    wait.Complete();
    EXPECT_EQ(notes, "goes on to its next wait");
    EXPECT_EQ(alive, 0);
    never.Complete();
    EXPECT_EQ(notes, "goes on to its next wait");
}

TEST(Task, MayBeDestroyedBeforeOrAfterItsWaiter)
{
    std::string notes;
    Completion<> wait;
    std::optional<Task<>> work(NoteAsync(wait, notes, 'w'));
    const auto watch = [&]() -> Task<>
    {
        co_await work->WhenDone();
        notes += 'x';
    };
    {
        const Task<> gone = watch();
    }
    std::optional<Task<>> deserted(watch());
    work.reset();
    deserted.reset();
    wait.Complete();
    EXPECT_EQ(notes, "");
}

TEST(WhenAll, GivesResultsInOrderAndRaisesAfterAllHaveFinished)
{
    Completion<int> late;
    const auto lateAsync = [&]() -> Task<int> { co_return co_await late; };
    std::vector<Task<int>> tasks;
    tasks.push_back(lateAsync());
    tasks.push_back(AnswerAsync(2));
    Task<std::vector<int>> all = WhenAll(std::move(tasks));
    EXPECT_FALSE(all.IsDone());
    late.Complete(1);
    std::vector<int> results;
    const auto read = [&]() -> Task<> { results = co_await std::move(all); };
    const Task<> reader = read();
    EXPECT_EQ(results, (std::vector{1, 2}));

    Completion<> fails;
    Completion<> ends;
    std::string notes;
    std::vector<Task<>> some;
    some.push_back(FailAsync(fails));
    some.push_back(NoteAsync(ends, notes, 'e'));
    const Task<> both = WhenAll(std::move(some));
    fails.Complete();
    EXPECT_FALSE(both.IsDone());
    ends.Complete();
    EXPECT_TRUE(both.HasFailed());
}

TEST(WhenAny, LetsTheLosersRunOn)
{
    std::string notes;
    Completion<> slow;
    Completion<> fast;
    TaskScope scope;
    std::vector<Task<>> tasks;
    tasks.push_back(NoteAsync(slow, notes, 's'));
    tasks.push_back(NoteAsync(fast, notes, 'f'));
    std::size_t winner = 9;
    const auto race = [&]() -> Task<>
    {
        Task<std::size_t> any = WhenAny(scope, std::move(tasks));
        winner = co_await std::move(any);
    };
    const Task<> run = race();
    fast.Complete();
    EXPECT_EQ(winner, 1u);
    slow.Complete();
    EXPECT_EQ(notes, "fs");
    EXPECT_TRUE(scope.IsEmpty());
}

TEST(FrameClock, CountsScaledTimeAndResumesInOrder)
{
    FrameClock clock;
    std::string notes;
    const auto note = [&](Task<> wait, char letter) -> Task<>
    {
        co_await std::move(wait);
        notes += letter;
    };
    const Task<> half = note(clock.DelayAsync(500ms), 'h');
    const Task<> next = note(clock.FramesAsync(1), 'n');
    const Task<> none = note(clock.DelayAsync(0ms), '0');
    const Task<> until = note(clock.WaitUntilAsync([] { return true; }), 'u');
    EXPECT_EQ(notes, "");
    clock.Step(250ms);
    EXPECT_EQ(notes, "n0u");
    clock.TimeScale = 0;
    clock.Step(10s);
    EXPECT_EQ(notes, "n0u");
    clock.TimeScale = 0.5f;
    clock.Step(499ms);
    EXPECT_EQ(notes, "n0u");
    clock.Step(2ms);
    EXPECT_EQ(notes, "n0uh");
}

TEST(FrameClock, AWaitBegunInAFrameEndsInALaterOne)
{
    FrameClock clock;
    int frames = 0;
    const auto count = [&]() -> Task<>
    {
        for (;;)
        {
            co_await clock.NextFrame();
            ++frames;
        }
    };
    const Task<> task = count();
    clock.Step(1ms);
    clock.Step(1ms);
    EXPECT_EQ(frames, 2);
}

TEST(Timeout, DestroysWhatTakesTooLong)
{
    FrameClock clock;
    int alive = 0;
    int resumed = 0;
    Completion<> wait;
    Task<> late = WithTimeout(clock, 5s, HoldAsync(wait, alive, resumed));
    clock.Step(4s);
    EXPECT_FALSE(late.IsDone());
    clock.Step(1s);
    EXPECT_TRUE(late.HasFailed());
    EXPECT_EQ(alive, 0);
    const auto observe = [&]() -> Task<> { EXPECT_THROW(co_await std::move(late), TimeoutError); };
    const Task<> observed = observe();

    Completion<> soon;
    const Task<> quick = WithTimeout(clock, 5s, HoldAsync(soon, alive, resumed));
    soon.Complete();
    EXPECT_TRUE(quick.IsDone());
    EXPECT_FALSE(quick.HasFailed());
    EXPECT_EQ(resumed, 1);
}
