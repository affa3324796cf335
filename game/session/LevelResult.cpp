#include "game/session/LevelResult.h"

#include "analytics/GameRoundStatistics.h"
#include "analytics/events/Meta.h"
#include "core/KeyValueStore.h"
#include "economy/CoinRewardCalculator.h"
#include "economy/LevelCoins.h"
#include "economy/LifeManager.h"
#include "economy/WorldToGameContext.h"
#include "game/SwitcherGameController.h"
#include "game/session/GamePluginManager.h"
#include "game/session/LevelTracking.h"
#include "game/session/SessionState.h"
#include "game/views/LoadedLevelContainer.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "online/IRPCHandler.h"
#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "people/UserStatsManager.h"
#include "switcher/petboard/ZandorSimulationSettings.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <algorithm>

namespace Vorsk::Game
{

using Shared::Consumable;
using Shared::FeatureId;

LevelResult::LevelResult(const Parties& parties)
    : _with(parties)
{
}

bool LevelResult::HasUnlockedZandorRewards() const
{
    return _with.LoadedLevel.LevelData().Config->ZandorMode &&
           _with.Features.HasUnlocked(FeatureId::NurtureEvent, false);
}

void LevelResult::RecordWin()
{
    if (_with.Session.IsReplay)
        return;
    if (!_with.Board.HasCheated())
        _with.Round.LevelCleared(_with.Board.Simulation().Moves().Amount());
    ReportDuelProgress();
    if (_with.Progression.CurrentLevelAttempt() == 1)
        _with.Stats.IncrementPlayerStat(Shared::Online::Statistic::FirstTry, 1);
    _with.Tracking.TrackEndLevel(LevelEndReason::Cleared);
    _with.Progression.CurrentLevelWin();
    if (_with.Features.HasUnlocked(FeatureId::LevelStreak, false))
        _with.Progression.SetLevelStreak(_with.Progression.LevelStreak() + 1);
    ReturnLife();
    _homecoming = _with.Pets.Collect();
    Promise(_with.Rewards.GetBaseReward(HasUnlockedZandorRewards()));
    _tasks.Start(_with.Preferences.SaveAtOnceAsync());
}

void LevelResult::CountReward()
{
    _with.Rewards.SetupRewardCalculator(_with.LoadedLevel.LevelData().Config->GetDifficultyFromTags());
    _with.Rewards.CollectBaseReward(HasUnlockedZandorRewards());
    Promise(_with.Rewards.GetCurrentReward());
}

void LevelResult::Promise(std::int32_t reward)
{
    Switcher::SwitcherSimulation& simulation = _with.Board.Simulation();
    const auto boosters = static_cast<std::int32_t>(simulation.EndSequence().GetAllBoostersLeft().size());
    if (!_with.Session.IsReplay)
        _with.Coins.Promise(reward + simulation.Moves().Amount() + boosters);
}

void LevelResult::ReportDuelProgress()
{
    const Switcher::LevelData& level = _with.LoadedLevel.LevelData();
    const Shared::Online::UserProfile& player = _with.Profiles.PlayerUserProfile();
    if (!_with.Plugins.ContainsPlugin(Shared::Online::EventId::Duel) ||
        !_with.Features.HasUnlocked(FeatureId::DuelEvent, false) || !Shared::HasValidPet(&player) ||
        level.Config->ZandorMode)
        return;
    _tasks.Start(_with.RpcHandler.WorldEventDuelService.Progress(
        {.numberOfMoves = _with.Board.Simulation().Moves().Amount(),
         .level = _with.Progression.CalculateCurrentLevel(),
         .progressContext = _with.Progression.IsInEndOfContent()
                                ? Shared::Online::ProgressContext::EndOfContent
                                : Shared::Online::ProgressContext::Normal,
         .lvGiud = level.LevelGuid,
         .lvVersion = level.Version,
         .petType = player.pet->type}));
}

// Endless lives may begin and end in the middle of a level.
void LevelResult::ReturnLife()
{
    if (_with.Context.HasInfiniteLife)
        return;
    _with.Lives.SetLife(_with.Lives.Life() + 1);
    _with.Meta.LivesChanged(_with.Lives.Life(), 1, "level_cleared");
}

std::int32_t LevelResult::PayOut()
{
    const Switcher::ISwitcherMoves& moves = _with.Board.Simulation().Moves();
    if (moves.HasMovesLeft()) // the player has skipped the rest
        _with.Rewards.AddItemsToCollected(CoinRewardCalculator::GameMovesToRewards(moves.Amount()));
    _with.Rewards.AddItemsToCollected(_with.Board.Simulation().EndSequence().GetAllBoostersLeft());
    _with.Rewards.LockInReward();
    const std::int32_t coins = _with.Rewards.GetCurrentReward();
    return _with.Session.IsReplay ? coins : _with.Coins.Pay(coins);
}

std::shared_ptr<Shared::GameToWorldContext> LevelResult::MakeContext(std::int32_t coins) const
{
    const Switcher::SwitcherStatCollector& statistics = _with.Board.Simulation().Statistics();
    auto context = std::make_shared<Shared::GameToWorldContext>();
    if (_with.Session.IsReplay)
        return context;
    context->Empty = false;
    context->CompletedLevel = true;
    context->MovesLeft = _with.Board.Simulation().Moves().AmountOnGameEnd();
    context->GatheredCurrencies = {{Consumable::Coin, coins}};
    for (const auto& [key, count] : statistics.CollectedItems)
        context->CollectedItems.push_back({key, count});
    context->BoostersCreated = statistics.BoostersCreated;
    context->BoosterMergeCreated = statistics.BoosterMergeCreated;
    context->SaveLureTarget = _with.Context.SaveLureTarget;
    if (HasUnlockedZandorRewards())
        context->CousinColor = Switcher::ZandorSimulationSettings::GetRewardColor(
            _with.LoadedLevel.LevelData().Config->PetModeType);
    else if (!_with.Context.CousinsAvailable.empty())
        context->CousinColor = *_with.Context.CousinsAvailable.begin();
    return context;
}

} // namespace Vorsk::Game
