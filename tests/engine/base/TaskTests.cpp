/*
 * Checks the coroutine tasks and what is built on them: completions, scopes, timeouts, cancelling
 * and the frame clock. A task starts running when its function is called and stops at the first
 * wait that is unfinished. A test then completes a Completion or steps the clock, which resumes
 * the waiting code inside that very call, so the order of the notes can be compared exactly.
 * Destroying a task or its scope ends suspended code without resuming it. Counters of living
 * locals show whether its frames are really gone.
 */
#include "engine/base/Completion.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Log.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/base/Timeout.h"
#include "engine/base/WaitAtMost.h"
#include "engine/base/WithToken.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

using namespace Engine;
using namespace std::chrono_literals;

namespace
{

// Has no wait, so its task is already done when the caller gets it.
Task<int> AnswerAsync(int value)
{
    co_return value;
}

// Fails only after the wait, so the error arises while nobody is inside the call that created the
// task.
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
    // A copy would be counted down without having been counted up.
    Counted(const Counted&) = delete;
    Counted& operator=(const Counted&) = delete;

    int& Count;
};

// The two counters tell the ways a frame can end apart: a destroyed one lowers alive and leaves
// resumed as it was, while one that runs to its end changes both.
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
        // The awaited task is done already, so the flow goes straight on and "a1" is there before
        // run returns.
        notes += std::to_string(co_await AnswerAsync(1));
        co_await wait;
        notes += 'c';
    };
    const Task<> task = run();
    EXPECT_EQ(notes, "a1");
    // Added while the flow is suspended, which puts it between the digit and the 'c'.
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
    // The first call decides. A later result or error is refused with false and reaches nobody.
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
    // The first waiter destroys the completion while this call is still serving its waiters. The
    // second one must get the text all the same.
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
            // The inner task fails after its wait, and the error is raised again at this point. As
            // it is caught here, the outer task counts as a success.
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

TEST(Task, CarriesTheTemporariesOfACallAcrossItsWaits)
{
    struct Save
    {
        std::string Name;
        std::vector<std::string> Texts;
    };
    // A text of this length lives on the heap, so using it after the end of a temporary would not
    // go unnoticed as easily as with a short one kept in the object.
    std::string text = "a text that is too long to be kept inside the string object";
    Completion<> wait;
    // These coroutines take references to temporaries of the calling expression. They stay valid
    // across the wait only because the caller's frame keeps them until the whole expression is
    // done.
    const auto saveAsync = [&](const Save& save) -> Task<std::string>
    {
        co_await wait;
        co_return save.Name + save.Texts.at(0);
    };
    const auto askAsync = [&](const std::string& question) -> Task<bool>
    {
        co_await wait;
        co_return question == text + "?";
    };
    const auto callAsync = [&](const std::function<std::string()>& call) -> Task<std::string>
    {
        co_await wait;
        co_return call();
    };
    std::vector<std::string> heard;
    const auto run = [&]() -> Task<>
    {
        heard.push_back(co_await saveAsync({text, {text}}));
        // The second question ends with another character and is answered with false, so both
        // waits take place and the text is added.
        if (co_await askAsync(text + "?") && !co_await askAsync(text + "!"))
            heard.push_back(text);
        heard.push_back(co_await callAsync([text, copy = std::make_unique<std::string>(text).get()->substr(1)]
                                           { return text + copy; }));
        // Two waits in one expression: the result of the first has to survive the second.
        heard.push_back(co_await saveAsync({text, {"1"}}) + text + co_await saveAsync({text, {"2"}}));
        for (const char letter : co_await callAsync([text] { return text; }))
            heard.back() += letter;
    };
    const Task<> task = run();
    while (!task.IsDone())
    {
        // Takes the current completion out and leaves a fresh one. The flow reaches its next wait
        // inside Complete, and that wait then belongs to the new completion, which the next round
        // completes.
        Completion<> now = std::exchange(wait, {});
        now.Complete();
    }
    EXPECT_FALSE(task.HasFailed());
    EXPECT_EQ(heard,
              (std::vector{text + text, text, text + text.substr(1), text + "1" + text + text + "2" + text}));
}

