#pragma once

#include <string>

namespace Vorsk::Switcher
{
class CellGrid;
}

namespace Vorsk::Bot
{

// What a board that has settled must not show: an item in the middle of something, a cell that waits for an
// item, a match that nobody took. Empty when all is well.
std::string FindFaultOfSettledBoard(const Switcher::CellGrid& grid);

// The visible rows, the top one first. Pieces are the letter of their colour, other items the start of their
// name; ~ stands behind an item with something under it, ! behind one with something over it.
std::string DrawBoard(const Switcher::CellGrid& grid);

} // namespace Vorsk::Bot
