#pragma once

#include "game/petviews/PetItemView.h"

namespace Vorsk::Game
{

// It catches the pet, and moles live in it.
class MoleHolePetItemView : public PetItemView
{
public:
    Engine::Ref<Engine::Object> Front; // the edge before a pet that sits in it

    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

protected:
    void OnHit(int damage, int health, int maxHealth) override;

private:
    void OnHide();
};
BOOST_DESCRIBE_STRUCT(MoleHolePetItemView, (PetItemView), (Front))

// It digs up rocks, throws them onto the match-3 board and moves to another hole.
class MolePetItemView : public PetItemView
{
public:
    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

protected:
    void OnHit(int damage, int health, int maxHealth) override;

private:
    Engine::Task<> ThrowAsync();
    Engine::Task<> MoveAsync(Switcher::GridCoordinate cell);
    Engine::Task<> HideAsync();

    bool _animating = false; // which no hit interrupts
};
BOOST_DESCRIBE_STRUCT(MolePetItemView, (PetItemView), ())

} // namespace Vorsk::Game
