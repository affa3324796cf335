#pragma once

#include "engine/base/Task.h"
#include "switcher/petboard/PetOperation.h"

#include <cstdint>
#include <optional>

namespace Vorsk::Switcher
{

class IPetItemContext;
class PetCell;
class PlayerPetItem;
class PlayerPetManager;

// What the pet's states hear of; PlayerPetManager knows where each leads.
enum class PetStateTrigger : std::int32_t
{
    Unblocked = 0,
    Stuck = 1,
    Complete = 2,
    Trap = 3, // leads nowhere
    Flee = 4
};

// What the pet is doing. A state never leaves by itself: it triggers the manager, which finishes one
// transition before it begins the next. So a state may already tick while its entry still waits.
class PetState
{
public:
    PetState(PlayerPetManager& manager, IPetItemContext& context);
    virtual ~PetState() = default;
    PetState(const PetState&) = delete;
    PetState& operator=(const PetState&) = delete;

    // With what holds the pet, when it becomes stuck.
    virtual Engine::Task<> OnEnter(std::optional<StuckTrigger> cause) = 0;
    virtual Engine::Task<> OnExit(std::optional<StuckTrigger> cause);
    virtual void Tick() = 0;
    // An item lets the pet go.
    virtual void OnInteraction(const StuckTrigger&) {}
    virtual void OnPlayerInput() {}

protected:
    // Whether the first item on the path of a cell is in the way.
    static bool IsPathBlocked(const PetCell& cell);

    PlayerPetManager& Manager;
    IPetItemContext& Context;
    PlayerPetItem& Pet;
};

} // namespace Vorsk::Switcher
