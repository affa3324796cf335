#pragma once

#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"

#include <optional>

namespace Vorsk::Switcher
{

class ZandorItem;
class ZandorSimulation;

// What keeps the pet from its goal now, and what the player can do about it.
struct PetStop
{
    const ZandorItem* Item = nullptr; // holds the pet or stands in its way
    GridCoordinate Cell;
    int Columns = 1; // that it covers, to the right

    // Where pieces from below hit first: the item itself, or what protects it.
    const ZandorItem* Target = nullptr;
    GridColor Color = GridColor::None; // None: all pieces count
    int Hits = 0;
    bool TakesAllColumns = false; // pieces help wherever they lie
    bool NeedsKey = false;        // no piece helps
    bool NeedsTime = false;       // nothing helps in this turn

    bool operator==(const PetStop&) const = default;
};

// Nothing while the way is free.
std::optional<PetStop> FindPetStop(ZandorSimulation& simulation);

} // namespace Vorsk::Switcher
