#pragma once

#include <stdexcept>

namespace Vorsk::Bot
{

// The rules of the game broke: a board that never settles, or that settles with something left undone. The
// text names the level and the seed, which play the same game again, and shows the board.
struct BrokenGameError : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

} // namespace Vorsk::Bot