TEST(Task, RefusesASecondWaiterAndServesTheFirst)
{
    std::string notes;
    Completion<> wait;
    const Task<> work = NoteAsync(wait, notes, 'w');
    const auto watch = [&](char note) -> Task<>
    {
        co_await work.WhenDone();
        notes += note;
    };
    const Task<> first = watch('1');
    Task<> second = watch('2');
    // The refusal comes at once, as an error of the second waiter's own task. The first waiter is
    // not disturbed and still gets its turn after the 'w'.
    EXPECT_TRUE(second.HasFailed());
    const auto observe = [&]() -> Task<> { EXPECT_THROW(co_await std::move(second), InvalidOperationError); };
    const Task<> observed = observe();
    wait.Complete();
    EXPECT_EQ(notes, "w1");
}

// A unique_ptr can go to one waiter only, so a second one gets an error instead of an empty
// pointer.
TEST(Completion, HandsAValueThatCannotBeCopiedToItsOneWaiter)
{
    Completion<std::unique_ptr<int>> answer;
    int heard = 0;
    const auto listen = [&]() -> Task<> { heard += *co_await answer; };
    const Task<> first = listen();
    const auto refuse = [&]() -> Task<> { EXPECT_THROW(co_await answer, InvalidOperationError); };
    const Task<> second = refuse();
    // The waiter moves along with the completion and is served by the new object.
    Completion<std::unique_ptr<int>> moved = std::move(answer);
    moved.Complete(std::make_unique<int>(7));
    EXPECT_EQ(heard, 7);

    answer = {};
    // Completed before anybody waits: the value is kept for the first who asks, which makes 7 + 5
    // = 12. Whoever comes after that is refused.
    answer.Complete(std::make_unique<int>(5));
    const Task<> late = listen();
    EXPECT_EQ(heard, 12);
    const Task<> later = refuse();
    EXPECT_TRUE(second.IsDone() && later.IsDone());
}

TEST(TaskScope, LogsTheErrorOfATaskThatNobodyAwaits)
{
    std::vector<std::string> lines;
    const LogSink sink([&](LogLevel, std::string_view text) { lines.emplace_back(text); });
    Completion<> wait;
    TaskScope scope;
    // Nobody holds this task any more, so the scope is the only one who can report its error. It
    // does so once and then lets go of the task.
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
            // Captures nothing on purpose: the lambda is destroyed at the end of each round while
            // its coroutine is still suspended, and captures would be gone with it. Parameters
            // live in the frame of the coroutine.
            const auto outer = [](Completion<>& end, int& living, int& woken) -> Task<>
            {
                const Counted counted(living);
                co_await HoldAsync(end, living, woken);
                ++woken;
            };
            scope.Start(outer(wait, alive, resumed));
        }
        // Each of the 1000 flows has one counted local of its own and one in HoldAsync.
        EXPECT_EQ(alive, 2000);
    }
    EXPECT_EQ(alive, 0);
    // The completion outlives its waiters here, so they must have been taken off its list when
    // they were destroyed.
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
        // Ends the scope from inside one of its own flows. The running code can't be destroyed
        // under its feet, so it goes on up to its next wait, and there both frames are removed.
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
    // Nobody is left to be resumed by this.
    never.Complete();
    EXPECT_EQ(notes, "goes on to its next wait");
}

