#pragma once

#include "switcher/board/LevelData.h"

#include <benchmark/benchmark.h>

#include <vector>

namespace Vorsk::Switcher
{

inline LevelData MakeFullLevel()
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

// Pieces fall all the time: the bottom row leaves again and again. After a minute another level begins, since
// a level keeps all its items to its end.
template <class MakeLevel>
void TickWithFallingPieces(benchmark::State& state, MakeLevel&& makeLevel)
{
    auto level = makeLevel();
    for (auto _ : state)
    {
        if (level->TickCount() % 20 == 0)
        {
            state.PauseTiming();
            if (level->TickCount() == 1800)
                level = makeLevel();
            for (int x = 0; x < 9; ++x)
                level->Simulation.RemoveItemInstant({x, 0}, false);
            level->Moves.SetAmount(1000);
            state.ResumeTiming();
        }
        level->Tick();
    }
}

} // namespace Vorsk::Switcher
