/*
 * Times the simulation alone, without a stage, on one kind of full board: while pieces fall, when
 * all has come to rest, and while it is searched for moves.
 */
#include "engine/base/FrameClock.h"
#include "switcher/BusyLevel.h"
#include "switcher/board/PossibleMoves.h"
#include "switcher/simulation/SwitcherLevel.h"

#include <memory>

using namespace Vorsk::Switcher;

namespace
{

// Under 2 µs.
void TickOfABusyLevel(benchmark::State& state)
{
    // Outlives every level that the loop makes, as each of them gets this clock.
    Engine::FrameClock clock;
    TickWithFallingPieces(
        state,
        [&] { return std::make_unique<SwitcherLevel>(MakeFullLevel(), SwitcherSimulationValues{}, clock); });
}
BENCHMARK(TickOfABusyLevel);

void TickOfASettledBoard(benchmark::State& state)
{
    Engine::FrameClock clock;
    SwitcherLevel level(MakeFullLevel(), {}, clock);
    // Without this the first rounds would measure falling pieces.
    level.TickUntilIdle();
    for (auto _ : state)
        level.Tick();
}
BENCHMARK(TickOfASettledBoard);

// Under 10 µs.
void SearchForPossibleMoves(benchmark::State& state)
{
    Engine::FrameClock clock;
    // Is never ticked, so every round searches the same grid.
    const SwitcherLevel level(MakeFullLevel(), {}, clock);
    for (auto _ : state)
        benchmark::DoNotOptimize(FindPossibleSwaps(level.Grid));
}
BENCHMARK(SearchForPossibleMoves);

} // namespace
