/*
 * Shows the standings of a round in a popup and keeps them current while it is open. ShowAsync
 * resets what an earlier showing left, starts the building of the list and waits until the popup
 * is hidden. BuildAsync and UpdateAsync both fetch the profiles first and then call Fill, which
 * makes the rows, the second copy of the player's own row and the podium. Fill only adds, so Clear
 * has to run before it. Whatever runs beside the popup belongs to _building, which Update and the
 * end of ShowAsync both end.
 */
#include "events/show/EndOfContentLeaderboardView.h"

#include "analytics/events/Meta.h"
#include "core/DateTimeProvider.h"
#include "core/Debug.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "events/OnlineEventManager.h"
#include "events/WorldEventManager.h"
#include "events/ladder/EventPopups.h"
#include "events/ladder/RewardLadderView.h"
#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "people/avatars/AvatarFactory.h"
#include "people/cards/IPlayerCards.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/screen/UIUtils.h"

#include <algorithm>
#include <chrono>
#include <string>
#include <utility>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;
using Online::EventId;

namespace
{

constexpr float chestSize = 180;
// Both the length of each row's slide and a part of the wait at the end of SlideInAsync.
constexpr float slideSeconds = 0.35f;
constexpr float footerHeight = 300;
// How many rows at the end of the list may look sad.
constexpr std::size_t lastOnes = 3;

// Indexed by the place on the podium once the round is over, so it needs an entry for each of
// topContainers.
constexpr AvatarViewAnimation winners[] = {AvatarViewAnimation::Greed, AvatarViewAnimation::Confetti,
                                           AvatarViewAnimation::Confetti};
// While the round still runs, each one on the podium gets one of these by chance.
constexpr AvatarViewAnimation leaders[] = {AvatarViewAnimation::ThumbsUp, AvatarViewAnimation::Peace};
constexpr AvatarViewAnimation losers[] = {AvatarViewAnimation::Sad1, AvatarViewAnimation::CryRiver};

// How many places win something: an index below this number has a prize, and so has a place
// counted from 1 up to and including it.
std::size_t PrizeCount()
{
    return RewardStructure::EndOfContentLeaderboardReward().size();
}

} // namespace

void EndOfContentLeaderboardView::OnCreate()
{
    // The tab needs the icons before a chest is first tapped.
    chestContentTab->Initialise(_with->RewardIcons);
    // The order is of no importance, but the number must fit the array _clicks. Dragging the list
    // closes the chest tab, as the chest it was opened for moves away.
    _clicks = {closeButton->AddListener([this] { Hide(); }),
               claimButton->AddListener([this] { Hide(); }),
               infoButton->AddListener([this] { ShowInfo(); }),
               mainBarView->OnClicked.Connect([this] { Start(OpenRewardLadder()); }),
               _with->Cards.OnNewRevengeTarget.Connect([this] { Hide(); }), // the player's list opens
               layoutGroup->Owner().Parent()->Get<Engine::ScrollView>().DragStarted.Connect(
                   [this] { chestContentTab->OnHide(); })};
}

// The third argument isn't used: this leaderboard has no social boosters, and DidUseSocialBoosters
// answers false.
Engine::Task<EventExitType> EndOfContentLeaderboardView::Show(Round state, bool firstShow, bool)
{
    return Run(ShowAsync(std::move(state), firstShow));
}

Engine::Task<EventExitType> EndOfContentLeaderboardView::ShowAsync(Round round, bool isFirstTime)
{
    _with->Tracking.UiInteraction("EndOfContentLeaderboardPopup", "Opened");
    // Once the round is over, the close and info buttons go, and the claim button in the footer is
    // there to leave by.
    const bool isOver = DoseEventNeedCleanup(round, _with->Dates.UtcNow());
    closeButton->Owner().SetActive(!isOver);
    infoButton->Owner().SetActive(!isOver);
    // The footer and the room made for it may be left from the last showing; ShowFooterAsync
    // brings them back if they are needed.
    eventEndedFooter->SetActive(false);
    rewardPanel->SetOffsetMin({});
    topBarCountdown->SetExpireDateTime(EndForPlayer(round));
    ShowPoints();
    Clear();
    _round = round;
    // Not awaited: the popup opens without waiting for the profiles, and the rows follow when
    // these are there.
    _building.Start(BuildAsync(round));
    // A round that is over takes precedence over a first showing. If neither holds, there is no
    // footer.
    if (isOver)
        _building.Start(ShowFooterAsync({.Key = "Name_FinishedBottom"},
                                        HasWonPrize(round) ? claimFooterText : continueFooterText));
    else if (isFirstTime)
        _building.Start(ShowFooterAsync({.Table = "Meta", .Key = "CommonEvent_FooterHeader_Begin"},
                                        {.Table = "Meta", .Key = "CommonEvent_Start"}));
    // On his card, which opens above the list.
    const Engine::Connection playerChanged =
        _with->Profiles.OnPlayerChanged.Connect([this](const Online::UserProfile&) { Update(_round); });
    // Hide ends this wait, whether it comes from a button, a new revenge target or the owner of
    // the view.
    co_await popup->ShowUntilHiddenAsync();
    // Otherwise a late answer with profiles or a waiting animation would go on behind the closed
    // popup.
    _building.End();
    chestContentTab->OnHide();
    _with->Tracking.UiInteraction("EndOfContentLeaderboardPopup", "Closed");
    // After the first showing the caller is told to go on to the play popup.
    co_return isFirstTime ? EventExitType::TriggerPlayPopup : EventExitType::None;
}

