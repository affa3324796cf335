#include "switcher/TestLevel.h"

#include <gtest/gtest.h>

using namespace Vorsk::Switcher;
using Vorsk::Switcher::Testing::TestLevel;

TEST(Piece, LeavesItsCellToWhoeverHasBookedIt)
{
    TestLevel level("R B");
    SwitcherSimulation& simulation = level.Level.Simulation;
    simulation.AddProcessRequest({0, 0}, nullptr, GridCoordinate(0, 0), GridItemOp::Damage, {});
    level.Tick(2);
    level.Level.Grid.SetStateOnCell({0, 0}, GridCellState::ToBeOccupied, level.Level.Grid.GetItem({1, 0}));
    level.Tick(10);
    EXPECT_EQ(level.Picture(), "\n. B\n");
    EXPECT_TRUE(level.Level.Grid.Get(0, 0)->IsStateSet(GridCellState::ToBeOccupied));
}
