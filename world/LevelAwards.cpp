#include "world/LevelAwards.h"

#include "core/audio/AudioService.h"
#include "economy/GameToWorldContext.h"
#include "economy/ICurrencyInventory.h"
#include "engine/stage/Stage.h"
#include "events/CollectionManager.h"
#include "events/EventIdExtensions.h"
#include "events/WorldEventManager.h"
#include "events/ladder/EventBarView.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/MetaTopAreaView.h"
#include "world/screens/WorldUIController.h"
#include "world/unlocks/ForeshadowBarView.h"
#include "world/unlocks/ForeshadowManager.h"
#include "world/yard/HomeScreenController.h"

#include <chrono>
#include <optional>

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

constexpr EventId collectEvents[] = {EventId::HatOfPossibility, EventId::BombBlast}; // they share a bar
constexpr float numberSize = 100;
constexpr int firstLevelWithCoins = 3;

} // namespace

void LevelAwards::InitForeshadowData(bool delayOneLevel)
{
    if (const auto next = _with.Foreshadow.CalculateCurrentFeature(delayOneLevel))
    {
        _with.ForeshadowBar.SetBarState(next->CurrentProgress, next->MaxProgress);
        _with.ForeshadowBar.SetBarReward(next->FeatureId);
    }
}

void LevelAwards::InitEventData(bool delayOneLevel)
{
    for (const Shared::EventParticipation& participation : _with.Events.GetParticipation())
    {
        const EventId id = participation.WorldEventId;
        Shared::EventBarView* bar = _with.Views.QueryEventView(id);
        const auto event = _with.Events.GetWorldEvent(id);
        if (!bar || !event)
            continue;
        if (!_with.Features.HasUnlocked(Shared::ToFeatureId(id), delayOneLevel))
        {
            _tasks.Start(bar->Hide(false));
            continue;
        }
        const auto state = Shared::WorldEventState(participation, *event).Before(GainOf(id));
        bar->SetBarData(*event, state, true, false);
        if (!state.Finished())
            bar->SetExpiration(state.End());
        const bool isOver = id != EventId::Nurture && state.Finished();
        _tasks.Start(isOver ? bar->Hide(false) : bar->Show(true));
    }
}

Engine::Task<> LevelAwards::AwardPetToken(const GameToWorldContext& context)
{
    const auto next = _with.Foreshadow.CalculateCurrentFeature(context.CompletedLevel);
    if (!next || context.EndOfContent)
        co_return;
    const Engine::Task<> token = _with.Effects.TokenSequence(_with.ForeshadowBar.IconRect());
    co_await token.WhenDone(); // the bar fills also when something goes wrong on the way
    _tasks.Start(FillForeshadowBarAsync(next->CurrentProgress + 1, next->MaxProgress));
    if (!next->IsComplete)
        co_return;
    co_await _with.Stage.Clock.DelayAsync(350ms);
    _with.ForeshadowBar.TriggerCompleteEffect();
    co_await _with.Effects.ForeshadowUnlockSequence(next->FeatureId, _with.ForeshadowBar);
    _with.Home.ShowEventIconOnFeatureUnlock(next->FeatureId);
    co_await _with.Stage.Clock.DelayAsync(1s);
    _with.Effects.SpawnParticleOnElement(CanvasParticleType::MetaBarFillComplete,
                                         _with.ForeshadowBar.IconRect().Owner().WorldPosition(),
                                         CanvasParticleRenderOrder::Front, CanvasParticleRenderOrder::Back);
    if (next->FeatureId != FeatureId::EndOfContent)
        InitForeshadowData(false);
}

Engine::Task<> LevelAwards::FillForeshadowBarAsync(int progress, int maxProgress)
{
    _with.Audio.PlayEvent(Audio::AudioEvents::BarFill);
    co_await _with.ForeshadowBar.AnimateBarState(progress, maxProgress);
    _with.Audio.StopEvent(Audio::AudioEvents::BarFill);
}

Engine::Task<> LevelAwards::VisualiseCollectEvent(const GameToWorldContext& context,
                                                  const Engine::Completion<>& skip)
{
    if (skip.IsDone() || !_with.Features.HasUnlocked(FeatureId::CollectEvent, false))
        co_return;
    for (const EventId id : collectEvents)
    {
        const std::int32_t gain = GainOf(id);
        Shared::EventBarView* bar = _with.Views.QueryEventView(id);
        if (gain <= 0 || !bar)
            continue;
        const Shared::WorldEvent event = *_with.Events.GetWorldEvent(id);
        const std::int32_t total = _with.Events.GetWorldEventState(id)->TotalCollected();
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
    if (_with.Progression.CurrentLevel() < firstLevelWithCoins)
        co_return _with.TopArea.UpdateCoinLabel(_with.Inventory.Amount(Consumable::Coin));
    if (!skip.IsDone())
    {
        _with.Audio.PlayEvent(Audio::AudioEvents::CurrencySpawn);
        co_return co_await _with.Effects.CoinSequence(coins->second, context.Multiplier, {}, numberSize);
    }
    _with.TopArea.UpdateCoinLabel(_with.Inventory.Amount(Consumable::Coin));
    _with.Effects.SpawnParticleOnElement(CanvasParticleType::MetaBarFillComplete,
                                         _with.TopAreaView.Coins->iconRect->Owner().WorldPosition(),
                                         CanvasParticleRenderOrder::Front, CanvasParticleRenderOrder::Back);
}

std::int32_t LevelAwards::GainOf(EventId event) const
{
    const auto gain = _with.Collection.EventGains.find(event);
    return gain == _with.Collection.EventGains.end() ? 0 : gain->second;
}

} // namespace Vorsk::World
