/*
 * Declares a claw that takes its turns from the spawner. The spawner calls InitialiseClaw, then
 * sends Spawn, and from the next turn on sends one Activation a turn; both reach the claw through
 * InteractAsync. It begins as Idle, with _hasGrippedObject false.
 */
#pragma once

#include "switcher/petboard/PetClaw.h"

#include <cstdint>

namespace Vorsk::Switcher
{

// Grips the pet that it meets and carries it back to its start.
class ClawPetPetItem final : public PetClaw
{
public:
    ClawPetPetItem(PetItemConfig config, GridColor color);

    Engine::Event<GridCoordinate> OnSpawn;
    Engine::Event<ZandorItem&> OnGrip;

    // For a claw that the level has from its start, spawned is null. Otherwise it may point to a
    // temporary that ends with the call, so copy what is needed later and don't keep the pointer.
    void InitialiseClaw(IPetItemContext& context, ZandorItem& spawner, const ClawSpawnData* spawned,
                        std::vector<int> legalColumns, GridCoordinate direction) override;
    void SwitchClawDirection(IPetItemContext& context, GridCoordinate direction,
                             std::vector<int> legalColumns) override;
    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;

private:
    Engine::Task<> EnterAsync(GridCoordinate cell, IPetItemContext& context);
    Engine::Task<bool> TakeTurnAsync(IPetItemContext& context);
    Engine::Task<bool> TryGripAsync(GridCoordinate cell, IPetItemContext& context);
    void Grip(ZandorItem& pet, GridCoordinate cell, IPetItemContext& context);
    Engine::Task<> GripLogic(ZandorItem& pet, GridCoordinate cell, IPetItemContext& context);
    Engine::Task<> CarryAsync(ZandorItem& pet, int columns, IPetItemContext& context);

    enum class ClawState : std::int32_t
    {
        Moving = 0,
        Idle = 1,
        Gripping = 2
    };
    ClawState _clawState = ClawState::Idle;
    bool _hasGrippedObject = false; // or has left the board; there are no more turns
};

} // namespace Vorsk::Switcher
