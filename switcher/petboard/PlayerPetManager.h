#pragma once

#include "engine/base/Event.h"
#include "switcher/board/LevelData.h"
#include "switcher/petboard/PetStateFlee.h"
#include "switcher/petboard/PetStateIdle.h"
#include "switcher/petboard/PetStateMove.h"
#include "switcher/petboard/PetStateStuck.h"
#include "switcher/petboard/PlayerPetItem.h"

#include <deque>
#include <optional>

namespace Vorsk::Switcher
{

class IPetItemContext;

// Owns the pet's states, and answers what the pet can do.
class PlayerPetManager
{
public:
    PlayerPetManager(ZandorModeType mode, IPetItemContext& context);

    PlayerPetItem& PlayerPet() { return _pet; }
    const PlayerPetItem& PlayerPet() const { return _pet; }
    PetStateType ActiveState() const { return _activeState; }
    // The oldest hold on the pet, or null.
    const StuckTrigger* GetStuckTrigger() const { return _stuck.GetStuckTrigger(); }

    void Tick() { GetState(_activeState).Tick(); }
    void OnPlayerInput() { GetState(_activeState).OnPlayerInput(); }
    void OnInteraction(const StuckTrigger& release) { GetState(_activeState).OnInteraction(release); }
    // The player's move threatens the pet.
    void OnThreat();

    // Transitions run one after the other. A trigger that means nothing to the state at its turn is dropped.
    void TriggerPet(PetStateTrigger trigger, std::optional<StuckTrigger> cause = {});
    bool IsTransitioning() const { return _isTransitioning; }

    // Whether nothing keeps the pet from walking on.
    bool EvaluateStartMoveCondition() const;
    // Whether the pet is on its way, or will be without another move of the player.
    bool CanPetMove() const;
    bool CanBeInteractedWith(const ZandorItem& item) const;
    bool ShouldUpdatePetView() const;

    void GoalReached();
    bool PetInGoal = false;

    Engine::Event<> OnGoalReached;
    Engine::Event<> OnPetIdle; // the pet rests, or is held

private:
    struct Trigger
    {
        PetStateTrigger Type;
        std::optional<StuckTrigger> Cause;
    };

    PetState& GetState(PetStateType type);
    Engine::Task<> RunTransitionsAsync();

    IPetItemContext& _context;
    PlayerPetItem& _pet;
    PetStateIdle _idle;
    PetStateMove _move;
    PetStateStuck _stuck;
    PetStateFlee _flee;
    PetStateType _activeState = PetStateType::Idle;

    std::deque<Trigger> _triggers;
    bool _isTransitioning = false;
};

} // namespace Vorsk::Switcher
