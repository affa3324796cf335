#include "game/session/TutorialSteps.h"

#include "analytics/TutorialFunnelManager.h"
#include "engine/stage/Stage.h"
#include "game/SwitcherGameController.h"
#include "game/tutorial/GameHandTutorial.h"
#include "game/tutorial/GameScreenDimmer.h"
#include "game/tutorial/GameSelectiveDimTutorial.h"
#include "game/tutorial/GameTextTutorialPop.h"
#include "levels/ILevelProgressionManager.h"
#include "switcher/items/Goals.h"
#include "switcher/simulation/SwitcherSimulation.h"
#include "ui/popups/AboveDimmer.h"

namespace Vorsk::Game
{

using namespace std::chrono_literals;

TutorialSteps::TutorialSteps(Engine::Stage& stage, SwitcherGameController& board,
                             GameScreenDimmer& screenDimmer, Shared::AboveDimmer& aboveDimmer,
                             GameTextTutorialPop& text, GameHandTutorial& hand,
                             GameSelectiveDimTutorial& selectiveDim, Shared::TutorialFunnelManager& funnel,
                             const Shared::ILevelProgressionManager& progression)
    : _stage(stage)
    , _board(board)
    , _screenDimmer(screenDimmer)
    , _aboveDimmer(aboveDimmer)
    , _text(text)
    , _hand(hand)
    , _selectiveDim(selectiveDim)
    , _funnel(funnel)
    , _progression(progression)
{
}

void TutorialSteps::FollowLevel()
{
    _tasks.End();
    Switcher::SwitcherSimulation& simulation = _board.Simulation();
    _connections = {
        simulation.TutorialSetupStep.Connect([this] { _tasks.Start(SetupStepAsync()); }),
        simulation.TutorialStepBoosterClickedCompleted.Connect([this] { Teardown(true); }),
        simulation.TutorialStepCompleted.Connect([this] { Teardown(false); }),
    };
}

Engine::Task<> TutorialSteps::ShowFirstStep()
{
    Switcher::TutorialHandler& tutorial = _board.Simulation().Tutorial();
    if (!tutorial.IsTutorialActive() || tutorial.Config().TutorialSteps.front().OnMove != 0)
        co_return;
    tutorial.CurrentHighlightedStep = 0;
    Show(0);
    if (tutorial.ShouldEatInput()) // a tap that was to hurry the opening would end it unread
        co_await _stage.Clock.DelayAsync(500ms);
}

Engine::Task<> TutorialSteps::SetupStepAsync()
{
    Switcher::SwitcherSimulation& simulation = _board.Simulation();
    const int currentStep = simulation.Tutorial().CurrentStep();
    if (simulation.GetGoalsHandler().IsLevelCompleted() ||
        currentStep == simulation.Tutorial().CurrentHighlightedStep)
        co_return;
    simulation.Tutorial().CurrentHighlightedStep = currentStep;
    simulation.Input().InputLocked = true;
    co_await _stage.Clock.DelayAsync(350ms);
    if (simulation.Tutorial().CurrentHighlightedStep == currentStep) // a quick player has done it by now
    {
        Show(currentStep);
        co_await _stage.Clock.DelayAsync(100ms);
    }
    simulation.Input().InputLocked = false;
}

void TutorialSteps::Show(int currentStep)
{
    const Switcher::SwitcherSimulation& simulation = _board.Simulation();
    const Switcher::TutorialConfig& config = _board.Simulation().Tutorial().Config();
    const Switcher::TutorialStep& step = config.TutorialSteps[currentStep];
    // The first step decides for all of them.
    const bool dims =
        config.TutorialSteps.front().HighlightType != Switcher::TutorialHighlightType::NoHighlights;
    if (dims)
    {
        _tasks.Start(_aboveDimmer.EnableDimmer(true));
        _screenDimmer.StartDimmer();
        _screenDimmer.SetupTileDimmingExcludedCoord(simulation.Grid(),
                                                    config.GetHighlightedTiles(currentStep));
    }
    _text.StartTutorialTextPop(step.TextKey);
    _funnel.LevelTutorialFunnel(_progression.CurrentLevel(), currentStep);
    _hand.SetupHand(step, _board.Simulation().PetBoard() != nullptr);
    if (dims)
        _selectiveDim.SetupDim(step);
}

void TutorialSteps::Teardown(bool keepsDimmer)
{
    _screenDimmer.RemoveAllTileDimming();
    _text.CloseTutorialTextPop();
    _hand.TeardownHand();
    _selectiveDim.TeardownDim(keepsDimmer);
    if (!keepsDimmer)
    {
        _screenDimmer.CloseDimmer();
        _aboveDimmer.ForceDetachAll(); // goals and buttons stay on the screen
        _tasks.Start(_aboveDimmer.DisableDimmer(true));
    }
    _board.Simulation().Tutorial().CurrentHighlightedStep = -1;
}

} // namespace Vorsk::Game
