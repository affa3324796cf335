#include "engine/base/FrameClock.h"
#include "switcher/board/PossibleMoves.h"
#include "switcher/simulation/SwitcherLevel.h"

#include <benchmark/benchmark.h>

#include <vector>

using namespace Vorsk::Switcher;

namespace
{

LevelData MakeFullLevel()
{
    LevelData level;
    level.Grid = CellGridData{9, 9, 9, std::vector<GridCellData>(81)};
    level.Config.emplace();
    level.Config->Seed = 25;
    level.Config->ColorCount = 4;
    level.Config->Moves = 1000;
    level.Config->Goals = {{GridItemType::Piece, GridColor::Red, 1'000'000}};
    level.SpawnerGrid.emplace(9, 9);
    return level;
}

// Under 5 µs with pieces falling: the bottom row leaves again and again.
void TickWithFallingPieces(benchmark::State& state)
{
    Engine::FrameClock clock;
    SwitcherLevel level(MakeFullLevel(), {}, clock);
    for (auto _ : state)
    {
        if (level.TickCount() % 20 == 0)
        {
            state.PauseTiming();
            for (int x = 0; x < 9; ++x)
                level.Simulation.RemoveItemInstant({x, 0}, false);
            level.Moves.SetAmount(1000);
            state.ResumeTiming();
        }
        level.Tick();
    }
}
BENCHMARK(TickWithFallingPieces);

void TickOfASettledBoard(benchmark::State& state)
{
    Engine::FrameClock clock;
    SwitcherLevel level(MakeFullLevel(), {}, clock);
    level.TickUntilIdle();
    for (auto _ : state)
        level.Tick();
}
BENCHMARK(TickOfASettledBoard);

// Under 50 µs.
void SearchForPossibleMoves(benchmark::State& state)
{
    Engine::FrameClock clock;
    const SwitcherLevel level(MakeFullLevel(), {}, clock);
    for (auto _ : state)
        benchmark::DoNotOptimize(FindPossibleSwaps(level.Grid));
}
BENCHMARK(SearchForPossibleMoves);

} // namespace
