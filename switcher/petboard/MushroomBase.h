#pragma once

#include "engine/base/Event.h"
#include "switcher/petboard/MultiZandorItem.h"

namespace Vorsk::Switcher
{

// What small and big mushrooms have in common. One that is up bars the way. Knocked down it lets go what it
// caught, and after some quiet turns it pops up again and catches what stands on it.
template <class Base>
class MushroomBase : public Base
{
public:
    const int MaxHealth;
    int Health;          // of a big one's parent
    bool Hidden = false; // it is down, and has finished going down

    Engine::Event<ZandorItem*> OnHide; // with what it caught, or null
    Engine::Event<> NextTurnPop;
    Engine::Event<> OnShow;
    Engine::Event<int> OnHit;
    Engine::Event<ZandorItem&> OnTrap;
    Engine::Event<> OnPetRelocated; // a claw took the pet away

    bool BlocksMovement() const override { return _active; }
    bool CanBeHit() const override { return _active; }
    bool IsHidden() const override { return Hidden; }

protected:
    MushroomBase(PetItemType type, PetItemConfig config, GridColor color, int maxHealth);

    Engine::Task<bool> ReactAsync(PetOperation operation, IPetItemContext& context);
    virtual void SetActive(bool isUp) { _active = isUp; }
    // Answers whether nothing keeps it down.
    virtual bool TryPopUp(IPetItemContext& context) = 0;
    void PopUp();
    void Catch(ZandorItem& item, GridCoordinate cell, IPetItemContext& context);

    // The turn in which it went down is not a quiet one.
    bool IsQuietTurn() const { return Hidden == _wasHidden; }
    bool _wasHidden = false; // when the turn began

private:
    Engine::Task<> GoDownAsync(IPetItemContext& context);

    bool _active = true; // it is up
    int _turnsIdle = 0;
    ZandorItem* _trappedItem = nullptr;
};

} // namespace Vorsk::Switcher
