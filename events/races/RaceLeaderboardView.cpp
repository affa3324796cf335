/*
 * Runs the popup of a race from opening to closing and tells the caller how it was left.
 * `ShowAsync` resets what the last showing left behind, sets up prizes, lanes and, for a race that
 * is over, the outcome, then waits on `_left` until `Hide` or `LeaveOpen` completes it. The racers
 * are filled in beside that by tasks in `_showing`, once their profiles have come, and `Update`
 * swaps in a new state while the popup stays open. Prizes, arrivals and winners come from virtual
 * methods that can read `_state` and `_isOver`, so both must be set before those are called.
 */
#include "events/races/RaceLeaderboardView.h"

#include "analytics/events/Meta.h"
#include "core/DateTimeProvider.h"
#include "economy/ICurrencyInventory.h"
#include "engine/base/Record.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/Layout.h"
#include "events/OnlineEventManager.h"
#include "events/ladder/LadderEventInfoView.h"
#include "levels/ILevelProgressionManager.h"
#include "people/IUserProfileManager.h"
#include "people/avatars/AvatarFactory.h"
#include "people/cards/IPlayerCards.h"
#include "ui/screen/UIUtils.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <ranges>
#include <utility>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

namespace
{

constexpr std::array winnerNormalAnim{AvatarViewAnimation::ThumbsUp, AvatarViewAnimation::Peace,
                                      AvatarViewAnimation::Waving};

Engine::Task<> CheerAsync(AvatarView& avatar, AvatarViewAnimation greeting)
{
    co_await avatar.Clock().DelayAsync(250ms);
    co_await avatar.PlayAnimationAsync(greeting, false, true);
    co_await avatar.PlayAnimationAsync(AvatarViewAnimation::Happy4, true, false);
}

// The result refers into the list, so the list must outlive it and have at least one entry.
const auto& PickAny(const auto& list, Core::RandomSource& random)
{
    return list[static_cast<std::size_t>(Core::PickIndex(random, static_cast<int>(list.size())))];
}

Engine::LocalizedString Meta(const char* key)
{
    return {.Table = "Meta", .Key = key};
}

} // namespace

void RaceLeaderboardView::OnCreate()
{
    chestContentTab->Initialise(_with->RewardIcons);
    _clicks.push_back(closeButton->AddListener(
        [this]
        {
            _lastExitType = EventExitType::None;
            Hide();
        }));
    _clicks.push_back(infoButton->AddListener([this] { ShowInfo(); }));
    _clicks.push_back(socialBoosterButton->AddListener([this] { UseSocialBooster(); }));
    _clicks.push_back(_with->Cards.OnNewRevengeTarget.Connect([this] { Hide(); }));
}

Engine::Task<EventExitType> RaceLeaderboardView::Show(Online::WorldEventInstanceEntry state, bool firstShow,
                                                      bool allowSocialBoosters)
{
    return Run(ShowAsync(std::move(state), firstShow, allowSocialBoosters));
}

