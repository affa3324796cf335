#pragma once

// What a freshly built board needs before it can be played.
namespace Vorsk::Switcher
{

class CellGrid;

// Numbers the groups of touching curtains of one colour, and lets the middle one of each count for the group.
void CurtainIndexProcess(CellGrid& grid);

// Joins the items that cover 2 x 2 cells.
void LinkBlocks(CellGrid& grid);

// Numbers the snakes and links their segments. To be called before the board is turned for the pet board.
void PreSimulationAction(CellGrid& grid);

} // namespace Vorsk::Switcher