TEST(TaskScope, AFlowMayEndItsScopeBeforeItsFirstWait)
{
    int alive = 0;
    int resumed = 0;
    Completion<> wait;
    auto scope = std::make_unique<TaskScope>();
    const auto flow = [&]() -> Task<>
    {
        // Runs before the first wait, so the flow has not yet been suspended even once when its
        // scope ends.
        scope.reset();
        co_await HoldAsync(wait, alive, resumed);
        ++resumed;
    };
    scope->Start(flow());
    EXPECT_EQ(alive, 0);

    // The next scope may get the same place.
    scope = std::make_unique<TaskScope>();
    scope->Start(HoldAsync(wait, alive, resumed));
    EXPECT_EQ(alive, 1);
    const Task<> told = scope->Run(flow());
    // Run gives its caller a task, so the end of the scope shows there as a failure instead of a
    // wait without end. The same goes for WhenAny below.
    EXPECT_TRUE(told.HasFailed());
    EXPECT_EQ(alive, 0);
    scope = std::make_unique<TaskScope>();
    const Task<std::size_t> any = WhenAny(*scope, {HoldAsync(wait, alive, resumed), flow()});
    EXPECT_TRUE(any.HasFailed());
    EXPECT_EQ(alive, 0);
    wait.Complete();
    EXPECT_EQ(resumed, 0);
}

TEST(TaskScope, AFlowThatHasEndedItsScopeStillLogsItsError)
{
    std::vector<std::string> lines;
    const LogSink sink([&](LogLevel, std::string_view text) { lines.emplace_back(text); });
    Completion<> wait;
    std::unique_ptr<TaskScope> scope;
    const auto fail = [&](const char* text) -> Task<>
    {
        co_await wait;
        // The scope is gone when the error is thrown, and no wait lies in between, so the error
        // still has to find its way into the log.
        scope.reset();
        throw std::runtime_error(text);
    };
    const auto call = [&](const char* text) -> Task<> { co_await fail(text); };
    // The failing flow is started in the scope directly the first time and awaited by another flow
    // the second time.
    for (const bool isCalled : {false, true})
    {
        scope = std::make_unique<TaskScope>();
        scope->Start(isCalled ? call("called") : fail("by itself"));
        // The flow that waits moves along with the old completion, and the next round finds a
        // fresh one.
        std::exchange(wait, {}).Complete();
    }
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_NE(lines[0].find("by itself"), std::string::npos);
    EXPECT_NE(lines[1].find("called"), std::string::npos);
}

namespace
{

// A popup as the flows of others use it.
struct Popup
{
    // The work runs in the popup's own scope and the caller only waits for its result. A caller
    // that goes away therefore doesn't stop the closing, but the end of the popup does.
    Task<std::string> CloseAsync() { return Tasks.Run(PlayCloseAsync()); }

    Task<std::string> PlayCloseAsync()
    {
        const Counted counted(Alive);
        co_await Closed;
        if (OnClosed)
            OnClosed();
        co_return "closed";
    }

    int& Alive;
    Completion<> Closed = {};
    std::function<void()> OnClosed = {};
    // Has to be the last member: it is then destroyed first, while the completion that its tasks
    // wait for still exists.
    TaskScope Tasks = {};
};

// Turns both outcomes into notes: the answer of the popup, or the news that its scope has ended
// before there was one.
Task<> CloseAsync(Popup& popup, std::string& notes)
{
    try
    {
        notes += co_await popup.CloseAsync() + ' ';
    }
    catch (const ScopeEndedError&)
    {
        notes += "ended ";
    }
}

} // namespace

TEST(TaskScope, RunsWorkThatOutlivesItsWaiterButNotItsOwner)
{
    int alive = 0;
    std::string notes;
    auto popup = std::make_unique<Popup>(alive);
    const Task<> waiter = CloseAsync(*popup, notes);
    {
        // This waiter is destroyed at the end of the block, but its closing goes on in the popup.
        // That is why two are alive, although only one waiter is left to write "closed".
        const Task<> gone = CloseAsync(*popup, notes);
    }
    EXPECT_EQ(alive, 2);
    popup->Closed.Complete();
    EXPECT_EQ(notes, "closed ");
    EXPECT_EQ(alive, 0);
    EXPECT_TRUE(popup->Tasks.IsEmpty());

    // Who waits is told when the owner ends, unless it belongs to the owner itself.
    popup->Closed = {};
    notes.clear();
    const Task<> first = CloseAsync(*popup, notes);
    // This waiter belongs to the popup itself and is destroyed with it, so only the other two
    // write "ended".
    popup->Tasks.Start(CloseAsync(*popup, notes));
    const Task<> second = CloseAsync(*popup, notes);
    popup.reset();
    EXPECT_EQ(notes, "ended ended ");
    EXPECT_EQ(alive, 0);
}