Engine::Task<EventExitType> RaceLeaderboardView::ShowAsync(Online::WorldEventInstanceEntry state,
                                                           bool firstShow, bool allowSocialBoosters)
{
    // Tasks of the former showing must end before `_state` is replaced, or they would go on with
    // racers who are no longer theirs.
    _showing.End();
    _cardClicks.clear();
    _left = {};
    _state = std::move(state);
    _isFirstShow = firstShow;
    // Worked out once for a showing; `UpdateAsync` leaves it alone, so a race that ends while the
    // popup is open gets its outcome at the next `Show`.
    _isOver = DoseEventNeedCleanup(_state, _with->Dates.UtcNow());
    // Pets that have run in don't do so at every opening of the same race, but they run in anew
    // for its result.
    _hasAnimated = _hasAnimated && !_isOver;
    _usedSocialBooster = false;
    _wantsNextRace = false;
    _lastExitType = EventExitType::None;
    Track("Opened");

    // `LeaveOpen` sets the flag so that its band plays on into the next showing. It holds for that
    // one only.
    if (!std::exchange(_keepsBand, false))
        raceSwipeView->Owner().SetActive(false);
    HideFooter();
    confettiCelebration->SetActive(false);
    socialBoosterPopup->SetActive(false);
    descriptionText->String = _isOver ? Meta("RaceInfo_Ended") : descriptionString;
    if (!_isOver)
        descriptionText->String.Arguments = {std::to_string(LevelCount())};
    countdownText->SetExpireDateTime(EndForPlayer(_state));
    SetupPrizes();
    SetupLanes();
    if (_isOver)
        SetupOutcome(allowSocialBoosters);
    else if (_isFirstShow)
        _showing.Start(OfferStartAsync());

    popup->Show();
    scrollRect->SetPosition({0, 1});
    // Who closes it doesn't wait for the racers.
    _showing.Start(FillLanesAsync());
    // On his card, which opens above the race.
    const Engine::Connection playerChanged =
        _with->Profiles.OnPlayerChanged.Connect([this](const Online::UserProfile&) { Update(_state); });
    // `playerChanged` lives in this coroutine, so changes of the player's profile update the lanes
    // until `_left` completes.
    co_await _left;
    co_return _lastExitType;
}

void RaceLeaderboardView::SetupLanes()
{
    // Lanes are added but not removed. After a race of eight, one of five racers keeps eight lanes
    // and hides the last three, if `FewestLanes` is five or less.
    const std::size_t count = std::max(Racers().size(), _kind.FewestLanes);
    while (_lanes.size() < count)
    {
        auto& lane = Stage().Instantiate(spawnableItem, *contentRect).Get<AgilityLeaderboardItemView>();
        lane.SwapBackground(_lanes.size() % 2 == 0);
        _lanes.emplace_back(lane);
    }
    for (std::size_t place = 0; place < _lanes.size(); ++place)
    {
        _lanes[place]->Owner().SetActive(place < count);
        _lanes[place]->DisableItem();
    }
}

Engine::Task<> RaceLeaderboardView::FillLanesAsync()
{
    const RacerProfiles profiles = co_await SetupLeaderboard(Racers(), _with->Profiles);
    co_await Clock().NextFrame(); // the lanes take their size
    ScrollToPlayer();
    SetupRacers(profiles);
}

// Behind many others he would have to look for himself.
void RaceLeaderboardView::ScrollToPlayer()
{
    // The place counts from 1, so 3 leads to `Lane(2)`, and 0 leaves the list where it is.
    if (const std::int32_t place = GetUserIdPlace(Racers(), _with->Profiles.LocalUserId()))
        scrollRect->ScrollTo(Lane(static_cast<std::size_t>(place) - 1).Owner());
}

void RaceLeaderboardView::SetupRacers(const RacerProfiles& profiles)
{
    for (std::size_t place = 0; place < Racers().size(); ++place)
        SetupRacer(place, profiles.at(Racers()[place].userId));
    // Set after the loop, because `SetupRacer` reads it for each lane to choose between running in
    // and standing there already.
    _hasAnimated = !_isOver;
    SetupWinners(profiles);
}

void RaceLeaderboardView::Update(Online::WorldEventInstanceEntry state)
{
    _showing.Start(UpdateAsync(std::move(state)));
}

// All at once, or the lanes would be empty for a moment.
Engine::Task<> RaceLeaderboardView::UpdateAsync(Online::WorldEventInstanceEntry state)
{
    // The profiles are those of the new list, and `at` in `SetupRacers` throws for an id without
    // one. So the old `_state` stays until both waits are over.
    const RacerProfiles profiles = co_await SetupLeaderboard(state.items, _with->Profiles);
    co_await UntilNobodyTouches(Stage());
    _state = std::move(state);
    _isFirstShow = false;
    _cardClicks.clear();
    _hasAnimated = true; // they have run in
    if (!_isOver)        // or the winner's prize is being celebrated
        SetupPrizes();
    SetupLanes();
    // `FillLanesAsync` waits a frame for the sizes; here `SetupLanes` has just emptied the lanes,
    // and such a frame would show them so.
    Engine::LayOutNow(*contentRect);
    SetupRacers(profiles);
}

