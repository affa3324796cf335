#include "game/session/InGameBoosters.h"

#include "analytics/GameRoundStatistics.h"
#include "analytics/TutorialFunnelManager.h"
#include "core/audio/AudioService.h"
#include "economy/ICurrencyInventory.h"
#include "engine/stage/Stage.h"
#include "game/SwitcherGameController.h"
#include "game/hud/GameScreenView.h"
#include "game/session/SessionState.h"
#include "game/tutorial/GameScreenDimmer.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/start/BuyBoosterPopupView.h"
#include "switcher/simulation/SwitcherSimulation.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/views/CoinCounterView.h"

namespace Vorsk::Game
{

using Audio::AudioEvents;
using Shared::Consumable;
using Switcher::InGameBoosterTypes;

namespace
{

constexpr auto reason = "consume_ingamebooster";

Shared::FeatureId ToFeatureId(Consumable booster)
{
    return static_cast<Shared::FeatureId>(static_cast<int>(Shared::FeatureId::InGameBooster1) +
                                          Shared::GetInGameBoosterCurrencyIndex(booster));
}

} // namespace

InGameBoosters::InGameBoosters(
    const SessionState& session, Engine::Stage& stage, SwitcherGameController& board, GameScreenView& hud,
    GameScreenDimmer& screenDimmer, Shared::AboveDimmer& aboveDimmer, Shared::CoinCounterView& coinCounter,
    Shared::BuyBoosterPopupView& buyBoosterPopup, Shared::ICurrencyInventory& inventory,
    const Shared::IFeatureUnlockManager& features, Shared::TutorialFunnelManager& funnel,
    Switcher::GameRoundStatistics& round, Audio::IAudioService& audio)
    : _session(session)
    , _stage(stage)
    , _board(board)
    , _hud(hud)
    , _screenDimmer(screenDimmer)
    , _aboveDimmer(aboveDimmer)
    , _coinCounter(coinCounter)
    , _buyBoosterPopup(buyBoosterPopup)
    , _inventory(inventory)
    , _features(features)
    , _funnel(funnel)
    , _round(round)
    , _audio(audio)
    , _clicked(hud.bottomBarView->OnBoosterClicked.Connect([this](Consumable booster)
                                                           { OnBoosterClicked(booster); }))
    , _changed(inventory.CurrencyChanged.Connect([this](Consumable kind, std::int32_t, std::int32_t)
                                                 { ShowAmount(kind); }))
{
}

void InGameBoosters::SetupButtons()
{
    for (const Consumable booster : Shared::CurrencyGroup::InGameBoosters)
    {
        const Shared::FeatureId feature = ToFeatureId(booster);
        _hud.bottomBarView->SetBoosterAmount(
            booster, !_features.HasUnlocked(feature, false)     ? GameBottomBarView::Locked
                     : _features.UnlocksAtCurrentLevel(feature) ? GameBottomBarView::FirstIsFree
                                                                : _inventory.Amount(booster));
    }
}

// Some are bought in the middle of a level.
void InGameBoosters::ShowAmount(Consumable booster)
{
    const bool isBooster = std::ranges::find(Shared::CurrencyGroup::InGameBoosters, booster) !=
                           std::end(Shared::CurrencyGroup::InGameBoosters);
    if (!isBooster)
        return;
    const Shared::FeatureId feature = ToFeatureId(booster);
    if (_features.HasUnlocked(feature, false) && !_features.UnlocksAtCurrentLevel(feature))
        _hud.bottomBarView->SetBoosterAmount(booster, _inventory.Amount(booster));
}

void InGameBoosters::FollowLevel()
{
    _isChoosing = false;
    Switcher::SwitcherSimulation& simulation = _board.Simulation();
    _level = {
        simulation.InGameBoosterUsed.Connect([this](Switcher::GridCoordinate cell, InGameBoosterTypes type)
                                             { OnUsed(cell, type); }),
        simulation.InGameBoosterRefund.Connect([this](InGameBoosterTypes) { DisableInGameBoosterView(); })};
}

bool InGameBoosters::IsInTutorial() const
{
    const Switcher::TutorialHandler& tutorial = _board.Simulation().Tutorial();
    return tutorial.IsBoosterClickStepActive() || tutorial.IsBoosterUseStepActive();
}

void InGameBoosters::OnBoosterClicked(Consumable booster)
{
    if (!_session.IsPlayed() || _session.IsReplay)
        return;
    Switcher::TutorialHandler& tutorial = _board.Simulation().Tutorial();
    if (tutorial.IsBoosterClickStepActive() && tutorial.IsCorrectBoosterStepActive(static_cast<int>(booster)))
    {
        _funnel.ConsumableTutorialFunnel(booster, 1);
        tutorial.InGameBoosterStepClear(true);
    }
    _tasks.Start(ClickAsync(booster));
}

bool InGameBoosters::MayUse(Consumable booster) const
{
    const Switcher::TutorialHandler& tutorial = _board.Simulation().Tutorial();
    if (tutorial.ShouldEatInput()) // a touch that is meant for the lesson over the button
        return false;
    if (tutorial.IsBoosterClickStepActive())
        return tutorial.IsCorrectBoosterStepActive(static_cast<int>(booster));
    if (tutorial.IsBoosterUseStepActive())
        return true;
    // The one move that a lesson allows must stay on the board.
    if (tutorial.IsTutorialActive() && !tutorial.IsProcessAllowedInCurrentStep())
        return false;
    return _board.Simulation().PreGameBoosters().StoppingBoosterSpawn <= 0;
}

Engine::Task<> InGameBoosters::ClickAsync(Consumable booster)
{
    // By then the tutorial has taken its next step.
    co_await _stage.Clock.NextFrame();
    if (!_features.HasUnlocked(ToFeatureId(booster), false))
        co_return;
    Switcher::SwitcherSimulation& simulation = _board.Simulation();
    if (_isChoosing)
    {
        // A moment passes before a booster is armed. Until then a second press means nothing.
        if (simulation.InGameBoosters().WaitingForInGameBoosterInput() &&
            !simulation.Tutorial().IsBoosterUseStepActive())
            simulation.InGameBoosters().DisableInGameBooster(true);
        co_return;
    }
    if (!_session.IsPlayed() || !_board.IsSwitcherBoosterAllowed() || !MayUse(booster))
        co_return;
    if (IsInTutorial())
        _nextBoosterFree = true;
    else if (!_inventory.CanWithdraw(booster, 1))
        co_return co_await BuyAsync(booster);
    Arm(booster);
}

void InGameBoosters::Arm(Consumable booster)
{
    _isChoosing = true;
    _hud.SetupInGameBoosterView(booster, [this] { ShuffleClicked(); });
    _screenDimmer.StartDimmer();
    _tasks.Start(_aboveDimmer.EnableDimmer(true));
    _aboveDimmer.AttachAsChild(_hud.bottomBarView->FetchBooster(booster).Owner());
    _aboveDimmer.AttachAsChild(_hud.boosterActiveView->Owner());

    Switcher::InGameBoosterHandle& boosters = _board.Simulation().InGameBoosters();
    if (booster == Consumable::InGameBooster4)
        boosters.InGameBoosterActivated(InGameBoosterTypes::Shuffle);
    else
        boosters.TriggerInGameBoosterSequence(Shared::ToInGameBoosterType(booster));
}

Engine::Task<> InGameBoosters::BuyAsync(Consumable booster)
{
    _buyBoosterPopup.BoosterToBuy = booster;
    _tasks.Start(_coinCounter.Show(true));
    co_await _buyBoosterPopup.Show(true);
    // It tells of a purchase right after it has closed.
    _bought = _buyBoosterPopup.BoosterBuyCompleted.Connect(
        [this](Consumable bought)
        {
            _hud.bottomBarView->SetBoosterAmount(bought, _inventory.Amount(bought));
            _hud.bottomBarView->ClickBooster(bought);
        });
    _tasks.Start(_coinCounter.Hide(false));
}

void InGameBoosters::ShuffleClicked()
{
    if (!_session.IsPlayed() || _board.Simulation().Shuffle().IsShuffling())
        return DisableInGameBoosterView();
    Pay(Consumable::InGameBooster4);
    _audio.PlayEvent(AudioEvents::IngameboosterWand);
    _board.UseShuffleBooster();
    DisableInGameBoosterView();
    if (Switcher::TutorialHandler& tutorial = _board.Simulation().Tutorial();
        tutorial.IsBoosterUseStepActive())
        tutorial.InGameBoosterStepClear(false);
}

void InGameBoosters::OnUsed(Switcher::GridCoordinate, InGameBoosterTypes type)
{
    if (_session.IsReplay) // it was paid for when it was used
        return;
    const Consumable booster = Shared::ToCurrency(type);
    if (_board.Simulation().Tutorial().IsBoosterUseStepActive())
        _funnel.ConsumableTutorialFunnel(booster, 2);
    DisableInGameBoosterView();
    Pay(booster);
    if (type == InGameBoosterTypes::Horizontal)
        _audio.PlayEvent(AudioEvents::InGameBoosterHorizontalBlast);
    else if (type == InGameBoosterTypes::Vertical)
        _audio.PlayEvent(AudioEvents::InGameBoosterVerticalBlast);
}

void InGameBoosters::Pay(Consumable booster)
{
    if (!_nextBoosterFree)
        _inventory.Withdraw(booster, 1, reason);
    _nextBoosterFree = false;
    _round.InGameBooster(Shared::GetInGameBoosterCurrencyIndex(booster));
    _hud.bottomBarView->SetBoosterAmount(booster, _inventory.Amount(booster));
}

void InGameBoosters::DisableInGameBoosterView()
{
    _isChoosing = false;
    _hud.DisableInGameBoosterView();
    _screenDimmer.CloseDimmer();
    _aboveDimmer.ForceDetachAll();
    _tasks.Start(_aboveDimmer.DisableDimmer(false));
}

} // namespace Vorsk::Game