void EndOfContentLeaderboardView::ShowPoints()
{
    const auto event = _with->Events.GetWorldEvent(EventId::EndOfContent);
    const auto state = _with->Events.GetWorldEventState(EventId::EndOfContent);
    // Without the event or its state the bar keeps what it showed before.
    if (!event || !state)
        return;
    mainBarView->SetBarData(*event, *state, false, false);
    // Levels reached, then levels in all: 3 of 10 gives the arguments "3" and "10".
    mainBarView->SetBarText(
        _with->Texts.GetMetaString("RewardLadder_Tier", {std::to_string(ReachedLevels(*state)),
                                                         std::to_string(event->RewardStructure().size())}));
}

void EndOfContentLeaderboardView::Clear()
{
    for (const auto& row : _rows)
        row->Owner().Destroy();
    _rows.clear();
    layoutGroup->SetEnabled(true); // who closes it early cuts the rows' slide short
    if (_stickyRow)
        _stickyRow->Owner().Destroy();
    // Only the avatars are children of these; the frames and buttons of the podium stay and are
    // set up anew by FillPodium.
    for (const auto& place : topContainers)
        place->DestroyChildren();
    // The podium's buttons outlive the rows. If their old connections stayed, each Fill would add
    // one more listener to them.
    _cardClicks.clear();
}

Engine::Task<> EndOfContentLeaderboardView::BuildAsync(Round round)
{
    // The profiles must be there before the first row is made, since Fill looks up each player in
    // them.
    Fill(round, co_await SetupLeaderboard(round.items, _with->Profiles));
    co_await SlideInAsync();
    // Fill sets the sticky row only when it meets the local player among the entries.
    if (!_stickyRow)
        Debug::LogError("You are not a part of this leaderboard!");
}

// Also called with _round itself when a profile changes. The argument is a copy, so moving it back
// into _round does no harm.
void EndOfContentLeaderboardView::Update(Round state)
{
    _round = std::move(state);
    // A build that still waits for its profiles must not fill the list with an older round after
    // this one.
    _building.End();
    _building.Start(UpdateAsync(_round));
}

// The list stays where he has scrolled it.
Engine::Task<> EndOfContentLeaderboardView::UpdateAsync(Round round)
{
    // The old rows stay in view during this wait, so the list doesn't go blank.
    const RacerProfiles profiles = co_await SetupLeaderboard(round.items, _with->Profiles);
    // Clear destroys the rows and their buttons, which mustn't happen under a finger.
    co_await UntilNobodyTouches(Stage());
    Clear();
    Fill(round, profiles);
    // There is no slide here, so the new rows have to be in their places at once.
    Engine::LayOutNow(layoutGroup->Owner());
}