void RaceLeaderboardView::SetupRacer(std::size_t place, const Online::UserProfile& profile)
{
    AgilityLeaderboardItemView& lane = Lane(place);
    OpenCardOn(lane.FullButton(), profile);
    // At the first showing everybody starts at 0, whatever the score; the first update clears
    // `_isFirstShow` and brings the real ones.
    lane.Setup(_isFirstShow ? 0 : static_cast<int>(Racers()[place].score), LevelCount(), profile);
    Arrival arrival = ArrivalOf(place);
    lane.SetupPlacement(arrival.Placement);
    if (arrival.Idle.empty())
        arrival.Idle = PickAny(petIdles, _with->Random);
    if (!_hasAnimated)
        return _showing.Start(RunInAsync(lane, std::move(arrival)));
    lane.Pet().Play(arrival.Idle, true);
    // Pets with the same idle shall not move in step: a sample of 0.5 gives a speed of 0.975.
    lane.Pet().TimeScale = 0.9f + 0.15f * static_cast<float>(_with->Random.Sample());
    if (arrival.FinalPlace >= 0)
        lane.SetupFinalPlacement(arrival.FinalPlace);
}

Engine::Task<> RaceLeaderboardView::RunInAsync(AgilityLeaderboardItemView& lane, Arrival arrival)
{
    co_await lane.AnimateIn(arrival.PreIdle, arrival.Idle, arrival.Order);
    if (arrival.FinalPlace >= 0)
        lane.SetupFinalPlacement(arrival.FinalPlace);
}

void RaceLeaderboardView::Hide()
{
    // A revenge target can call this while the popup is closed; without the check that would be
    // tracked as another closing.
    if (!popup->IsShown())
        return;
    _keepsBand = false;
    chestContentTab->OnHide();
    popup->Hide();
    Track("Closed");
    _left.Complete();
}

void RaceLeaderboardView::TryAgain()
{
    _wantsNextRace = true;
    Hide();
}

void RaceLeaderboardView::LeaveOpen(EventExitType exit)
{
    // Must be set before `_left` completes, since `ShowAsync` returns it as soon as it goes on.
    _lastExitType = exit;
    _keepsBand = true;
    _left.Complete();
}

bool RaceLeaderboardView::IsTimeUp() const
{
    return Engine::DateTime::FromUnixMilliseconds(_state.endsAt) < _with->Dates.UtcNow();
}

bool RaceLeaderboardView::AreAllPrizesWon() const
{
    // Counts on the list being in order of place. With three prizes, ten levels and scores of 10,
    // 10 and 9 one prize is still open.
    const auto first = Racers() | std::views::take(_kind.PrizePlaces);
    return std::ranges::all_of(first, [this](const auto& racer) { return HasFinished(racer); });
}

// A race can be over for the player alone, as after a failed level. While there is time and a
// prize left, others can still win it.
bool RaceLeaderboardView::IsDecided() const
{
    return _isOver && (IsTimeUp() || AreAllPrizesWon());
}

bool RaceLeaderboardView::IsPlayer(const Online::LeaderboardEntry& racer) const
{
    return racer.userId == _with->Profiles.LocalUserId();
}

std::int64_t RaceLeaderboardView::PlayersPlace() const
{
    return PlaceOf(_state, _with->Profiles.LocalUserId());
}

Engine::Task<> RaceLeaderboardView::OfferStartAsync()
{
    // Set before the delay, so a `Hide` from elsewhere also leads on to the play popup. The close
    // button puts it back to `None`.
    _lastExitType = EventExitType::TriggerPlayPopup;
    co_await Clock().DelayAsync(1500ms);
    SetupFooter("CommonEvent_Start", [this] { Hide(); });
    // `SetupFooter` writes a label of its own, so this one has to come after it.
    footerLabelText->String = Meta("CommonEvent_FooterHeader_Begin");
    co_await Clock().NextFrame(); // it takes its place from the lanes
    co_await UntilNobodyTouches(Stage());
    ScrollToPlayer();
}

