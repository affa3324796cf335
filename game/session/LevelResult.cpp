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

LevelResult::LevelResult(const SessionState& session, SwitcherGameController& board,
                         const LoadedLevelContainer& loadedLevel, CoinRewardCalculator& rewards,
                         LevelTracking& tracking, Switcher::GameRoundStatistics& round,
                         const GamePluginManager& plugins, Shared::ILevelProgressionManager& progression,
                         const Shared::IFeatureUnlockManager& features, Shared::LevelCoins& coins,
                         Shared::LifeManager& lives, Shared::UserStatsManager& stats,
                         const Shared::IUserProfileManager& profiles, Shared::Online::IRPCHandler& rpcHandler,
                         Dorvik::Events::Meta& meta, Shared::PetCollector& pets,
                         const Shared::WorldToGameContext& context, Core::IKeyValueStore& preferences)
    : _session(session)
    , _board(board)
    , _loadedLevel(loadedLevel)
    , _rewards(rewards)
    , _tracking(tracking)
    , _round(round)
    , _plugins(plugins)
    , _progression(progression)
    , _features(features)
    , _coins(coins)
    , _lives(lives)
    , _stats(stats)
    , _profiles(profiles)
    , _rpcHandler(rpcHandler)
    , _meta(meta)
    , _pets(pets)
    , _context(context)
    , _preferences(preferences)
{
}

bool LevelResult::HasUnlockedZandorRewards() const
{
    return _loadedLevel.LevelData().Config->ZandorMode &&
           _features.HasUnlocked(FeatureId::NurtureEvent, false);
}

void LevelResult::RecordWin()
{
    if (_session.IsReplay)
        return;
    if (!_board.HasCheated())
        _round.LevelCleared(_board.Simulation().Moves().Amount());
    ReportDuelProgress();
    if (_progression.CurrentLevelAttempt() == 1)
        _stats.IncrementPlayerStat(Shared::Online::Statistic::FirstTry, 1);
    _tracking.TrackEndLevel(LevelEndReason::Cleared);
    _progression.CurrentLevelWin();
    if (_features.HasUnlocked(FeatureId::LevelStreak, false))
        _progression.SetLevelStreak(_progression.LevelStreak() + 1);
    ReturnLife();
    _homecoming = _pets.Collect();
    Promise(_rewards.GetBaseReward(HasUnlockedZandorRewards()));
    _tasks.Start(_preferences.SaveAtOnceAsync());
}

void LevelResult::CountReward()
{
    _rewards.SetupRewardCalculator(_loadedLevel.LevelData().Config->GetDifficultyFromTags());
    _rewards.CollectBaseReward(HasUnlockedZandorRewards());
    Promise(_rewards.GetCurrentReward());
}

void LevelResult::Promise(std::int32_t reward)
{
    Switcher::SwitcherSimulation& simulation = _board.Simulation();
    const auto boosters = static_cast<std::int32_t>(simulation.EndSequence().GetAllBoostersLeft().size());
    if (!_session.IsReplay)
        _coins.Promise(reward + simulation.Moves().Amount() + boosters);
}

void LevelResult::ReportDuelProgress()
{
    const Switcher::LevelData& level = _loadedLevel.LevelData();
    const Shared::Online::UserProfile& player = _profiles.PlayerUserProfile();
    if (!_plugins.ContainsPlugin(Shared::Online::EventId::Duel) ||
        !_features.HasUnlocked(FeatureId::DuelEvent, false) || !Shared::HasValidPet(&player) ||
        level.Config->ZandorMode)
        return;
    _tasks.Start(_rpcHandler.WorldEventDuelService.Progress(
        {.numberOfMoves = _board.Simulation().Moves().Amount(),
         .level = _progression.CalculateCurrentLevel(),
         .progressContext = _progression.IsInEndOfContent() ? Shared::Online::ProgressContext::EndOfContent
                                                            : Shared::Online::ProgressContext::Normal,
         .lvGiud = level.LevelGuid,
         .lvVersion = level.Version,
         .petType = player.pet->type}));
}

// Endless lives may begin and end in the middle of a level.
void LevelResult::ReturnLife()
{
    if (_context.HasInfiniteLife)
        return;
    _lives.SetLife(_lives.Life() + 1);
    _meta.LivesChanged(_lives.Life(), 1, "level_cleared");
}

std::int32_t LevelResult::PayOut()
{
    const Switcher::ISwitcherMoves& moves = _board.Simulation().Moves();
    if (moves.HasMovesLeft()) // the player has skipped the rest
        _rewards.AddItemsToCollected(CoinRewardCalculator::GameMovesToRewards(moves.Amount()));
    _rewards.AddItemsToCollected(_board.Simulation().EndSequence().GetAllBoostersLeft());
    _rewards.LockInReward();
    const std::int32_t coins = _rewards.GetCurrentReward();
    return _session.IsReplay ? coins : _coins.Pay(coins);
}

std::shared_ptr<Shared::GameToWorldContext> LevelResult::MakeContext(std::int32_t coins) const
{
    const Switcher::SwitcherStatCollector& statistics = _board.Simulation().Statistics();
    auto context = std::make_shared<Shared::GameToWorldContext>();
    if (_session.IsReplay)
        return context;
    context->Empty = false;
    context->CompletedLevel = true;
    context->MovesLeft = _board.Simulation().Moves().AmountOnGameEnd();
    context->GatheredCurrencies = {{Consumable::Coin, coins}};
    for (const auto& [key, count] : statistics.CollectedItems)
        context->CollectedItems.push_back({key, count});
    context->BoostersCreated = statistics.BoostersCreated;
    context->BoosterMergeCreated = statistics.BoosterMergeCreated;
    context->SaveLureTarget = _context.SaveLureTarget;
    if (HasUnlockedZandorRewards())
        context->CousinColor =
            Switcher::ZandorSimulationSettings::GetRewardColor(_loadedLevel.LevelData().Config->PetModeType);
    else if (!_context.CousinsAvailable.empty())
        context->CousinColor = *_context.CousinsAvailable.begin();
    return context;
}

} // namespace Vorsk::Game
