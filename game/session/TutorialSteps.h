#pragma once

#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"

#include <array>

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
class AboveDimmer;
class ILevelProgressionManager;
class TutorialFunnelManager;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

class GameHandTutorial;
class GameScreenDimmer;
class GameSelectiveDimTutorial;
class GameTextTutorialPop;
class SwitcherGameController;

// Shows the steps of a level's tutorial when the simulation comes to them, and takes them away when they are
// done.
class TutorialSteps
{
public:
    TutorialSteps(Engine::Stage& stage, SwitcherGameController& board, GameScreenDimmer& screenDimmer,
                  Shared::AboveDimmer& aboveDimmer, GameTextTutorialPop& text, GameHandTutorial& hand,
                  GameSelectiveDimTutorial& selectiveDim, Shared::TutorialFunnelManager& funnel,
                  const Shared::ILevelProgressionManager& progression);

    // Of the level on the board, in place of any before.
    void FollowLevel();
    // The one that a level begins with, if there is one. Ends when the player may touch the board.
    Engine::Task<> ShowFirstStep();

private:
    Engine::Task<> SetupStepAsync();
    void Show(int currentStep);
    void Teardown(bool keepsDimmer);

    Engine::Stage& _stage;
    SwitcherGameController& _board;
    GameScreenDimmer& _screenDimmer;
    Shared::AboveDimmer& _aboveDimmer;
    GameTextTutorialPop& _text;
    GameHandTutorial& _hand;
    GameSelectiveDimTutorial& _selectiveDim;
    Shared::TutorialFunnelManager& _funnel;
    const Shared::ILevelProgressionManager& _progression;
    std::array<Engine::Connection, 3> _connections;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Game
