#include "game/session/LevelOpening.h"

#include "core/KeyValueStore.h"
#include "core/audio/AudioService.h"
#include "economy/WorldToGameContext.h"
#include "engine/stage/Stage.h"
#include "game/SwitcherGameController.h"
#include "game/hud/BoosterUnlockedView.h"
#include "game/hud/GameScreenView.h"
#include "game/session/GamePluginManager.h"
#include "game/session/SessionState.h"
#include "game/session/TutorialSteps.h"
#include "game/themes/GameThemeManager.h"
#include "game/views/PetSimulation.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/ViewJobs.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "people/UserProfileExtensions.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <algorithm>
#include <vector>

namespace Vorsk::Game
{

using Audio::AudioEvents;
using Shared::FeatureId;

namespace
{

// Nothing in the game sets these. Developers may, in the file of preferences.
constexpr auto allowPreBoostersKey = "AllowPreBoostersPrefKey";
constexpr auto skipSwipeKey = "SkippingSwipePlayerPrefKey";

} // namespace

Engine::Task<> LevelOpening::PostStart()
{
    if (_with.Preferences.GetInt(allowPreBoostersKey, 1) == 0)
    {
        _with.Context.PreGameBoosters.clear();
        _with.Context.WinStreakBoosters.clear();
    }
    Switcher::SwitcherSimulation& simulation = _with.Board.Simulation();
    simulation.Input().InputLocked = true;
    if (_with.Progression.CurrentLevel() != 1)
    {
        _with.Hud.ShowBottomBar();
        _with.Hud.ShowTopBar();
    }
    co_await UnlockFeaturesAsync();
    _tasks.Start(PlayStartSoundAsync());
    co_await _with.Themes.OnGameStart();
    co_await _with.Plugins.OnGamePostStart();
    if (simulation.PetBoard())
        co_await IntroducePetAsync();

    co_await DropInItemsAsync(_with.GridView);
    co_await _with.Board.TriggerPiecesTransformationAsync();
    _with.Board.MakeSwitcherActive();
    _with.Themes.PostStartSetup();
    co_await _with.Board.TriggerBoosterSequencesAsync(
        {_with.Context.PreGameBoosters.begin(), _with.Context.PreGameBoosters.end()},
        {_with.Context.WinStreakBoosters.begin(), _with.Context.WinStreakBoosters.end()});
    if (simulation.PetBoard())
        _with.GridView.DirectionHintSwitcher();
    co_await _with.Tutorial.ShowFirstStep();
    simulation.Input().InputLocked = false;
    if (_with.Session.Phase == SwitcherGameState::PreGame) // and not left again
        _with.Session.Phase = SwitcherGameState::InGame;
}

Engine::Task<> LevelOpening::UnlockFeaturesAsync()
{
    const std::vector<FeatureId> features = _with.Features.QueryUnlocked(_with.Progression.CurrentLevel());
    co_await _with.BoosterUnlocked.Show(features);
    if (std::ranges::find(features, FeatureId::Pet) != features.end())
        co_await _with.Themes.ShowMissingPoster();
}

Engine::Task<> LevelOpening::PlayStartSoundAsync()
{
    co_await _with.Stage.Clock.NextFrame();
    const auto* petBoard = FindPetSimulation(_with.Board.Simulation());
    _with.Audio.PlayEvent(!petBoard ? AudioEvents::LevelStart
                          : petBoard->PetModeType() == Switcher::ZandorModeType::Lure
                              ? AudioEvents::ZandorStartLure
                              : AudioEvents::ZandorStartSave);
}

Engine::Task<> LevelOpening::IntroducePetAsync()
{
    if (_with.Preferences.GetInt(skipSwipeKey, 0) == 1)
        co_return;
    const auto& petBoard = *FindPetSimulation(_with.Board.Simulation());
    const auto target = _with.Context.SaveLureTarget.value_or(Shared::Online::UserProfile());
    co_await _with.Hud.ShowPetSwipe(petBoard.PetModeType(), Shared::PetNameOf(target));
}

} // namespace Vorsk::Game
