/*
 * Builds an event's ladder of rewards and brings it up to date whenever it is shown. Show wraps
 * ShowAsync, which fetches the rewards, creates the levels if there are none yet, fills the bar
 * texts and countdown, marks what has been reached, scrolls there and then waits for the popup to
 * be hidden. The spawned levels outlive a showing and are reused by the next. The field ids
 * decides the background, the tracking name and where the end time comes from.
 */
#include "events/ladder/RewardLadderView.h"

#include "analytics/events/Meta.h"
#include "engine/base/Record.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "engine/stage/interface/Layout.h"
#include "events/CollectEvents.h"
#include "events/OnlineEventManager.h"
#include "ui/controls/ButtonInteractionTracker.h"
#include "ui/lookups/LocalizationUtil.h"

#include <algorithm>
#include <string_view>

namespace Vorsk::Shared
{

using Online::EventId;

namespace
{

constexpr float chestSize = 225;
constexpr float scrollSeconds = 0.35f;

// Looks among the collect events first, then at the three events named here. Track calls this on
// opening, so showing the ladder with another id throws.
std::string_view GetRewardLadderTrackingIdentifier(EventId event)
{
    if (const CollectEvent* collected = FindCollectEvent(event))
        return collected->LadderName;
    switch (event)
    {
    case EventId::Duel:
        return Engine::EnumName(UIElementNames::DuelEventRewardLadder);
    case EventId::EndOfContent:
        return Engine::EnumName(UIElementNames::EndOfContentRewardLadder);
    case EventId::Nurture:
        return Engine::EnumName(UIElementNames::SaveEventRewardLadder);
    default:
        throw Engine::ArgumentOutOfRangeError("eventId", "There is no reward ladder for this event.");
    }
}

} // namespace

// With five levels, RewardLevel stays at 4 when the event is finished, and the added 1 gives 5 of
// 5.
std::int32_t ReachedLevels(const WorldEventState& state)
{
    return state.RewardLevel() + (state.Finished() ? 1 : 0);
}

void RewardLadderView::OnCreate()
{
    // Needs the icons from Construct, which therefore has to run before OnCreate.
    _chestContentTab->Initialise(*_icons);
    _clicks[0] = closeButton->AddListener([this] { Hide(); });
    _clicks[1] = infoButton->AddListener([this] { ShowInfo(); });
    _clicks[2] = scrollRect->DragStarted.Connect([this] { _chestContentTab->OnHide(); });
    // The remaining three buttons belong to the optional popup, so their connections stay empty
    // without it.
    if (!maxPopupView)
        return;
    _clicks[3] = maxPopupButton->AddListener([this] { maxPopupView->Show(); });
    _clicks[4] = maxPopupClose->AddListener([this] { maxPopupView->Hide(); });
    _clicks[5] = maxPopupOk->AddListener([this] { maxPopupView->Hide(); });
}

Engine::Task<> RewardLadderView::Show(WorldEventState state, WorldEvent worldEvent)
{
    return Run(ShowAsync(std::move(state), std::move(worldEvent)));
}

Engine::Task<> RewardLadderView::ShowAsync(WorldEventState state, WorldEvent worldEvent)
{
    const std::vector<Reward> rewards = _rewards->GetRewards(worldEvent.RewardStructure());
    // Runs on the first showing alone. Later ones restyle the same levels by index, which relies
    // on the event keeping its number of rewards.
    if (_spawnedContainers.empty())
        SetupRewardContainers(rewards);
    OnShow.Raise();
    Track("Opened");
    mainBarView->SetBarData(worldEvent, state, false, false);
    mainBarView->SetBarText(_texts->GetMetaString(
        "RewardLadder_Tier", {std::to_string(ReachedLevels(state)), std::to_string(rewards.size())}));
    topBarCountdownText->SetExpireDateTime(EndOf(state));
    SetupCollectEvent(state, rewards);
    co_await popup->ShowUntilHiddenAsync();
    // Reached however the popup was hidden, by the close button or from elsewhere. An open chest
    // tab is put away too, so that it isn't there at the next showing.
    Track("Closed");
    _chestContentTab->OnHide();
}

Engine::DateTime RewardLadderView::EndOf(const WorldEventState& state) const
{
    // A duel counts down to the end of the next available event, and the end of content to that of
    // its current instance. When the manager has neither, the state's own end is used.
    if (ids == EventId::Duel)
        if (const auto next = _onlineEvents->GetNextAvailableEvent(ids))
            return next->eventEndTime;
    if (ids == EventId::EndOfContent)
        if (const auto instance = _onlineEvents->Status(ids))
            return EndForPlayer(*instance);
    return state.EndForPlayer();
}

void RewardLadderView::SetupRewardContainers(const std::vector<Reward>& rewards)
{
    for (std::size_t index = 0; index < rewards.size(); ++index)
    {
        // Of five rewards, index 0 takes the bottom, 1 to 3 the middle and 4 the top. A single
        // reward takes the bottom.
        const auto& level = index == 0 ? bottomCon : index + 1 < rewards.size() ? midCon : topCon;
        auto& container = Stage().Instantiate(level, *contentRect).Get<RewardContainerView>();
        container.SetupBackground(ids);
        container.Initialise([this](const Reward& reward, Engine::Rect& rect)
                             { ShowRewardPopup(reward, rect); },
                             std::to_string(index + 1), rewards[index]);
        _spawnedContainers.emplace_back(container);
    }
}

void RewardLadderView::SetupCollectEvent(const WorldEventState& state, const std::vector<Reward>& rewards)
{
    const auto level = static_cast<std::size_t>(state.RewardLevel());
    const auto reachedCount = static_cast<std::size_t>(ReachedLevels(state));
    for (std::size_t index = 0; index < _spawnedContainers.size(); ++index)
    {
        RewardContainerView& container = *_spawnedContainers[index];
        const Reward& reward = rewards[index];
        // Indexes start at 0, so a count of 2 marks the levels labelled 1 and 2.
        const bool reached = index < reachedCount;
        if (reward.CurrencyAmounts.size() > 1)
        {
            if (reached)
                _icons->CreateChestOpen(*container.rewardItemView, reward.Tier);
            else
                _icons->CreateChest(*container.rewardItemView, reward.Tier);
            container.rewardItemView->SetBaseSize(chestSize);
        }
        else
            _icons->CreateIcon(*container.rewardItemView, reward.CurrencyAmounts.at(0));
        // In a duel the number and its coin make way once the level has been reached.
        if (ids == EventId::Duel)
            container.SetNumberState(!reached);
        container.SetLockState(!reached);
        container.SetHasReached(reached);
    }
    // The bar starts at the first level and ends at the last, so five levels have four gaps of
    // 0.25. At level 2 with 3 of 6 collected it fills (2 - 1 + 0.5) * 0.25 = 0.375. Before the
    // first level it stays empty.
    const float step = 1 / static_cast<float>(rewards.size() - 1);
    const float part = static_cast<float>(state.NumCollected()) / static_cast<float>(state.CurrentTarget());
    fillBar->FillAmount = level == 0 ? 0 : std::min(1.0f, (static_cast<float>(level) - 1 + part) * step);
    // Leaves the level before the latest one in view at the bottom: level 5 gives index 3,
    // labelled 4. The test comes first because the unsigned subtraction would wrap round below 2.
    ScrollRectSnapTo(level < 2 ? 0 : level - 2);
}

// The level comes to lie at the bottom.
void RewardLadderView::ScrollRectSnapTo(std::size_t level)
{
    // New levels change the height of the content, so the layout has to be done before anything is
    // measured.
    Engine::LayOutNow(Owner());
    const float hidden = scrollRect->Content->Height() - scrollRect->Owner().Get<Engine::Rect>().Height();
    const float below = static_cast<float>(level) / static_cast<float>(_spawnedContainers.size()) *
                        scrollRect->Content->Height();
    const float from = scrollRect->Position().y;
    // The position runs from 0 to 1 over the part that doesn't fit. With a content of 2000, a view
    // of 800 and ten levels, index 3 lies at 600 and gives 600 / 1200 = 0.5, while index 8 would
    // give 1.33 and stops at 1. When everything fits, it stays at 0 and nothing is divided.
    const float to = hidden > 0 ? std::min(1.0f, below / hidden) : 0;
    Engine::Tweens::Of(*this)
        .Add(*this, scrollSeconds,
             [this, from, to](float progress) {
                 scrollRect->SetPosition({0, from + (to - from) * progress});
             })
        .After(0.1f);
}

void RewardLadderView::ShowRewardPopup(const Reward& reward, Engine::Rect& rect)
{
    _tracking->UiInteraction("RewardItem", "Clicked");
    _chestContentTab->OnShow(reward, rect, false, false);
}

void RewardLadderView::ShowInfo()
{
    // Created at the first request and kept for the next.
    if (!_info)
        _info = Stage().Instantiate(infoView, Owner()).Get<LadderEventInfoView>();
    Start(_info->Show());
}

void RewardLadderView::Track(const char* interaction) const
{
    _tracking->UiInteraction(std::string(GetRewardLadderTrackingIdentifier(ids)), interaction);
}

} // namespace Vorsk::Shared