TEST(TaskScope, WorkMayEndItsOwnerAndStillAnswer)
{
    int alive = 0;
    std::string notes;
    auto popup = std::make_unique<Popup>(alive);
    // The first closing that resumes destroys the popup in the middle of its work.
    popup->OnClosed = [&] { popup.reset(); };
    const Task<> waiter = CloseAsync(*popup, notes);
    const Task<> other = CloseAsync(*popup, notes);
    popup->Closed.Complete();
    // The other waiter hears of the end during that destruction. Only then does the first closing
    // return its answer, as it needs no further wait.
    EXPECT_EQ(notes, "ended closed ");
    EXPECT_EQ(alive, 0);

    // With a further wait it never comes to its answer.
    notes.clear();
    Completion<> never;
    auto scope = std::make_unique<TaskScope>();
    Completion<> wait;
    const auto endAndWait = [&]() -> Task<>
    {
        co_await wait;
        scope.reset();
        co_await never;
    };
    const Task<> told = scope->Run(endAndWait());
    EXPECT_FALSE(told.IsDone());
    // The flow ends its scope and then waits again. It is destroyed at that point, and its waiter
    // gets an error in place of the answer.
    wait.Complete();
    EXPECT_TRUE(told.HasFailed());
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
    // The work goes before its waiter here, while in the block above the waiter went first.
    // Completing the wait must reach neither of them.
    work.reset();
    deserted.reset();
    wait.Complete();
    EXPECT_EQ(notes, "");
}

TEST(Task, MayBeDestroyedInTheSecondWaitOfAnExpression)
{
    Completion<> first, second;
    const auto countAsync = [](Completion<>& wait, const std::string& text) -> Task<std::size_t>
    {
        co_await wait;
        co_return text.size();
    };
    std::size_t sum = 0;
    const auto addAsync = [&]() -> Task<>
    { sum = co_await countAsync(first, "a") + co_await countAsync(second, "b"); };
    {
        // Destroyed between the two waits, when the frame holds the first result and the
        // temporaries of a half-finished expression. The sum is not assigned.
        const Task<> gone = addAsync();
        first.Complete();
    }
    second.Complete();
    EXPECT_EQ(sum, 0u);
}

TEST(WhenAll, GivesResultsInOrderAndRaisesAfterAllHaveFinished)
{
    Completion<int> late;
    const auto lateAsync = [&]() -> Task<int> { co_return co_await late; };
    Task<std::vector<int>> all = WhenAll({lateAsync(), AnswerAsync(2)});
    EXPECT_FALSE(all.IsDone());
    // The first task finishes last, but its result still comes first.
    late.Complete(1);
    std::vector<int> results;
    const auto read = [&]() -> Task<> { results = co_await std::move(all); };
    const Task<> reader = read();
    EXPECT_EQ(results, (std::vector{1, 2}));

    Completion<> fails;
    Completion<> ends;
    std::string notes;
    const Task<> both = WhenAll({FailAsync(fails), NoteAsync(ends, notes, 'e')});
    // The error is held back until the other task has finished too, so nothing is still running
    // when it is raised.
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
    // Neither index of the two tasks, so a race that gives no answer would show.
    std::size_t winner = 9;
    const auto race = [&]() -> Task<> {
        winner = co_await WhenAny(scope, {NoteAsync(slow, notes, 's'), NoteAsync(fast, notes, 'f')});
    };
    const Task<> run = race();
    fast.Complete();
    EXPECT_EQ(winner, 1u);
    // The loser lives on in the scope after the race is decided, writes its note and leaves the
    // scope empty.
    slow.Complete();
    EXPECT_EQ(notes, "fs");
    EXPECT_TRUE(scope.IsEmpty());
}

