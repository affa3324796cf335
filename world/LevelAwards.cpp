/*
 * Plays the gains of a won level into bars and counters that first stand as they did before the
 * win. InitBars sets that earlier state and then follows changes of progress and unlocks. The
 * award methods each animate one kind of gain, while QuickGameWonSequence hands the collected ones
 * to a single sequence. Event totals already hold the gain, so the old value is found by
 * subtraction; the feature bar instead asks for its state one level back. Animations that may
 * overlap run in _tasks.
 */
#include "world/LevelAwards.h"

#include "core/audio/AudioService.h"
#include "economy/GameToWorldContext.h"
#include "economy/ICurrencyInventory.h"
#include "engine/stage/Stage.h"
#include "events/CollectEvents.h"
#include "events/CollectionManager.h"
#include "events/WorldEventManager.h"
#include "events/ladder/EventBarView.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/screens/EventBars.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/MetaTopAreaView.h"
#include "world/screens/WorldUIController.h"
#include "world/unlocks/ForeshadowBarView.h"
#include "world/unlocks/ForeshadowManager.h"
#include "world/yard/IEventIcons.h"

#include <chrono>
#include <optional>
#include <utility>
#include <vector>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::CanvasParticleRenderOrder;
using Shared::CanvasParticleType;
using Shared::Consumable;
using Shared::FeatureId;
using Shared::GameToWorldContext;
using Shared::Online::EventId;

namespace
{

constexpr float numberSize = 100;
constexpr int firstLevelWithCoins = 3; // the first visit is about the pet, and hides the counter

} // namespace

void LevelAwards::InitBars(bool delayOneLevel)
{
    InitForeshadowData(delayOneLevel);
    _with.Bars.InitEventData(delayOneLevel);
    // The server may know that the player is further than this device does, or have new levels.
    _progressed = _with.Progression.OnLevelProgressionUpdated.Connect(
        [this, known = _with.Progression.CurrentLevel()]() mutable
        {
            const std::int32_t level = _with.Progression.CurrentLevel();
            // The signal may come without a new level. A redraw would then replace the earlier
            // state that the bar has to keep until its token lands. The lambda is mutable because
            // it remembers the last level from one call to the next.
            if (std::exchange(known, level) != level)
                InitForeshadowData(false);
        });
    _released = _with.Features.OnUnlocksUpdated.Connect([this] { InitForeshadowData(false); });
}

void LevelAwards::InitForeshadowData(bool delayOneLevel)
{
    _with.ForeshadowBar.SetFeature(_with.Foreshadow.CalculateCurrentFeature(delayOneLevel));
}

Engine::Task<> LevelAwards::AwardPetToken(const GameToWorldContext& context)
{
    // For a completed level this asks for the state before the win, which is what the bar shows;
    // FillForeshadowBarAsync adds the 1. With 3 of 5 before, the bar runs to 4 of 5.
    const auto next = _with.Foreshadow.CalculateCurrentFeature(context.CompletedLevel);
    if (!next || context.EndOfContent)
        co_return;
    const Engine::Task<> token = _with.Effects.TokenSequence(_with.ForeshadowBar.IconRect());
    co_await token.WhenDone(); // the bar fills also when something goes wrong on the way
    // Runs beside the unlock below, and may outlast this method when the feature is not complete
    // yet. So it gets its own copy of the data and no reference to next.
    _tasks.Start(FillForeshadowBarAsync(*next));
    if (!next->IsComplete)
        co_return;
    co_await _with.Stage.Clock.DelayAsync(350ms);
    _with.ForeshadowBar.TriggerCompleteEffect();
    co_await _with.Effects.ForeshadowUnlockSequence(next->FeatureId, _with.ForeshadowBar);
    _with.Bars.ShowEventIconOnFeatureUnlock(next->FeatureId);
    co_await _with.Stage.Clock.DelayAsync(1s);
    _with.Effects.SpawnParticleOnElement(CanvasParticleType::MetaBarFillComplete,
                                         _with.ForeshadowBar.IconRect().Owner().WorldPosition(),
                                         CanvasParticleRenderOrder::Front, CanvasParticleRenderOrder::Back);
    if (next->FeatureId != FeatureId::EndOfContent) // what would open later has no levels yet
        InitForeshadowData(false);
}

Engine::Task<> LevelAwards::FillForeshadowBarAsync(ForeshadowData next)
{
    _with.Audio.PlayEvent(Audio::AudioEvents::BarFill);
    co_await _with.ForeshadowBar.AnimateBarState(next.CurrentProgress + 1, next.MaxProgress);
    _with.Audio.StopEvent(Audio::AudioEvents::BarFill);
    // A complete bar stays full here: AwardPetToken moves it on to the next feature, after the
    // unlock has played. A refresh at this point could swap the icon in the middle of that.
    if (!next.IsComplete)
        InitForeshadowData(false); // the server may have moved the last level meanwhile
}

