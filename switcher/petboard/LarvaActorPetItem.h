#pragma once

#include "engine/base/Event.h"
#include "switcher/petboard/MultiZandorItem.h"

#include <cstdint>

namespace Vorsk::Switcher
{

// A larva of two columns that walks to and fro on the path. Destroyed, it sets butterflies free on the
// match-3 board.
class LarvaActorPetItem final : public MultiZandorItem
{
public:
    LarvaActorPetItem(PetItemConfig config, GridColor color);

    // The column that the larva enters next, seen from its left half.
    enum class Directions : std::int32_t
    {
        Left = -1,
        Right = 2
    };
    static constexpr Directions GetOppositeDirection(Directions direction)
    {
        return direction == Directions::Left ? Directions::Right : Directions::Left;
    }

    static constexpr int MaxHealth = 30;
    int Health = MaxHealth; // of the parent

    Engine::Event<int> OnHit;
    Engine::Event<> OnKill;
    Engine::Event<> OnRotate;
    Engine::Event<GridCoordinate> OnMove; // with the cell of its left half

    bool WillDieFromMissileHit(int damage) const override;
    Engine::Task<> OnPlayerInputInvocation(IPetItemContext& context) override;

protected:
    Engine::Task<bool> MultiInteractAsync(PetOperation operation, IPetItemContext& context) override;

private:
    bool TryMove(IPetItemContext& context);
    void TakeHit(PetOperation hit, IPetItemContext& context);

    Directions _direction = Directions::Right;
};

} // namespace Vorsk::Switcher
