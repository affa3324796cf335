#include "game/session/LevelResult.h"

#include "analytics/GameRoundStatistics.h"
#include "analytics/events/Meta.h"
#include "core/KeyValueStore.h"
#include "economy/CoinRewardCalculator.h"
#include "economy/CurrentMultiplier.h"
#include "economy/LifeManager.h"
#include "economy/WorldToGameContext.h"
#include "events/DuelEventManager.h"
#include "events/LevelContests.h"
#include "game/SwitcherGameController.h"
#include "game/session/GamePluginManager.h"
#include "game/session/LevelTracking.h"
#include "game/session/SessionState.h"
#include "game/views/LoadedLevelContainer.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "people/UserStatsManager.h"
#include "switcher/petboard/ZandorSimulationSettings.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <algorithm>
#include <vector>

namespace Vorsk::Game
{

using Shared::Consumable;
using Shared::FeatureId;
using Shared::GameToWorldContext;
using Switcher::GridItemType;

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
    _with.Progression.CurrentLevelWin(); // from here on the next level is the current one
    if (_with.Features.HasUnlocked(FeatureId::LevelStreak, false))
        _with.Progression.SetLevelStreak(_with.Progression.LevelStreak() + 1);
    ReturnLife();
    _with.Won.Data() = MakeRecord();
    Promise(_with.CoinReward.GetBaseReward(HasUnlockedZandorRewards()));
    _tasks.Start(_with.Preferences.SaveAtOnceAsync());
    _with.Contests.FinishRaces();
}

void LevelResult::CountReward()
{
    _with.CoinReward.SetupRewardCalculator(_with.LoadedLevel.LevelData().Config->GetDifficultyFromTags());
    _with.CoinReward.CollectBaseReward(HasUnlockedZandorRewards());
    Promise(_with.CoinReward.GetCurrentReward());
}

// Whoever closes the game before it is over gets no less than the rest is worth.
void LevelResult::Promise(std::int32_t reward)
{
    Switcher::SwitcherSimulation& simulation = _with.Board.Simulation();
    const auto boosters = static_cast<std::int32_t>(simulation.EndSequence().GetAllBoostersLeft().size());
    Record(reward + simulation.Moves().Amount() + boosters);
}

std::int32_t LevelResult::Record(std::int32_t coins)
{
    GameToWorldContext& won = _with.Won.Data();
    if (_with.Session.IsReplay || won.Empty) // another player has signed in
        return coins;
    std::int32_t& promised = won.GatheredCurrencies[Consumable::Coin];
    promised = std::max(promised, coins);
    Switcher::SwitcherSimulation& simulation = _with.Board.Simulation();
    Switcher::SwitcherStatCollector statistics = simulation.Statistics();
    // Whoever skips the end gets what would still have gone off.
    const std::vector<GridItemType> moves =
        CoinRewardCalculator::GameMovesToRewards(simulation.Moves().Amount());
    for (const auto& coming : {moves, simulation.EndSequence().Arriving()})
        for (const GridItemType powerUp : coming)
            statistics.BoosterCreated(powerUp);
    for (const auto& left : {moves, simulation.EndSequence().GetAllBoostersLeft()})
        for (const GridItemType powerUp : left)
            statistics.CollectItem(powerUp, Switcher::GridColor::None);
    won.CollectedItems.clear();
    for (const auto& [item, count] : statistics.CollectedItems)
        won.CollectedItems.push_back({item, count});
    won.BoostersCreated = statistics.BoostersCreated;
    won.BoosterMergeCreated = statistics.BoosterMergeCreated;
    _with.Won.Save();
    return promised;
}

GameToWorldContext LevelResult::MakeRecord() const
{
    const Switcher::LevelConfigData& level = *_with.LoadedLevel.LevelData().Config;
    const std::int32_t moves = _with.Board.Simulation().Moves().Amount();
    const auto& cousins = _with.Context.CousinsAvailable;
    return {.Empty = false,
            .CompletedLevel = true,
            .EndOfContent = _with.Context.EndOfContent,
            .MovesLeft = moves,
            .Multiplier = std::max(
                _with.Context.PromisedMultiplier,
                Shared::CurrentMultiplier(1, Shared::HasValidPet(&_with.Profiles.PlayerUserProfile()),
                                          _with.Progression, _with.Features, _with.Inventory)),
            // The context may still tell of the pet of an earlier level.
            .SaveLureTarget = level.ZandorMode ? _with.Context.SaveLureTarget : std::nullopt,
            .PetModeType = level.PetModeType,
            .CousinColor = HasUnlockedZandorRewards()
                               ? Switcher::ZandorSimulationSettings::GetRewardColor(level.PetModeType)
                           : cousins.empty() ? Switcher::GridColor::None
                                             : *cousins.begin(),
            .WonDuel = _with.Duels.TryWinDuel(moves)};
}

void LevelResult::ReportDuelProgress()
{
    const Switcher::LevelData& level = _with.LoadedLevel.LevelData();
    const Shared::Online::UserProfile& player = _with.Profiles.PlayerUserProfile();
    if (!_with.Plugins.ContainsPlugin(Shared::Online::EventId::Duel) ||
        !_with.Features.HasUnlocked(FeatureId::DuelEvent, false) || !Shared::HasValidPet(&player) ||
        level.Config->ZandorMode)
        return;
    _with.Duels.ReportProgress({.numberOfMoves = _with.Board.Simulation().Moves().Amount(),
                                .level = _with.Progression.CalculateCurrentLevel(),
                                .progressContext = _with.Progression.IsInEndOfContent()
                                                       ? Shared::Online::ProgressContext::EndOfContent
                                                       : Shared::Online::ProgressContext::Normal,
                                .lvGiud = level.LevelGuid,
                                .lvVersion = level.Version,
                                .petType = player.pet->type});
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
        _with.CoinReward.AddItemsToCollected(CoinRewardCalculator::GameMovesToRewards(moves.Amount()));
    _with.CoinReward.AddItemsToCollected(_with.Board.Simulation().EndSequence().GetAllBoostersLeft());
    _with.CoinReward.LockInReward();
    return Record(_with.CoinReward.GetCurrentReward());
}

} // namespace Vorsk::Game
