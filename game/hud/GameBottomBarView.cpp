/*
 * Turns clicks on the bottom bar into events, changed settings, or an opened or closed overlay.
 * Construct must come before Setup, which connects the buttons and already asks the services for
 * their state. The switches for vibration, music and sound change the service and then call
 * SetupViews, which reads the state back, so the icons show what the services hold and no copy is
 * kept here.
 */
#include "game/hud/GameBottomBarView.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/base/Errors.h"
#include "game/views/SwitcherGridView.h"
#include "levels/ILevelProgressionManager.h"
#include "switcher/items/Goals.h"
#include "switcher/simulation/SwitcherSimulation.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/popups/AboveDimmer.h"

#include <string>

namespace Vorsk::Game
{

using Shared::Consumable;

void GameBottomBarView::Setup()
{
    // Pairs button i with entry i of InGameBoosters; more buttons than entries make at throw.
    // FetchBooster finds buttons by consumable number instead, so both orders must agree, or a
    // click would name another booster than the one whose amount is shown.
    for (std::size_t i = 0; i < boosters.size(); ++i)
        _clicks.push_back(
            boosters[i]->Button().AddListener([this, booster = Shared::CurrencyGroup::InGameBoosters.at(i)]
                                              { OnBoosterClicked.Raise(booster); }));
    _clicks.push_back(buttonView->AddListener([this] { OpenSettings(); }));
    _clicks.push_back(backgroundButton->Clicked.Connect([this] { DisableSettings(); }));
    _clicks.push_back(settingsButton->AddListener([this] { DisableSettings(); }));
    _clicks.push_back(exitButton->AddListener([this] { QuitButtonClicked.Raise(); }));
    _clicks.push_back(vibrationButton->AddListener([this] { SwitchVibration(); }));
    _clicks.push_back(musicButton->AddListener([this] { SwitchMusic(); }));
    _clicks.push_back(soundButton->AddListener([this] { SwitchSound(); }));
    SetupViews();
    vibrationButton->Owner().SetActive(_haptics->IsHapticsSupported());
    // Decided once, here: at level 1 there is no exit button, from level 2 on there is.
    exitButton->Owner().SetActive(_progressionManager->CurrentLevel() > 1);
}

// A tutorial that asks for something else keeps them closed, and so does a level that is over: there is
// nothing left to leave.
void GameBottomBarView::OpenSettings()
{
    Switcher::SwitcherSimulation& level = _board->Simulation();
    const Switcher::TutorialHandler& tutorial = level.Tutorial();
    const bool isAllowed = !tutorial.IsTutorialActive() || tutorial.IsProcessAllowedInCurrentStep();
    // Having no moves left is not enough, because the last move may still be playing out and reach
    // the goals. Only when the grid has come to rest is the level lost.
    const bool isOver = level.GetGoalsHandler().IsLevelCompleted() ||
                        (!level.Moves().HasMovesLeft() && level.IdleState().IsGridIdle());
    if (isAllowed && !isOver && !_boosterAboveDimmer->Owner().IsActiveSelf())
        settingsOverlay->SetActive(true);
}

void GameBottomBarView::SetupCosts(bool isLife, int streak, bool isRace)
{
    LifeCost->SetActive(isLife);
    StreakCost->SetActive(streak > 0);
    // The sprite is requested for a streak of 0 too, though its object is hidden then.
    streakImage->Picture = _spriteLookup->RequestStreakSprite(streak);
    RaceCost->SetActive(isRace);
}

void GameBottomBarView::DisableSettings()
{
    // Without this check the closing clip would also start for an overlay that is not open.
    if (settingsOverlay->IsActive())
        Start(CloseSettingsAsync());
}

Engine::Task<> GameBottomBarView::CloseSettingsAsync()
{
    _haptics->LightVibration();
    // The overlay has to stay active while its clip plays, and it is switched off only if the wait
    // returns true.
    if (co_await settingsAnimator->PlayAndWaitAsync("SettingsOverlayGame_OUT"))
        settingsOverlay->SetActive(false);
}

void GameBottomBarView::SwitchVibration()
{
    // The state changes before the vibration is asked for, so the new setting applies to it.
    _haptics->SetHapticState(!_haptics->GetHapticState());
    _haptics->LightVibration();
    SetupViews();
}

void GameBottomBarView::SwitchMusic()
{
    _haptics->LightVibration();
    _audioService->MusicEnabled(!_audioService->IsMusicEnabled());
    SetupViews();
}

void GameBottomBarView::SwitchSound()
{
    _haptics->LightVibration();
    _audioService->SfxEnabled(!_audioService->IsSfxEnabled());
    SetupViews();
}

void GameBottomBarView::SetupViews()
{
    const Shared::UISpriteLookup& sprites = *_spriteLookup;
    vibrationImage->Picture = _haptics->GetHapticState() ? sprites.vibrationOn : sprites.vibrationOff;
    musicImage->Picture = _audioService->IsMusicEnabled() ? sprites.musicOn : sprites.musicOff;
    soundImage->Picture = _audioService->IsSfxEnabled() ? sprites.sfxOn : sprites.sfxOff;
}

void GameBottomBarView::SetBoosterAmount(Consumable booster, int amount)
{
    BoosterInGameItemView& view = FetchBooster(booster);
    if (amount == Locked)
        return view.ToggleLocked();
    // Clears what an earlier amount left behind, such as the lock, before one of the three cases
    // below adds its own parts.
    view.ToggleUnlocked();
    // Must be tested before the sign: FirstIsFree is -128 and would otherwise end in the last
    // case. So -128 shows the free banner, 3 shows the number, and 0 offers more to buy.
    if (amount == FirstIsFree)
        view.ToggleFreeBooster();
    else if (amount > 0)
        view.SetAmount(amount);
    else
        view.ToggleAddBooster();
}

void GameBottomBarView::ClickBooster(Consumable booster)
{
    _haptics->LightVibration();
    // Raises the same event as a real click, so listeners need not tell the two apart.
    OnBoosterClicked.Raise(booster);
}

BoosterInGameItemView& GameBottomBarView::FetchBooster(Consumable booster) const
{
    // InGameBooster1 gives index 0, and the consumables after it must have consecutive numbers. A
    // consumable below it gives a negative index and is refused like one beyond the last button.
    const int index = static_cast<int>(booster) - static_cast<int>(Consumable::InGameBooster1);
    if (index < 0 || index >= static_cast<int>(boosters.size()))
        throw Engine::ArgumentOutOfRangeError(
            "booster", "No button uses " + std::to_string(static_cast<int>(booster)) + " in a level.");
    return *boosters[static_cast<std::size_t>(index)];
}

} // namespace Vorsk::Game
