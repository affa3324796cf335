#include "engine/base/FrameClock.h"
#include "switcher/petboard/ZandorLevel.h"
#include "switcher/simulation/SwitcherLevel.h"

#include <benchmark/benchmark.h>

#include <vector>

// A level with a pet board may take twice as long a tick as one without. Pieces leave all the time, each with
// a projectile.
using namespace Vorsk::Switcher;

namespace
{

LevelData MakeLevel()
{
    LevelData level;
    level.Grid = CellGridData{9, 9, 9, std::vector<GridCellData>(81)};
    level.Config.emplace();
    level.Config->Seed = 25;
    level.Config->ColorCount = 4;
    level.Config->Moves = 1000;
    level.Config->Goals = {{GridItemType::Piece, GridColor::Red, 1'000'000}};
    level.SpawnerGrid.emplace(9, 9);
    level.PetGrid = PetGridData{9, 4, std::vector<PetCellData>(36), {}};
    for (int row = 0; row < 4; ++row)
        for (int column = 1; column < 9; ++column)
            level.PetGrid->Cells[9 * row + column].PathItems = {
                PetItemData{PetItemType::LockObstacle, GridColor::None}};
    return level;
}

template <class Level>
void Run(benchmark::State& state, Level& level)
{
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

void TickOfAMatch3Level(benchmark::State& state)
{
    Engine::FrameClock clock;
    SwitcherLevel level(MakeLevel(), {}, clock);
    Run(state, level);
}
BENCHMARK(TickOfAMatch3Level);

void TickOfAPetLevel(benchmark::State& state)
{
    Engine::FrameClock clock;
    ZandorLevel level(MakeLevel(), {}, {}, clock);
    Run(state, level);
}
BENCHMARK(TickOfAPetLevel);

} // namespace