TEST(WithToken, EndsTheWaitButNotTheWork)
{
    TaskScope scope;
    for (const bool isCancelled : {false, true})
    {
        std::string notes;
        Completion<int> work;
        Completion<> token;
        const auto count = [](Completion<int>& number, std::string& heard) -> Task<int>
        {
            const int counted = co_await number;
            heard += 'w';
            co_return counted;
        };
        const auto wait = [&](std::optional<int>& answer) -> Task<>
        {
            // Gives the number, or nothing if the token completes first. The work belongs to the
            // scope, so it goes on without its waiter.
            answer = co_await WithToken(scope, count(work, notes), token);
            notes += 'a';
        };
        std::optional<int> answer;
        const Task<> waiting = wait(answer);
        if (isCancelled)
            token.Complete();
        work.Complete(7);
        // When cancelled, the waiter goes on first and the work finishes later. Otherwise the work
        // has to finish before its waiter can go on.
        EXPECT_EQ(notes, isCancelled ? "aw" : "wa");
        EXPECT_EQ(answer, isCancelled ? std::nullopt : std::optional(7));
        token.Complete();
    }
    EXPECT_TRUE(scope.IsEmpty());
}

TEST(FrameClock, CountsScaledTimeAndResumesInOrder)
{
    FrameClock clock;
    std::string notes;
    // Takes the wait by value, so that the task lives in this frame as long as it is awaited.
    const auto note = [&](Task<> wait, char letter) -> Task<>
    {
        co_await std::move(wait);
        notes += letter;
    };
    const Task<> half = note(clock.DelayAsync(500ms), 'h');
    const Task<> next = note(clock.FramesAsync(1), 'n');
    const Task<> none = note(clock.DelayAsync(0ms), '0');
    const Task<> until = note(clock.WaitUntilAsync([] { return true; }), 'u');
    // Even a delay of 0 and a condition that already holds wait for the next step.
    EXPECT_EQ(notes, "");
    clock.Step(250ms);
    EXPECT_EQ(notes, "n0u");
    clock.TimeScale = 0;
    clock.Step(10s);
    EXPECT_EQ(notes, "n0u");
    clock.TimeScale = 0.5f;
    // At half speed this adds 249.5 ms to the 250 ms so far, just short of 500. The next 2 ms add
    // one more and end the delay.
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
            // Each new wait begins inside a step. If that same step could end it, this loop would
            // never return to the test.
            co_await clock.NextFrame();
            ++frames;
        }
    };
    const Task<> task = count();
    clock.Step(1ms);
    clock.Step(1ms);
    EXPECT_EQ(frames, 2);
}

TEST(FrameClock, WaitsForAConditionNoLongerThanItIsWorth)
{
    struct Case
    {
        std::uint64_t HoldsFrom; // this frame
        std::uint64_t Takes;
        bool Answer;
    };
    // A condition that holds from the start costs no frame, and one that holds from frame 2 takes
    // two. The last one would need 9 frames, but 3 s are over after three steps of 1 s.
    for (const auto& [holdsFrom, takes, answer] : {Case{0, 0, true}, Case{2, 2, true}, Case{9, 3, false}})
    {
        FrameClock clock;
        std::optional<bool> heard;
        const auto wait = [&]() -> Task<>
        { heard = co_await WaitAtMost(clock, 3s, [&] { return clock.Frame() >= holdsFrom; }); };
        const Task<> waiting = wait();
        while (!heard)
            clock.Step(1s);
        EXPECT_EQ(heard, answer);
        EXPECT_EQ(clock.Frame(), takes);
    }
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
    // Reaches the limit of 5 s exactly, which is enough. The work is destroyed and not just left
    // behind, as alive shows.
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
    // Only the quick one has passed its wait, as the late one was destroyed in it.
    EXPECT_EQ(resumed, 1);
}
