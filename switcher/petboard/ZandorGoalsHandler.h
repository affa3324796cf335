#pragma once

#include "engine/base/TaskScope.h"
#include "switcher/items/Goals.h"

#include <vector>

namespace Engine
{
class FrameClock;
}

namespace Vorsk::Switcher
{

class SwitcherMoves;
class ZandorSimulation;

// The goal of a level with a pet board: won when the pet is in its goal, lost when the moves are spent and
// the pet cannot go on by itself.
class ZandorGoalsHandler final : public IGoalsHandler
{
public:
    ZandorGoalsHandler(ZandorSimulation& petBoard, const SwitcherMoves& moves, Engine::FrameClock& clock);

    void SetupListeners(GridIdleStateHandler& idleState) override;
    bool IsLevelCompleted() const override;
    void CompleteLevel() override;

    // The player goes on after a loss: the next one is told again.
    void ToggleGameLost() { _gameLostToggle = !_gameLostToggle; }

    // Pieces and obstacles count toward nothing.
    float CompletionProgress() const override { return 0; }
    int RemainingGoals() const override { return 0; }
    int GetActiveCollectionGoals() const override { return 0; }
    void TryDecrementGoal(GridItemType, GridColor) override {}
    void Decrement(GridItemType, GridColor) override {}

private:
    Engine::Task<> WinAsync();
    void CheckLoss();

    ZandorSimulation& _petBoard;
    const SwitcherMoves& _moves;
    Engine::FrameClock& _clock;
    GridIdleStateHandler* _idleState = nullptr;
    bool _gameLostToggle = false;

    std::vector<Engine::Connection> _connections;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Switcher
