/*
 * Shows what a level has added to the live events: particles fly to an event's bar, and the bar
 * fills one reward level after another. QuickGameWonSequence spreads everything won over fitted
 * places and starts an EventSequence for each event that has a bar. In a stream of particles, the
 * first one to land starts UpdateEventBar, and EventSequence then waits for the bar to finish.
 * Most flights are started in _tasks, so they overlap instead of following one another.
 */
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Stage.h"
#include "events/ladder/EventBarView.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/screen/ExtensionMethods.h"
#include "ui/screen/UIUtils.h"
#include "world/effects/WorldEffectSequencer.h"

#include <algorithm>
#include <string>
#include <utility>

// What a level has brought for the live events.
namespace Vorsk::World
{

using Audio::AudioEvents;
using Shared::Online::EventId;
using Switcher::GridColor;

namespace
{

struct EventItem
{
    Shared::CanvasParticleType Particle;
    GridColor Text;
    bool IsHeard = false; // bursts out with a sound
};

EventItem ItemOf(EventId event)
{
    switch (event)
    {
    case EventId::HatOfPossibility:
        return {Shared::CanvasParticleType::GreenPiece, GridColor::Green, true};
    case EventId::BombBlast:
        return {Shared::CanvasParticleType::BombCollectItem, GridColor::Blue, true};
    case EventId::Duel:
        return {Shared::CanvasParticleType::DuelEventIconReward, GridColor::Yellow};
    case EventId::EndOfContent:
        return {Shared::CanvasParticleType::EndOfContentReward, GridColor::Yellow};
    case EventId::Nurture:
        return {Shared::CanvasParticleType::NurtureEventReward, GridColor::Blue};
    // These have no particle of their own and take the fallback below. Naming them instead of
    // writing a default lets the compiler warn when a new EventId is left out.
    case EventId::AgilityRace:
    case EventId::EnduranceRace:
    case EventId::DailyMissions:
    case EventId::PetPlaytime:
    case EventId::None:
        break;
    }
    return {Shared::CanvasParticleType::GreenPiece, GridColor::Yellow};
}

} // namespace

Engine::Task<> WorldEffectSequencer::EventSequence(EventGain gain)
{
    const EventItem item = ItemOf(gain.Event.Id());
    const Shared::CanvasMovingParticleData& effect = Effect(item.Particle);
    const Engine::Vec3f start = gain.Start.value_or(StartPosition());
    if (item.IsHeard)
        _with.Audio.PlayEvent(AudioEvents::CurrencySpawn);
    // Asks whether a size was given, not whether it is above zero: QuickGameWonSequence passes 0
    // and still gets its text.
    if (gain.TextSize)
        _tasks.Start(TextSequence(gain.Collected, *gain.TextSize, start, item.Text, gain.Multiplier, 0));
    BurstAtStart(effect, start);

    Engine::Rect& target = *gain.Bar.effectTargetRect;
    // Sends one particle and returns its task. The landing part runs later, so it keeps the target
    // as a Ref and owns its copy of land.
    const auto fly = [&](const std::string& text, float punch, std::function<void()> land)
    {
        return _with.CanvasEffects.SpawnAndMoveParticle(
            effect, start, target.Owner().WorldPosition(), text,
            [this, &effect, target = Engine::Ref(target), punch, land = std::move(land)]
            {
                Shared::BounceRect(target->Owner(), punch);
                BurstAtEnd(effect, target->Owner().WorldPosition());
                if (land)
                    land();
            },
            false);
    };
    // A single particle carries the whole amount as its text and is awaited here. The code below
    // is for streams only.
    if (!effect.StreamOfParticles)
    {
        co_await fly(Shared::WithThousandsApart(gain.Collected), 0.1f, {});
        co_return;
    }
    // One particle for every ten collected, but at least 1 and at most 8: 4 gives 1, 35 gives 3,
    // and 200 gives 8.
    const int count = std::clamp(gain.Collected / 10, 1, 8);
    for (int sent = 0; sent < count; ++sent)
    {
        // The first to land sets the bar in motion.
        _tasks.Start(fly("", 0.3f,
                         [this, bar = Engine::Ref(gain.Bar), event = gain.Event,
                          progress = sent == 0 ? gain.Update : std::nullopt]
                         {
                             _with.Haptics.LightHaptic();
                             // Only the first particle has progress, and only if gain.Update was
                             // set. Were it handed to the others too, several updates would move
                             // the same bar at once.
                             if (progress)
                                 _tasks.Start(UpdateEventBar(*bar, event, progress->PreviousRewardLevel,
                                                             progress->TotalCollected));
                         }));
        co_await WaitAsync(effect.timeBetweenSpawns);
    }
    // Gives the last particle time to land. Asking the bar straight away could come before a
    // landing has started its update.
    co_await WaitAsync(effect.movementData[0].movementDuration + 0.5f);
    co_await gain.Bar.AwaitUpdateEventBar();
}

Engine::Task<> WorldEffectSequencer::UpdateEventBar(Shared::EventBarView& progressView,
                                                    Shared::WorldEvent worldEvent,
                                                    std::int32_t prevRewardLevel, std::int32_t totalCollected)
{
    // Leaves before StartUpdateEventBar, so no FinishUpdateEventBar is owed.
    if (totalCollected < 1)
        co_return;
    // The bar may be destroyed during the waits below. The Ref can be tested for that, so it is
    // used from here on instead of progressView.
    const Engine::Ref<Shared::EventBarView> bar = progressView;
    bar->StartUpdateEventBar();
    // A bar that has jumped to its end stays there.
    const auto isOver = [&bar] { return !bar || bar->BlockUpdate(); };
    const std::vector<std::int32_t>& targets = worldEvent.Targets();
    const auto count = static_cast<std::int32_t>(targets.size());
    // Say the targets are 10 and 20, and NumCollectedAtRewardLevel gives 10 and then 5. The first
    // round fills 10 of 10, shows the second reward and sets the bar to 0 of 20; the second round
    // fills it to 5 and stops, as 5 is below 20.
    for (std::int32_t level = prevRewardLevel; level < count && !isOver(); ++level)
    {
        const std::int32_t target = targets[static_cast<std::size_t>(level)];
        const std::int32_t collected = worldEvent.NumCollectedAtRewardLevel(level, totalCollected);
        if (collected == 0)
            break;
        _with.Audio.PlayEvent(AudioEvents::ProgressFill);
        co_await bar->AnimateBarState(collected, target);
        // Stopped before the check below can leave the loop, or the sound would go on without the
        // bar moving.
        _with.Audio.StopEvent(AudioEvents::ProgressFill);
        if (collected < target || isOver())
            break;
        _with.Haptics.LightVibration();
        const bool isLast = level + 1 == count;
        // The last level has no next reward, so its own is shown again and the index stays in
        // range: with three levels, level 1 shows 2, and level 2 shows 2.
        const std::int32_t shown = isLast ? level : level + 1;
        co_await bar->UpdateBarReward(
            _with.Payouts.GetReward(worldEvent.RewardStructure()[static_cast<std::size_t>(shown)]), isLast);
        if (!isLast && !isOver())
            bar->SetBarState(0, targets[static_cast<std::size_t>(shown)]);
    }
    // Every way out of the loop comes through here, so a started update is finished as long as the
    // bar exists.
    if (bar)
        bar->FinishUpdateEventBar();
}

Engine::Task<> WorldEffectSequencer::QuickGameWonSequence(std::vector<Shared::Reward> rewards,
                                                          std::vector<EventSummary> activeEvents,
                                                          std::vector<Shared::ConsumableAmount> currencies)
{
    std::vector<Shared::ConsumableAmount> won;
    for (const Shared::Reward& reward : rewards)
        won.insert(won.end(), reward.CurrencyAmounts.begin(), reward.CurrencyAmounts.end());
    // Has to happen before the places are counted. It also makes it right to dereference Bar
    // below.
    std::erase_if(activeEvents, [](const EventSummary& event) { return !event.Bar; });
    std::erase_if(currencies, [](const Shared::ConsumableAmount& amount)
                  { return amount.Consumable != Shared::Consumable::Coin; });

    Shared::RewardSequenceFitter& places = _with.CanvasEffects.RewardSequenceFitter();
    // The sum must match the places taken below, where place runs on through all three loops. Two
    // rewards, one coin amount and one event make four places, 0 to 3.
    places.Setup(static_cast<int>(won.size() + currencies.size() + activeEvents.size()));
    int place = 0;
    for (const Shared::ConsumableAmount& amount : won)
        RewardSequenceSingleItem(places.GetPosition(place++), amount);
    for (const Shared::ConsumableAmount& coins : currencies)
        _tasks.Start(CoinSequence(coins.Amount, 1, places.GetPosition(place++), 0));
    for (const EventSummary& event : activeEvents)
    {
        _tasks.Start(EventSequence({.Event = event.Event,
                                    .Bar = *event.Bar,
                                    .Collected = event.Amount,
                                    .Start = places.GetPosition(place++),
                                    .TextSize = 0}));
        // No Update was passed above, so no landing particle fills this bar; it is put into its
        // final state at once.
        event.Bar->SetBarState(event.Event, event.State);
    }
    // A fixed time, not the end of the flights, which go on in _tasks if they take longer.
    co_await WaitAsync(1.75f);
}

} // namespace Vorsk::World
