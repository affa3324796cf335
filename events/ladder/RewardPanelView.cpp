/*
 * Plays the handing out of rewards, from the panel's entry to the flight of the icons.
 * RewardPanelContents sorts the amounts into chest and plain, Spawn creates hidden icons for them,
 * and cues in the animations call back to reveal them. A tap on fullButton then lets
 * DeliverRewards pass every icon on to IRewardFlights. The two item lists and _chestTier carry the
 * state between these steps, and delivery empties the lists for the next handout.
 */
#include "events/ladder/RewardPanelView.h"

#include "core/VorskHaptics.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "events/ladder/IRewardFlights.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/screen/WorldInputToggler.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;
using Audio::AudioEvents;
using Online::EventId;

namespace
{

constexpr float smallRewardSize = 1.25f;
constexpr float bigRewardSize = 2;
constexpr std::size_t longestRow = 3;

} // namespace

// Rewards of several things come in a chest. The best one is shown with what is in it; when several are as
// good, they share it with everything else.
RewardPanelContents::RewardPanelContents(const std::vector<Reward>& rewards, std::optional<EventId> event)
{
    const auto isChest = [](const Reward& reward) { return reward.CurrencyAmounts.size() > 1; };
    // Counts the chests that share the highest tier so far. Tiers 1, 3, 3 give 1, 1, 2, while 2,
    // 3, 1 end at 1, as the lower one is passed over.
    int best = 0;
    for (const Reward& reward : rewards)
        if (isChest(reward) && reward.Tier >= ChestTier)
        {
            best = reward.Tier == ChestTier ? best + 1 : 1;
            ChestTier = reward.Tier;
        }
    // With no chest among them, this event takes the tier of its last reward. This is the one way
    // for ChestTier to become MaxedOutTier, since the loop above never lowers it.
    if (best == 0 && event == EventId::Nurture && !rewards.empty())
        ChestTier = rewards.back().Tier;
    for (const Reward& reward : rewards)
    {
        // With a single best chest, only its own amounts go in: chests of tier 1 and 3 leave those
        // of tier 1 plain. Otherwise it is all or nothing, and everything goes in if there is a
        // tier of 0 or more.
        const bool isInChest = best == 1 ? isChest(reward) && reward.Tier == ChestTier : ChestTier >= 0;
        auto& amounts = isInChest ? InChest : Plain;
        amounts.insert(amounts.end(), reward.CurrencyAmounts.begin(), reward.CurrencyAmounts.end());
    }
}

void RewardPanelView::OnCreate()
{
    // The names have to match the cues in the animations, which drive the reveal and the hiding.
    _calls = {playableDirector->On("RewardPanelReady", [this] { RewardPanelReady(); }),
              chestOpenAnimation->On("OnChestOpen", [this](bool) { OnChestOpen(); }),
              animation->On("HideDone", [this](bool) { HideDone(); })};
}

Engine::Task<> RewardPanelView::StartGenericHandoutPanel(std::vector<Reward> rewards)
{
    return Run(HandOutAsync(std::move(rewards), {}));
}

Engine::Task<> RewardPanelView::StartEventHandoutPanel(std::vector<Reward> rewards, EventId eventId)
{
    return Run(HandOutAsync(std::move(rewards), eventId));
}

Engine::Task<> RewardPanelView::HandOutAsync(std::vector<Reward> rewards, std::optional<EventId> event)
{
    if (rewards.empty())
        co_return;
    // Clears what an earlier handout may have left active, before the panel itself is switched on
    // again.
    HideDone();
    Decorate(event);
    Spawn(RewardPanelContents(rewards, event));
    Owner().SetActive(true);
    co_await playableDirector->PlayAndWaitAsync(playableDirector->Timeline);
    co_await AwaitClick(*fullButton);
    // Without an event there are no counters to fly to, so the icons vanish on the spot.
    co_await DeliverRewards(!event);
}

void RewardPanelView::Decorate(std::optional<EventId> event)
{
    // An empty event equals no id, so then every decoration goes off and endlessOffer comes on.
    for (const auto& [id, decoration] : decorations)
        decoration->SetActive(id == event);
    endlessOffer->SetActive(!event);
}

