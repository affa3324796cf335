#pragma once

#include "switcher/petboard/BreakablePetItem.h"

#include <vector>

namespace Vorsk::Switcher
{

struct ClawSpawnData;

// A claw that travels over the pet's row, one column with every move of the player. The claw spawner gives it
// its turns.
class PetClaw : public BreakablePetItem
{
public:
    GridCoordinate Direction{-1, 0};

    Engine::Event<GridCoordinate> OnMove;
    Engine::Event<> OnExit;
    Engine::Event<> OnSwitchClawDirection;

    // `spawned` is null for a claw that the level has from its start. Crates may be dropped on the legal
    // columns.
    virtual void InitialiseClaw(IPetItemContext& context, ZandorItem& spawner, const ClawSpawnData* spawned,
                                std::vector<int> legalColumns, GridCoordinate direction) = 0;
    virtual void SwitchClawDirection(IPetItemContext& context, GridCoordinate direction,
                                     std::vector<int> legalColumns) = 0;

protected:
    PetClaw(PetItemType type, PetItemConfig config, GridColor color);

    // Answers whether the claw is destroyed.
    bool TakeHit(const PetOperation& hit, IPetItemContext& context);
    // Gets no more turns.
    void LeaveSpawner(IPetItemContext& context);

    ZandorItem* _spawner = nullptr;
};

} // namespace Vorsk::Switcher
