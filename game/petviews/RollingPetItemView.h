#pragma once

#include "game/petviews/PetItemView.h"

namespace Vorsk::Switcher
{
class RollingPetItem;
}

namespace Vorsk::Game
{

// What rolls down to the match-3 board, and onto the pet.
class RollingPetItemView : public PetItemView
{
public:
    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

protected:
    virtual void OnSpawn(float duration) = 0;
    virtual void OnFallIntoSwitcher(Switcher::GridCoordinate target, int ticks) = 0;
    virtual void OnTrap(Switcher::GridCoordinate cell);
    // It has the pet, or has it still.
    virtual void ShowHold();

    // Comes in front of the pet when it rolled there, and takes it in.
    void Catch(const Switcher::ZandorItem& pet, Switcher::GridCoordinate cell, bool hasRolled);

private:
    void OnMove(Switcher::GridCoordinate cell);
    void OnHeal(int amount);

    Switcher::RollingPetItem* _rolling = nullptr;
};
BOOST_DESCRIBE_STRUCT(RollingPetItemView, (PetItemView), ())

// The pet looks out of it at the top.
class SmokeBarrelPetItemView final : public RollingPetItemView
{
public:
    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

protected:
    void OnSpawn(float duration) override;
    void OnFallIntoSwitcher(Switcher::GridCoordinate target, int ticks) override;
    void OnTrap(Switcher::GridCoordinate cell) override;
    void ShowHold() override;
};
BOOST_DESCRIBE_STRUCT(SmokeBarrelPetItemView, (RollingPetItemView), ())

// The frozen pet shows in its place.
class SnowballPetItemView final : public RollingPetItemView
{
public:
    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

protected:
    void OnSpawn(float duration) override;
    void OnFallIntoSwitcher(Switcher::GridCoordinate target, int ticks) override;
    void OnTrap(Switcher::GridCoordinate cell) override;
};
BOOST_DESCRIBE_STRUCT(SnowballPetItemView, (RollingPetItemView), ())

} // namespace Vorsk::Game