void RewardPanelView::Spawn(const RewardPanelContents& contents)
{
    const std::size_t count = contents.InChest.size() + contents.Plain.size();
    const float scale = count < 2 ? bigRewardSize : smallRewardSize;
    const bool isRow = contents.InChest.empty() && count <= longestRow; // which places them
    // The counter runs on from the chest's items to the plain ones. Two items take points 1 and 2,
    // three take 0, 1 and 2, and any beyond the last point share it.
    std::size_t place = count == 2 ? 1 : 0; // the first is in the middle, the next two beside it
    const auto spawn = [&](const ConsumableAmount& amount, Engine::Object& parent)
    {
        auto& view = Stage().Instantiate(itemTemplate, parent).Get<RewardItemView>();
        _icons->CreateIcon(view, amount);
        view.Owner().LocalScale = {scale, scale, scale};
        if (!isRow)
            view.Owner().SetWorldPosition(
                availableSpawnPoints[std::min(place++, availableSpawnPoints.size() - 1)]
                    ->Owner()
                    .WorldPosition());
        // Hidden until its turn in the reveal; DeliverRewards switches on whatever is still hidden
        // by then.
        view.Owner().SetActive(false);
        return Item{view, amount};
    };
    for (const ConsumableAmount& amount : contents.InChest)
        _chestSpawnedItems.push_back(spawn(amount, *chestRewardContainer));
    Engine::Object& plain = contents.ChestTier == RewardPanelContents::MaxedOutTier ? *maxOutRewardItem
                            : isRow                                                 ? *layoutGroup
                                                                                    : *container;
    for (const ConsumableAmount& amount : contents.Plain)
        _spawnedItems.push_back(spawn(amount, plain));

    // Kept for RewardPanelReady, which the timeline calls later. Both -1 and MaxedOutTier are
    // below 0 and need no chest pictures.
    _chestTier = contents.ChestTier;
    if (_chestTier < 0)
        return;
    chestIcons[0]->Picture = _sprites->RequestRewardChestSprite(_chestTier, false);
    chestIcons[1]->Picture = _sprites->RequestRewardChestSpriteSmudge(_chestTier);
    chestIcons[2]->Picture = _sprites->RequestRewardChestSprite(_chestTier, true);
}

void RewardPanelView::RewardPanelReady()
{
    for (const Item& item : _spawnedItems)
        item.View->PlayAnimation(*_audioService);
    if (_chestTier >= 0)
        _audioService->PlayEvent(AudioEvents::RewardChestStart);
    chestOpenAnimation->Owner().SetActive(_chestTier >= 0);
    maxedOutOpenAnimation->Owner().SetActive(_chestTier == RewardPanelContents::MaxedOutTier);
}

void RewardPanelView::OnChestOpen()
{
    _haptics->MediumHaptic();
    // Held in _reveal so that a tap can end it halfway.
    _reveal.Start(ShowChestContent());
}

Engine::Task<> RewardPanelView::ShowChestContent()
{
    for (const Item& item : _chestSpawnedItems)
    {
        item.View->PlayAnimation(*_audioService);
        co_await Clock().DelayAsync(200ms);
    }
}

// What the player hasn't seen yet comes out now.
Engine::Task<> RewardPanelView::DeliverRewards(bool noTargets)
{
    // Has to come before the lists are emptied, because ShowChestContent walks through
    // _chestSpawnedItems and pauses between items.
    _reveal.End();
    animation->Play();
    std::vector<Engine::Ref<RewardItemView>> icons;
    std::vector<ConsumableAmount> amounts;
    // Taking the lists out leaves both empty, so the next handout doesn't deliver these icons
    // again.
    for (auto* items : {&_spawnedItems, &_chestSpawnedItems})
        for (const Item& item : std::exchange(*items, {}))
        {
            Engine::Object& icon = item.View->Owner();
            icon.SetActive(true);
            // Moves the icon out of the panel, which HideDone switches off while the icons are
            // still on their way. Its place on the screen stays the same.
            icon.SetParent(_effects->GetFrontCanvas(), Engine::Keep::World);
            Engine::PunchScale(icon, {0.3f, 0.3f, 0.3f}, 0.3f);
            // Both lists grow together, as RewardSequence matches icon and amount by index.
            icons.push_back(item.View);
            amounts.push_back(item.Amount);
        }
    // Lives until the coroutine ends, and so spans the pause and the whole flight.
    const DeferredAction lock = _toggler->DisableInput(StateLock::Reward);
    if (!noTargets)
        co_await Clock().DelayAsync(300ms);
    co_await _flights->RewardSequence(std::move(icons), std::move(amounts), noTargets, true);
}

// Runs before a handout as well as at the end of the closing animation, so it has to work on a
// panel that is already hidden.
void RewardPanelView::HideDone()
{
    chestOpenAnimation->Owner().SetActive(false);
    maxedOutOpenAnimation->Owner().SetActive(false);
    Owner().SetActive(false);
}

} // namespace Vorsk::Shared