// The first case that holds decides: the gift if it is allowed and in stock, then a win, then the
// time, then a lost level or race.
void RaceLeaderboardView::SetupOutcome(bool allowSocialBoosters)
{
    if (allowSocialBoosters && _with->Inventory.CanWithdraw(Consumable::SocialBooster1, 1))
        OfferSocialBooster();
    else if (_state.didWin)
    {
        confettiCelebration->SetActive(true);
        SetupFooter("CommonEvent_Claim", [this] { Hide(); });
        Celebrate();
    }
    else if (IsTimeUp())
    {
        Announce(RaceSwipeTypes::SwipeTimeOutHeadline);
        SetupFooter("CommonEvent_Done", [this] { Hide(); });
    }
    else
    {
        // Headline and button are chosen apart: when all prizes are gone but there is a next
        // level, the band says `SwipeOutOfRace` and the button still offers `TryAgain`.
        const bool canGoOn = _with->Progression.HasNextLevel();
        Announce(AreAllPrizesWon() || !canGoOn ? RaceSwipeTypes::SwipeOutOfRace
                                               : RaceSwipeTypes::SwipeLevelFailedHeadline);
        if (canGoOn)
            SetupFooter("CommonEvent_TryAgain", [this] { TryAgain(); });
        else
            SetupFooter("CommonEvent_Done", [this] { Hide(); });
    }
}

void RaceLeaderboardView::SetupFooter(const char* text, std::function<void()> action)
{
    footerLabelText->String = {.Key = "Name_FinishedBottom"};
    footerText->String = Meta(text);
    _footerClick = claimButton->AddListenerOnce(std::move(action));
    eventFooterAnimation->Owner().SetActive(true);
    eventFooterAnimation->Play();
}

void RaceLeaderboardView::Announce(RaceSwipeTypes type, const std::string& placement)
{
    // Started on the component and not in `_showing`, so ending that scope at the next showing
    // doesn't cut the band short.
    Start(raceSwipeView->Play(_with->Audio, type, placement));
}

void RaceLeaderboardView::MakeFace(const Online::UserProfile& profile, Engine::Object& place,
                                   AvatarViewAnimation whenFinished, bool hasFinished)
{
    // The former face goes first, or a second call would put two into one place.
    place.DestroyChildren();
    AvatarView& face = _with->Avatars.GetAvatarViewUI(profile.avatar, place);
    face.DisableRaycast();
    face.Start(CheerAsync(face, hasFinished ? whenFinished : PickAny(winnerNormalAnim, _with->Random)));
}

void RaceLeaderboardView::OpenCardOn(ButtonView& button, const Online::UserProfile& profile)
{
    // The profile is captured by value, because the map it comes from is gone by the time of the
    // click.
    _cardClicks.push_back(button.AddListener([this, profile] { _with->Cards.Show(profile); }));
}

void RaceLeaderboardView::OfferSocialBooster()
{
    SetupFooter("CommonEvent_TryAgain", [this] { TryAgain(); });
    socialBoosterPopup->SetActive(true);
    socialBoosterAmount->Content = std::to_string(_with->Inventory.Amount(Consumable::SocialBooster1));
}

void RaceLeaderboardView::UseSocialBooster()
{
    // Nothing changes unless the gift could be withdrawn. The flag is set before `ReturnToRace`,
    // which may end the showing, after which the caller can ask for it.
    if (!_with->Inventory.Withdraw(Consumable::SocialBooster1, 1, "none"))
        return;
    socialBoosterPopup->SetActive(false);
    _usedSocialBooster = true;
    ReturnToRace();
}

void RaceLeaderboardView::ShowInfo()
{
    // Made when first asked for, then used again.
    if (!_info)
        _info = Stage().Instantiate(infoView, Owner()).Get<LadderEventInfoView>();
    Start(_info->Show());
}

void RaceLeaderboardView::Track(const char* interaction) const
{
    _with->Tracking.UiInteraction(std::string(Engine::EnumName(_kind.TrackedName)), interaction);
}

} // namespace Vorsk::Shared
