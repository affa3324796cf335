#include "engine/base/FrameClock.h"
#include "switcher/BusyLevel.h"
#include "switcher/petboard/ZandorLevel.h"
#include "switcher/simulation/SwitcherLevel.h"

#include <memory>
#include <vector>

// A level with a pet board may take twice as long a tick as one without. Pieces leave all the time, each with
// a projectile.
using namespace Vorsk::Switcher;

namespace
{

LevelData MakeLevel()
{
    LevelData level = MakeFullLevel();
    level.PetGrid = PetGridData{9, 4, std::vector<PetCellData>(36), {}};
    for (int row = 0; row < 4; ++row)
        for (int column = 1; column < 9; ++column)
            level.PetGrid->Cells[9 * row + column].PathItems = {
                PetItemData{PetItemType::LockObstacle, GridColor::None}};
    return level;
}

void TickOfAMatch3Level(benchmark::State& state)
{
    Engine::FrameClock clock;
    TickWithFallingPieces(
        state,
        [&] { return std::make_unique<SwitcherLevel>(MakeLevel(), SwitcherSimulationValues{}, clock); });
}
BENCHMARK(TickOfAMatch3Level);

void TickOfAPetLevel(benchmark::State& state)
{
    Engine::FrameClock clock;
    TickWithFallingPieces(state,
                          [&]
                          {
                              return std::make_unique<ZandorLevel>(MakeLevel(), SwitcherSimulationValues{},
                                                                   ZandorSimulationValues{}, clock);
                          });
}
BENCHMARK(TickOfAPetLevel);

} // namespace
