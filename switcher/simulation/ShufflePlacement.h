#pragma once

#include <array>
#include <optional>
#include <vector>

namespace Vorsk::Core
{
class RandomSource;
}

namespace Vorsk::Switcher
{

class CellGrid;
class GridItem;
class IGoalsHandler;
class ItemGenerator;

// What a shuffle took off the board and what it put there instead: the pieces by colour and the power-ups.
// Nothing of it has been announced yet.
struct ShuffledItems
{
    static constexpr int ColorCount = 4;
    using ByColor = std::array<std::vector<GridItem*>, ColorCount>;

    ByColor RemovedPieces;
    ByColor PlacedPieces;
    std::vector<GridItem*> RemovedPowerUps;
    std::vector<GridItem*> PlacedPowerUps;
};

// New pieces of the same colours, with one swap that makes a match and, as far as possible, no match that is
// ready. Nothing changes, but for one drawn number, when the board has no room for such a swap.
std::optional<ShuffledItems> ShuffleForAMove(CellGrid& grid, ItemGenerator& generator,
                                             Core::RandomSource& random);

// The player's booster: one to three ready lines, power-ups beside what the goals ask for, and everything
// else by chance.
ShuffledItems ShuffleWithReadyLines(CellGrid& grid, ItemGenerator& generator, Core::RandomSource& random,
                                    const IGoalsHandler& goals);

// Whether some colour has enough pieces for a match.
bool CanBeShuffled(const CellGrid& grid);

} // namespace Vorsk::Switcher
