/*
 * Plays real levels without a renderer and measures single frames, the time to open a level and
 * the memory that stays in use. Step is the frame that all of them share: it moves the stage on,
 * then draws and sorts into a queue. The benchmarks start a level and step until the scene, or
 * enough of its pieces, is there, or for a fixed number of frames.
 */
#include "ThreadClock.h"
#include "engine/stage/Content.h"
#include "engine/stage/RenderQueue.h"
#include "game/LevelAlone.h"
#include "game/views/SwitcherGridView.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <malloc.h>
#include <numeric>
#include <vector>

namespace Vorsk::Game
{

using Testing::LevelAlone;

namespace
{

constexpr int crowdedLevel = 10; // 9 by 8 cells

void Step(LevelAlone& flow, Engine::RenderQueue& queue)
{
    // Whole nanoseconds, 16,666,666 of them, so sixty steps are 40 ns short of a second.
    // Milliseconds would round this down to 16.
    flow.Stage.Step(std::chrono::nanoseconds(std::chrono::seconds(1)) / 60);
    queue.Clear();
    flow.Stage.Draw(queue);
    queue.Sort();
}

std::size_t CountViews(LevelAlone& flow)
{
    // The grid view must already be in the tree, since the result of the search isn't checked.
    // Callers make sure of a scene first.
    return flow.Stage.Root().FindInTree<SwitcherGridView>()->Views.GetAllItemsOf().size();
}

void StepUntilPlayable(LevelAlone& flow, Engine::RenderQueue& queue)
{
    // Until there is a scene, its controller can't be asked, so the order of the two tests
    // matters.
    while (!flow.Scene() || !flow.Scene()->Controller().IsActive())
        Step(flow, queue);
}

} // namespace

// Everything leaves the board at once. The slowest frame is to stay under 4 ms of the game's own time.
static void PlayTwoColorBombs(benchmark::State& state)
{
    // Needs no sound device, but keeps a driver that the environment already names.
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    QuickestFrames quickest;
    for (auto _ : state)
    {
        LevelAlone flow(Engine::ContentFolder(), 7);
        Engine::RenderQueue queue;
        flow.Start(crowdedLevel);
        StepUntilPlayable(flow, queue);
        SwitcherGameController& controller = flow.Scene()->Controller();
        // The two cells are neighbours, so the swipe below swaps one bomb with the other. Both
        // have to be in place before it.
        for (const Switcher::GridCoordinate cell : {Switcher::GridCoordinate{3, 1}, {4, 1}})
            controller.Simulation().ReplaceItem(cell, Switcher::GridItemType::Colorbomb,
                                                Switcher::GridItemConfig::Default,
                                                Switcher::GridItemState::None);
        controller.Input().Swipe({3, 1}, {4, 1});
        std::vector<ThreadClock::duration> frames;
        std::size_t fewest = CountViews(flow);
        for (int frame = 0; frame < 240; ++frame)
        {
            const ThreadClock::time_point start = ThreadClock::now();
            Step(flow, queue);
            frames.push_back(ThreadClock::now() - start);
            // Counted after the frame's time is taken, so the search through the tree isn't part
            // of it.
            fewest = std::min(fewest, CountViews(flow));
        }
        // Makes sure that the bombs did go off: of 72 cells, at most 20 may have a view at the
        // emptiest moment. Otherwise the times would belong to a quieter board.
        if (fewest > 20)
            state.SkipWithError("The board was not cleared.");
        quickest.Add(frames);
        const auto total = std::accumulate(frames.begin(), frames.end(), ThreadClock::duration());
        // Reports the mean of a frame instead of the whole round: 480 ms in total become 2 ms.
        // UseManualTime below makes the library take this value, so the setup doesn't count.
        state.SetIterationTime(std::chrono::duration<double>(total).count() / 240);
    }
    state.counters["slowest frame, ms"] = quickest.SlowestMilliseconds();
}
BENCHMARK(PlayTwoColorBombs)->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(20);

// From its file to the frame that has all its pieces. To stay under 300 ms, and to leave nothing behind.
static void OpenLevel(benchmark::State& state)
{
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    LevelAlone flow(Engine::ContentFolder(), 7);
    Engine::RenderQueue queue;
    const auto open = [&]
    {
        flow.Start(crowdedLevel);
        while (!flow.Scene() || CountViews(flow) < 70)
            Step(flow, queue);
    };
    // Ten levels come first, so that what is loaded once and kept doesn't look like something left
    // behind.
    for (int level = 0; level < 10; ++level)
        open();
    // The bytes that malloc has handed out and not got back, as glibc counts them.
    const std::size_t used = mallinfo2().uordblks;
    for (auto _ : state)
        open();
    // The sizes have no sign. If less is in use than before, say 400 after 500, max makes the
    // difference 0 instead of a huge number.
    const std::size_t more = std::max(mallinfo2().uordblks, used) - used;
    state.counters["bytes left"] = static_cast<double>(more) / static_cast<double>(state.iterations());
}
BENCHMARK(OpenLevel)->Unit(benchmark::kMillisecond);

// From the start of the program through two levels, each frame as the player gets it, but for the work of the
// graphics driver. None is to take longer than 16 ms of this thread's time.
static void StartAndChangeLevels(benchmark::State& state)
{
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    // Both are kept outside the loop, so they hold the worst of all rounds, not a mean.
    ThreadClock::duration slowest{};
    ThreadClock::duration making{};
    for (auto _ : state)
    {
        const ThreadClock::time_point start = ThreadClock::now();
        LevelAlone flow(Engine::ContentFolder(), 7);
        Engine::RenderQueue queue;
        making = std::max(making, ThreadClock::now() - start);
        for (const int level : {1, crowdedLevel, 25})
        {
            // Taken before the level starts, so its first frame carries the cost of Start. From
            // the second level on, this happens in a flow that has already played one.
            ThreadClock::time_point before = ThreadClock::now();
            flow.Start(level);
            for (int frame = 0; frame < 120; ++frame)
            {
                Step(flow, queue);
                slowest = std::max(slowest, ThreadClock::now() - before);
                before = ThreadClock::now();
            }
        }
    }
    state.counters["before the first frame, ms"] = ThreadClock::Milliseconds(making);
    state.counters["slowest frame, ms"] = ThreadClock::Milliseconds(slowest);
}
BENCHMARK(StartAndChangeLevels)->Unit(benchmark::kMillisecond)->Iterations(5);

} // namespace Vorsk::Game