void EndOfContentLeaderboardView::Fill(const Round& round, const RacerProfiles& profiles)
{
    const std::int64_t player = _with->Profiles.LocalUserId();
    for (std::size_t index = 0; index < round.items.size(); ++index)
    {
        const Online::LeaderboardEntry& entry = round.items[index];
        // Each entry of the round must have its profile here.
        const Online::UserProfile& profile = profiles.at(entry.userId);
        const bool isOwn = entry.userId == player;
        _rows.emplace_back(AddRow(layoutGroup->Owner(), index, entry, profile));
        if (isOwn)
        {
            // The player's own row exists twice, once in the list and once at the edge.
            // OnLateUpdate compares the first with the edge to show or hide the second.
            _ownRow = _rows.back();
            _stickyRow = AddRow(*hoverParent, index, entry, profile);
        }
        // Who has just missed a prize himself may still smile.
        if (index < PrizeCount() + (isOwn ? 1 : 0) || index + lastOnes < round.items.size())
            continue;
        // Only rows without a prize among the last three get here. With 10 prizes and 20 players
        // these are the indices 17 to 19; with 12 players 10 and 11, though not 10 if it is the
        // player's own. The mood is picked once, so both copies of the own row show the same.
        const AvatarViewAnimation mood = losers[PickIndex(_with->Random, std::size(losers))];
        _building.Start(BeSadAsync(*_rows.back(), mood));
        if (isOwn)
            _building.Start(BeSadAsync(*_stickyRow, mood));
    }
    FillPodium(round, profiles);
}

bool EndOfContentLeaderboardView::HasWonPrize(const Round& round) const
{
    const std::int64_t place = PlaceOf(round, _with->Profiles.LocalUserId());
    // PlaceOf counts from 1 here, and a place of 0 or less wins nothing. The comparison is between
    // a signed and an unsigned number, hence cmp_less_equal.
    return place > 0 && std::cmp_less_equal(place, PrizeCount());
}

LeaderboardItemView& EndOfContentLeaderboardView::AddRow(Engine::Object& parent, std::size_t index,
                                                         const Online::LeaderboardEntry& entry,
                                                         const Online::UserProfile& profile)
{
    auto& row = Stage().Instantiate(leaderboardItemView, parent).Get<LeaderboardItemView>();
    row.Setup(static_cast<int>(index), profile, entry.score);
    // The lambda keeps its own copy of the profile, because the map it comes from is gone when the
    // build ends, long before a tap.
    _cardClicks.push_back(row.avatarFaceButton->AddListener([this, profile] { _with->Cards.Show(profile); }));
    ShowPrize(row, index);
    return row;
}

void EndOfContentLeaderboardView::ShowPrize(LeaderboardItemView& row, std::size_t index)
{
    row.rewardItemView->Owner().SetActive(index < PrizeCount());
    if (index >= PrizeCount())
        return;
    // The structure is in the order of the places, so index 0 takes the first prize.
    const Reward& prize = _with->Payouts.GetReward(RewardStructure::EndOfContentLeaderboardReward()[index]);
    // One amount is shown as itself; two or more go into a chest, which tells its contents when
    // tapped. A prize has at least one amount, or at(0) throws.
    if (prize.CurrencyAmounts.size() < 2)
        return _with->RewardIcons.CreateIcon(*row.rewardItemView, prize.CurrencyAmounts.at(0));
    _with->RewardIcons.CreateChest(*row.rewardItemView, prize.Tier);
    row.rewardItemView->OverrideIconSize(chestSize);
    row.rewardItemView->baseImage->Owner().LocalPosition.x = 0; // there is no number beside it
    // The prize is captured by reference, so it has to live as long as this connection, which
    // Clear drops with the rows.
    _cardClicks.push_back(row.ChestButton().AddListener(
        [this, &prize, chest = Engine::Ref(row.ChestButton().ButtonRect())]
        {
            _with->Tracking.UiInteraction("RewardItem", "Clicked");
            chestContentTab->OnShow(prize, *chest, false, false);
        }));
}

void EndOfContentLeaderboardView::FillPodium(const Round& round, const RacerProfiles& profiles)
{
    const bool isOver = DoseEventNeedCleanup(round, _with->Dates.UtcNow());
    // The shorter of the two lists sets the end: with two players the third container stays as
    // empty as Clear left it.
    for (std::size_t place = 0; place < std::min(round.items.size(), topContainers.size()); ++place)
    {
        const Online::UserProfile& profile = profiles.at(round.items[place].userId);
        AvatarView& avatar = _with->Avatars.GetAvatarViewUI(profile.avatar, *topContainers[place]);
        // Taps are meant for the button of this place, not for the avatar.
        avatar.DisableRaycast();
        // The colour of a frame is relative to the local player's team, not fixed for a team.
        const bool isSameTeam = TeamOf(profile) == TeamOf(_with->Profiles.PlayerUserProfile());
        _with->Gradients.SetupImage(*topFrames[place], isSameTeam ? UIStyleSetup::AvatarSameTeam
                                                                  : UIStyleSetup::AvatarOppositeTeam);
        _building.Start(CelebrateAsync(avatar, place, isOver));
        _cardClicks.push_back(
            topButtons[place]->AddListener([this, profile] { _with->Cards.Show(profile); }));
    }
}

