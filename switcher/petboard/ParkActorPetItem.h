#pragma once

#include "engine/base/Event.h"
#include "switcher/petboard/ZandorItem.h"

#include <cstdint>

namespace Vorsk::Switcher
{

class PetGrid;

// Climbs to and fro over the path. On every third turn it takes a step and throws something: at the pet when
// that stands below, which stuns it, else a walnut onto the match-3 board.
class ParkActorPetItem final : public ZandorItem
{
public:
    ParkActorPetItem(PetItemConfig config, GridColor color);

    enum class Directions : std::int32_t
    {
        Left = -1,
        Right = 1
    };
    static constexpr Directions GetOppositeDirection(Directions direction)
    {
        return direction == Directions::Left ? Directions::Right : Directions::Left;
    }

    static constexpr int MaxHealth = 20;
    // Ticks that it is seen to move, and that what it throws flies to the pet.
    static constexpr int MoveDuration = 22;
    static constexpr int ThrowPetDuration = 22;
    int Health = MaxHealth;
    Directions Direction;
    int MovesCounter = 0; // turns since its last step

    Engine::Event<int> OnHit;
    Engine::Event<> OnKill;
    Engine::Event<> OnRotate;
    Engine::Event<GridCoordinate> OnMove;
    Engine::Event<ZandorItem&> OnThrowAtPet;
    Engine::Event<> OnThrowSwitcher;
    Engine::Event<> OnRetractThrowing; // there is nothing to throw at
    Engine::Event<> OnLoadThrowing;    // it will throw in its next turn

    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;
    void PrePlayerInputInvocation() override { SetState(PetItemState::MarkedForActivation); }
    Engine::Task<> OnPlayerInputInvocation(IPetItemContext& context) override;

private:
    Engine::Task<> TakeTurnAsync(IPetItemContext& context);
    Engine::Task<> TryMoveAsync(IPetItemContext& context);
    Engine::Task<> TryThrowAsync(IPetItemContext& context);
    Engine::Task<> ThrowAtPetAsync(ZandorItem& pet, IPetItemContext& context);
    bool CanMove(Directions direction, const PetGrid& grid) const;
    GridCoordinate GetNextCell(Directions direction) const;
};

} // namespace Vorsk::Switcher
