#pragma once

#include "switcher/petboard/BreakablePetItem.h"

namespace Vorsk::Switcher
{

// Rolls one row toward the match-3 board with every turn, and falls onto it from the last row. It catches the
// pet in its way and stays with it until it is destroyed.
class RollingPetItem : public BreakablePetItem
{
public:
    Engine::Event<int> OnHeal;
    Engine::Event<GridCoordinate, int> OnFallIntoSwitcher; // to this match-3 cell, in so many ticks
    Engine::Event<GridCoordinate> OnMove;
    Engine::Event<float> OnSpawn;         // with the seconds of its drop
    Engine::Event<GridCoordinate> OnTrap; // a mushroom caught it

    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;
    bool BlocksMovement() const override { return true; }
    Engine::Task<> OnPlayerInputInvocation(IPetItemContext& context) override;

protected:
    RollingPetItem(PetItemType type, StuckTriggerType hold, GridColor color, PetItemConfig config);

    bool HoldsPet() const { return _trappedItem != nullptr; }

    // `hasRolled` when it came to the pet, not the pet to it.
    virtual void ShowCatch(ZandorItem& pet, GridCoordinate cell, bool hasRolled) = 0;
    // It has left the pet board above this cell of the match-3 board.
    virtual Engine::Task<> FallAsync(GridCoordinate start, IPetItemContext& context) = 0;

private:
    Engine::Task<bool> CatchVisitorAsync(PetOperation operation, IPetItemContext& context);
    Engine::Task<> DropAsync(IPetItemContext& context);
    Engine::Task<bool> TryMoveAsync(IPetItemContext& context);
    void RollOntoPet(ZandorItem& pet, GridCoordinate target, IPetItemContext& context);

    const StuckTriggerType _hold;
    bool _trapped = false; // a mushroom holds it
    ZandorItem* _trappedItem = nullptr;
};

// Its smoke blinds the pet. On the match-3 board it leaves clouds.
class SmokeBarrelPetItem final : public RollingPetItem
{
public:
    SmokeBarrelPetItem(PetItemConfig config, GridColor color);

    Engine::Event<ZandorItem&, GridCoordinate, bool> OnSmokePet;

protected:
    void ShowCatch(ZandorItem& pet, GridCoordinate cell, bool hasRolled) override;
    Engine::Task<> FallAsync(GridCoordinate start, IPetItemContext& context) override;
};

// Freezes the pet. On the match-3 board it bounces up a column and leaves ice.
class SnowballPetItem final : public RollingPetItem
{
public:
    SnowballPetItem(PetItemConfig config, GridColor color);

    Engine::Event<ZandorItem&, GridCoordinate, bool> OnIcePet;

    bool BlocksMovement() const override { return !HoldsPet(); }

protected:
    void ShowCatch(ZandorItem& pet, GridCoordinate cell, bool hasRolled) override;
    Engine::Task<> FallAsync(GridCoordinate start, IPetItemContext& context) override;
};

} // namespace Vorsk::Switcher