Engine::Task<> LevelAwards::VisualiseCollectEvent(const GameToWorldContext& context,
                                                  const Engine::Completion<>& skip)
{
    // A skip counts only on entry: once the first event has set off, the others follow.
    if (skip.IsDone() || !_with.Features.HasUnlocked(FeatureId::CollectEvent, false))
        co_return;
    for (const Shared::CollectEvent& collected : Shared::CollectEvents())
    {
        const EventId id = collected.Id;
        const std::int32_t gain = _with.Collection.GainOf(id);
        Shared::EventBarView* bar = _with.Views.QueryEventView(id);
        // Goes on without the delay below, so events that have nothing to show cost no time.
        if (gain <= 0 || !bar)
            continue;
        const Shared::WorldEvent event = *_with.Events.GetWorldEvent(id);
        const std::int32_t total = _with.Events.GetWorldEventState(id)->TotalCollected();
        // Started and not awaited, so the next event sets off after 1.25 seconds even if this one
        // still runs. With a gain of 6, a multiplier of 2 and a total of 20, it gets 3 collected,
        // times 2, and the reward level that belongs to 14.
        _tasks.Start(_with.Effects.EventSequence(
            {.Event = event,
             .Bar = *bar,
             .Collected = gain / context.Multiplier,
             .Multiplier = context.Multiplier,
             .TextSize = numberSize,
             .Update = {{.PreviousRewardLevel = event.CalculateRewardLevel(total - gain),
                         .TotalCollected = total}}}));
        co_await _with.Stage.Clock.DelayAsync(1250ms);
    }
}

Engine::Task<> LevelAwards::VisualiseCoins(const GameToWorldContext& context,
                                           const Engine::Completion<>& skip)
{
    const auto coins = context.GatheredCurrencies.find(Consumable::Coin);
    if (coins == context.GatheredCurrencies.end())
        co_return;
    // Too early for a flight of coins, but the label still takes the new amount, so that it is
    // right when the counter appears.
    if (_with.Progression.CurrentLevel() < firstLevelWithCoins)
        co_return _with.TopArea.UpdateCoinLabel(_with.Inventory.Amount(Consumable::Coin));
    if (!skip.IsDone())
    {
        _with.Audio.PlayEvent(Audio::AudioEvents::CurrencySpawn);
        co_return co_await _with.Effects.CoinSequence(coins->second, context.Multiplier, {}, numberSize);
    }
    // After a skip the label jumps to the full amount, and a burst on the icon stands in for the
    // flight.
    _with.TopArea.UpdateCoinLabel(_with.Inventory.Amount(Consumable::Coin));
    _with.Effects.SpawnParticleOnElement(CanvasParticleType::MetaBarFillComplete,
                                         _with.TopAreaView.Coins->iconRect->Owner().WorldPosition(),
                                         CanvasParticleRenderOrder::Front, CanvasParticleRenderOrder::Back);
}

// Not a coroutine itself: the gains are gathered and the rewards cleared during the call, before
// anybody awaits the returned task.
Engine::Task<> LevelAwards::QuickGameWonSequence()
{
    std::vector<Shared::Reward> rewards;
    for (const auto& [event, reached] : _with.Collection.Rewards())
        rewards.insert(rewards.end(), reached.begin(), reached.end());
    _with.Collection.Rewards().clear(); // or the next popup would show them again
    std::vector<WorldEffectSequencer::EventSummary> events;
    for (const auto& [id, amount] : _with.Collection.EventGains)
    {
        const auto event = _with.Events.GetWorldEvent(id);
        const auto state = _with.Events.GetWorldEventState(id);
        if (amount <= 0 || !event || !state)
            continue;
        // The end of content has its view among the event icons, not among the event views that
        // the other ids are looked up in.
        Shared::BaseEventIconView* bar = id == EventId::EndOfContent
                                             ? _with.EventIcons.GetEventIconView(FeatureId::EndOfContent)
                                             : _with.Views.QueryEventView(id);
        // The cast gives null for a view that is no EventBarView, and for no view at all. The
        // event stays in the summary either way, so its bar may be null.
        events.push_back({*event, *state, dynamic_cast<Shared::EventBarView*>(bar), amount});
    }
    return _with.Effects.QuickGameWonSequence(std::move(rewards), std::move(events),
                                              _with.Collection.GatheredCurrencies());
}

} // namespace Vorsk::World
