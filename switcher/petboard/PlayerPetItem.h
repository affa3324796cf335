#pragma once

#include "engine/base/Event.h"
#include "switcher/board/LevelData.h"
#include "switcher/petboard/ZandorItem.h"

#include <boost/describe/enum.hpp>

#include <cstdint>

namespace Vorsk::Switcher
{

class PlayerPetManager;

// How the pet looks.
enum class PetVisualStates : std::int32_t
{
    MovingSlow = 0,
    MovingFast = 1,
    Idle = 2,
    Stuck = 3,
    Hypnotized = 4,
    Smoked = 5,
    Celebrate = 6,
    Frozen = 7,
    Flee = 8,
    MoleStuck = 9,
    Stunned = 10
};
BOOST_DESCRIBE_ENUM(PetVisualStates, MovingSlow, MovingFast, Idle, Stuck, Hypnotized, Smoked, Celebrate,
                    Frozen, Flee, MoleStuck, Stunned)

enum class PetStateType : std::int32_t
{
    Idle,
    Move,
    Stuck,
    Flee
};

// The player's pet. It walks from one end of its row to the other as soon as nothing is in the way. What
// other items do to it:
//
//     Stuck, with a StuckTrigger        it is held until the same item lets go
//     Interact, with that StuckTrigger  the item lets go
//     Interact, from a crate claw, a lamp or a wall   it flees
//     RelocatePet, from a pet claw      it is held and carried back to its start
//     PetInteract                       asks whether it may be caught now
class PlayerPetItem final : public ZandorItem
{
public:
    PlayerPetItem(PlayerPetManager& manager, ZandorModeType mode, GridCoordinate start);

    const ZandorModeType ModeType;
    const GridCoordinate StartPosition;

    // (1, 0) when the pet is to be saved, (-1, 0) when it is lured. It flees the other way.
    GridCoordinate GetDirection() const { return {ModeType == ZandorModeType::Save ? 1 : -1, 0}; }
    GridCoordinate GetFleeDirection() const { return {-GetDirection().X, 0}; }
    PetStateType GetCurrentState() const;
    // How high a mushroom lifts it: 1 or 2 for a big one; 0 on the ground.
    int PetElevationLevel() const;

    // The height from which a claw took it, until the claw's view has dealt with it.
    int CachedElevationLevel = 0;

    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;
    bool ShouldUpdatePetView() const override;
    bool CanBeHit() const override { return false; }
    bool TakesProjectileDamage() const override { return false; }

    Engine::Event<PetVisualStates, int> SetVisualState; // of a walk with the number of cells less 1, else -1
    Engine::Event<PetVisualStates> TrySetVisualState;   // only if what the view shows now allows it
    Engine::Event<PetVisualStates> ClearVisualModifier; // the view takes away what it put over the pet
    Engine::Event<GridCoordinate> OnStuck;              // with where it comes from
    Engine::Event<int> SetSortOrder;
    Engine::Event<> ResetSortOrder;
    Engine::Event<> OnThreat;

private:
    Engine::Task<> ReleaseAsync(StuckTrigger release, IPetItemContext& context);
    Engine::Task<> RelocateAsync(PetOperation operation, IPetItemContext& context);

    PlayerPetManager& _manager;
};

} // namespace Vorsk::Switcher
