#pragma once

#include "engine/base/Event.h"
#include "switcher/board/TutorialConfig.h"

#include <vector>

namespace Vorsk::Switcher
{

class CellGrid;
class GridIdleStateHandler;
class IGoalsHandler;
class IPetBoard;
struct UserInputData;

// Follows the steps of a level's tutorial: each is shown before a certain move, allows only some inputs, and
// ends when the player does what it asks. What can't be done on the present board is passed over. Without
// steps, or after the last one, everything is allowed.
class TutorialHandler
{
public:
    // With a pet board the match-3 board is turned by half, and the steps with it.
    TutorialHandler(const TutorialConfig& config, const CellGrid& grid, const IGoalsHandler& goals,
                    GridIdleStateHandler& idleState, const IPetBoard* petBoard);

    int CurrentStep() const { return _currentStep; }
    const TutorialConfig& Config() const { return _config; }
    bool AllowedToLose() const { return _config.allowedToLose; }

    bool IsTutorialActive() const { return _currentStep < static_cast<int>(_config.TutorialSteps.size()); }
    // Only while a tutorial is active.
    const TutorialStep& CurrentTutorialStep() const { return _config.TutorialSteps[_currentStep]; }
    // During a reminder play goes on, with hints.
    bool IsProcessAllowedInCurrentStep() const
    {
        return CurrentTutorialStep().TextKey == TutorialTextKey::PetLevelGenericReminder;
    }
    bool IsTutorialMultiMoveAllowed() const { return IsProcessAllowedInCurrentStep() && !IsStepDue(); }

    bool IsInputValid(const UserInputData& input) const;
    // The step waits for any input and takes it for itself.
    bool ShouldEatInput() const { return IsStepActive(TutorialHideType::OnDiscard); }
    bool IsBoosterClickStepActive() const { return IsStepActive(TutorialHideType::OnBoosterClick); }
    bool IsBoosterUseStepActive() const { return IsStepActive(TutorialHideType::OnBoosterUse); }
    // The step shows the pet boxes.
    bool IsPetBlockerTutorialActive() const
    {
        return IsTutorialActive() && CurrentTutorialStep().HighlightType == TutorialHighlightType::PetBoxOnly;
    }
    // Whether the step presents this in-game booster, named by its consumable: 10 to 13.
    bool IsCorrectBoosterStepActive(int booster) const;
    bool AllowBoosterRefund() const { return !IsBoosterUseStepActive(); }

    void MovesCounterChanged();
    void DiscardEatEvent(bool skipIdle);
    void InGameBoosterStepClear(bool skipIdle);
    // The board, or the pet board, has settled: the next step may be shown.
    void OnGridIdle();

    int CurrentHighlightedStep = -1; // which step the game has shown
    bool SkipNextIdle = false;
    bool IgnorePreGameBoosterSkip = false; // boosters may be placed although a tutorial runs

    Engine::Event<> OnBoosterClearStep;
    Engine::Event<> OnDiscardEaten;
    Engine::Event<> OnMoveCommitted;
    Engine::Event<> OnSetupNextStep;

private:
    bool IsStepActive(TutorialHideType hideType) const
    {
        return IsTutorialActive() && CurrentTutorialStep().HideType == hideType;
    }
    bool IsStepDue() const { return CurrentTutorialStep().OnMove == _movesMade; }
    // Whether the board has what the step asks for. A power-up is found wherever it has come to rest.
    bool FindMove();
    void Advance(Engine::Event<>& reason, bool skipIdle);

    TutorialConfig _config;
    const CellGrid& _grid;
    const IGoalsHandler& _goals;
    GridIdleStateHandler& _idleState;
    const IPetBoard* _petBoard;
    int _currentStep = 0;
    int _movesMade = 0;
};

} // namespace Vorsk::Switcher
