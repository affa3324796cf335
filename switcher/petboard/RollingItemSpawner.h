#pragma once

#include "switcher/petboard/ZandorItem.h"

namespace Vorsk::Switcher
{

// Hangs over a cell and drops something that rolls into it, at the rhythm that the level sets for its column.
class RollingItemSpawner : public ZandorItem
{
public:
    void Initialise(IPetItemContext& context) override;
    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;
    bool CanBeHit() const override { return false; }
    Engine::Task<> OnPlayerInputInvocation(IPetItemContext& context) override;

protected:
    RollingItemSpawner(PetItemType type, PetItemType dropped, PetItemConfig config, GridColor color);

private:
    bool IsDropDue();
    void Drop(GridCoordinate from, IPetItemContext& context);

    const PetItemType _dropped;
    int _interval = 0; // turns from one drop to the next
    int _firstOffset = 0;
    int _dropsLeft = 0;
    int _turnsIdle = 0;
};

class BarrelSpawner final : public RollingItemSpawner
{
public:
    BarrelSpawner(PetItemConfig config, GridColor color);
};

class SnowballSpawner final : public RollingItemSpawner
{
public:
    SnowballSpawner(PetItemConfig config, GridColor color);
};

} // namespace Vorsk::Switcher
