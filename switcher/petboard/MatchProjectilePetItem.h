#pragma once

#include "engine/base/Event.h"
#include "switcher/petboard/ZandorItem.h"

namespace Vorsk::Switcher
{

class PetCell;

// What a piece that leaves the match-3 board fires up its column of the pet board. It strikes the first thing
// that it meets.
class MatchProjectilePetItem final : public ZandorItem
{
public:
    MatchProjectilePetItem(Engine::Vec2f position, GridColor color);

    // Answers whether it has ended.
    bool Tick(IPetItemContext& context);

    bool ShouldUpdatePetView() const override { return true; }

    Engine::Event<bool> KillItem; // with whether it did harm

private:
    void Strike(ZandorItem& target, GridCoordinate cell, IPetItemContext& context);
    Engine::Task<> StrikeBelowAsync(ZandorItem& target, GridCoordinate cell, IPetItemContext& context);
    bool StrikePath(const PetCell& cell, GridCoordinate coordinate, IPetItemContext& context);

    const PetCell* _targetCell = nullptr; // whose hanging item it will strike
    int _targetingTicks = 0;
    bool _hasStruck = false;
};

} // namespace Vorsk::Switcher
