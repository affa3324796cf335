/*
 * Supplies what is special to the long run on top of RaceLeaderboardView: a podium with a chest
 * for each of its places. SetupPrizes empties the podium and draws the chests, and SetupWinners
 * puts names and faces on it, so it has to come second. ArrivalOf decides in which order the pets
 * run in and what they do then. Podium views, prizes and racers are matched by the same index,
 * with the first place at 0.
 */
#include "events/races/EnduranceLeaderboardView.h"

#include "economy/Rewards.h"
#include "events/RaceManagers.h"
#include "ui/lookups/UISpriteLookup.h"

#include <algorithm>
#include <array>

namespace Vorsk::Shared
{

namespace
{

constexpr int lanesInView = 9;

// By place.
constexpr std::array winnerWonAnim{AvatarViewAnimation::Greed, AvatarViewAnimation::Confetti,
                                   AvatarViewAnimation::Peace};

} // namespace

void EnduranceLeaderboardView::OnCreate()
{
    RaceLeaderboardView::OnCreate();
    // The place is captured by value, as the loop variable is gone by the time of a click.
    for (std::size_t place = 0; place < topPlaceViews.size(); ++place)
        _prizeClicks.push_back(
            topPlaceViews[place]->fullButton->AddListener([this, place] { ShowPrizeOf(place); }));
}

int EnduranceLeaderboardView::LevelCount() const
{
    return std::max(_with->EnduranceRace.EnduranceRaceMax, 1);
}

const Reward& EnduranceLeaderboardView::PrizeOf(std::size_t place) const
{
    // Each podium view needs a reward of its own at the same index.
    return _with->Payouts.GetReward(RewardStructure::EnduranceRaceWinRewards().at(place));
}

void EnduranceLeaderboardView::ShowPrizeOf(std::size_t place)
{
    const bool isFirst = place == 0;
    chestContentTab->LayoutWidth = isFirst ? 4 : 3;
    chestContentTab->OnShow(PrizeOf(place), topPlaceViews[place]->chestIcon->Owner().Get<Engine::Rect>(),
                            false, !isFirst);
}

void EnduranceLeaderboardView::SetupPrizes()
{
    for (std::size_t place = 0; place < topPlaceViews.size(); ++place)
    {
        const EnduranceTopPlaceView& view = *topPlaceViews[place];
        // A podium place without a racer counts as not won.
        const bool isWon = place < Racers().size() && HasFinished(Racers()[place]);
        view.chestIcon->Picture = _with->Sprites.RequestRewardChestSprite(PrizeOf(place).Tier, isWon);
        view.avatarDoneFlag->SetActive(isWon);
        view.avatarPlacementShadow->SetActive(false);
        view.frame->DestroyChildren();
        view.avatarName->Content.clear();
    }
}

RaceLeaderboardView::Arrival EnduranceLeaderboardView::ArrivalOf(std::size_t place) const
{
    // From below, but nobody waits for those out of sight.
    const int last = std::min(static_cast<int>(Racers().size()), lanesInView) - 1;
    // With 9 racers or more, last is 8: place 0 starts at order 8, place 8 at 0, and place 12
    // would get -4, which is raised to 0. With 5 racers the first has order 4.
    Arrival arrival{.Order = std::max(last - static_cast<int>(place), 0)};
    if (HasFinished(Racers()[place]))
    {
        arrival.Idle = petWin;
        // Someone who finishes below the podium gets -1, so no final place, but still the winning
        // clip.
        arrival.FinalPlace = place < topPlaceViews.size() ? static_cast<int>(place) : -1;
        return arrival;
    }
    // Only those still short of the finish get an ordinary placement.
    arrival.Placement = static_cast<int>(place);
    if (IsDecided())
    {
        arrival.PreIdle = petPreLose;
        arrival.Idle = petLose;
    }
    return arrival;
}

void EnduranceLeaderboardView::SetupWinners(const RacerProfiles& profiles)
{
    // There may be fewer racers than podium places; the rest stay as SetupPrizes left them.
    const std::size_t count = std::min(topPlaceViews.size(), Racers().size());
    for (std::size_t place = 0; place < count; ++place)
    {
        // Ends the whole loop, not just this place: after the decision, the podium stays empty
        // from the first place that has not finished. Before it, the current leaders are shown.
        if (IsDecided() && !HasFinished(Racers()[place]))
            return;
        const EnduranceTopPlaceView& view = *topPlaceViews[place];
        const Online::UserProfile& profile = profiles.at(Racers()[place].userId);
        view.avatarPlacementShadow->SetActive(true);
        view.avatarName->Content = profile.name.value_or("");
        // The clips cover three places, and at() throws for a fourth, so the podium must not have
        // more views than that.
        MakeFace(profile, *view.frame, winnerWonAnim.at(place), HasFinished(Racers()[place]));
    }
}

void EnduranceLeaderboardView::Celebrate()
{
    Announce(RaceSwipeTypes::SwipePosition, std::to_string(PlayersPlace()));
}

} // namespace Vorsk::Shared