Engine::Task<> EndOfContentLeaderboardView::BeSadAsync(LeaderboardItemView& row, AvatarViewAnimation mood)
{
    const Engine::Ref<AvatarView> avatar = row.avatarTransform->GetInTree<AvatarView>();
    // From 0 to 349 ms, so that the sad ones don't all start in the same moment.
    co_await Clock().DelayAsync(std::chrono::milliseconds(PickIndex(_with->Random, 350)));
    co_await avatar->PlayAnimationAsync(mood, true, false);
}

Engine::Task<> EndOfContentLeaderboardView::CelebrateAsync(Engine::Ref<AvatarView> avatar, std::size_t place,
                                                           bool isOver)
{
    // When the round is over, all on the podium start together after 250 ms; otherwise each starts
    // after 250 to 599 ms.
    co_await Clock().DelayAsync(250ms);
    if (!isOver) // then each begins in its own time
        co_await Clock().DelayAsync(std::chrono::milliseconds(PickIndex(_with->Random, 350)));
    // The gesture fits the place only at the end. Before that nobody has won yet, and chance
    // decides.
    const AvatarViewAnimation gesture =
        isOver ? winners[place] : leaders[PickIndex(_with->Random, std::size(leaders))];
    co_await avatar->PlayAnimationAsync(gesture, false, true);
    co_await avatar->PlayAnimationAsync(AvatarViewAnimation::Happy4, true, false);
}

// One after the other, from the left.
Engine::Task<> EndOfContentLeaderboardView::SlideInAsync()
{
    // The places must be worked out before the group is switched off, because they are where the
    // slides end.
    Engine::LayOutNow(layoutGroup->Owner());
    // If it stayed on, the group could put the rows back into place while they slide.
    layoutGroup->SetEnabled(false);
    const float width = layoutGroup->Owner().Get<Engine::Rect>().Width();
    float delay = 0;
    for (const auto& row : _rows)
    {
        Engine::Object& object = row->Owner();
        const float x = object.LocalPosition.x;
        // Each row begins one width of the list to the left of its place and comes back to x.
        object.LocalPosition.x -= width;
        Engine::MoveXTo(object, x, slideSeconds).After(delay);
        delay += 0.01f;
    }
    // With 20 rows the delay has grown to 0.2 s, so this waits 0.55 s; the last row starts at 0.19
    // s and arrives at 0.54 s.
    co_await Clock().DelayAsync(Engine::FrameClock::Seconds(delay + slideSeconds));
    layoutGroup->SetEnabled(true);
}

// Compares heights each frame, so scrolling needs no handler of its own. While the rows slide in,
// the group is off and the copy at the edge stays hidden.
void EndOfContentLeaderboardView::OnLateUpdate()
{
    if (_stickyRow && _ownRow)
        _stickyRow->Owner().SetActive(layoutGroup->IsEnabled() &&
                                      _ownRow->Owner().WorldPosition().y < hoverParent->WorldPosition().y);
}

Engine::Task<> EndOfContentLeaderboardView::ShowFooterAsync(Engine::LocalizedString label,
                                                            Engine::LocalizedString button)
{
    co_await Clock().DelayAsync(500ms);
    footerLabelText->String = std::move(label);
    footerText->String = std::move(button);
    // Lifts the lower edge of the panel, so that the footer doesn't cover the last rows. ShowAsync
    // sets it back.
    rewardPanel->SetOffsetMin({0, footerHeight});
    eventEndedFooter->SetActive(true);
}

void EndOfContentLeaderboardView::ShowInfo()
{
    // Made at the first request and kept; later requests show the same one.
    if (!_info)
        _info = Stage().Instantiate(infoView, Owner()).Get<LadderEventInfoView>();
    Start(_info->Show());
}

Engine::Task<> EndOfContentLeaderboardView::OpenRewardLadder()
{
    const auto event = _with->Events.GetWorldEvent(EventId::EndOfContent);
    const auto state = _with->Events.GetWorldEventState(EventId::EndOfContent);
    // The query may give no ladder. Then, or without the event or its state, the tap does nothing.
    RewardLadderView* ladder = co_await _with->EventPopups.QueryRewardLadderView(EventId::EndOfContent);
    if (ladder && event && state)
        co_await ladder->Show(*state, *event);
}

} // namespace Vorsk::Shared
