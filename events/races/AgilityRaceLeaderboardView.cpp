/*
 * Supplies what is special to the hurdle race on top of RaceLeaderboardView: one chest for the
 * winner, a panel with the leading pair, and the return of a player by a gift. The prize, the
 * number of levels and the stage are read from the race state in _with whenever they are needed.
 * SetupPrizes puts chest and panel into their resting state; SetupWinners and Celebrate then
 * switch on what the result calls for. ReturnToRace plays a swipe first and lets the gift fly from
 * its callback.
 */
#include "events/races/AgilityRaceLeaderboardView.h"

#include "economy/Rewards.h"
#include "events/RaceManagers.h"
#include "events/ladder/IRewardFlights.h"
#include "people/IUserProfileManager.h"
#include "people/pets/PetFactory.h"
#include "ui/lookups/UISpriteLookup.h"

#include <algorithm>

namespace Vorsk::Shared
{

void AgilityRaceLeaderboardView::OnCreate()
{
    RaceLeaderboardView::OnCreate();
    _chestClick = chestButton->AddListener(
        [this] { chestContentTab->OnShow(Prize(), chestButton->ButtonRect(), true, false); });
}

int AgilityRaceLeaderboardView::LevelCount() const
{
    // At least 1, also when the race state holds 0.
    return std::max(_with->AgilityRace.AgilityRaceMax, 1);
}

const Reward& AgilityRaceLeaderboardView::Prize() const
{
    const auto prizes = RewardStructure::AgilityRaceWinReward();
    // Stages count from 1 and the list from 0: stage 2 takes entry 1. A stage outside the list
    // gets the nearest prize.
    const int stage = std::clamp(_with->AgilityRace.AgilityStage, 1, static_cast<int>(prizes.size()));
    return _with->Payouts.GetReward(prizes[static_cast<std::size_t>(stage - 1)]);
}

void AgilityRaceLeaderboardView::SetupPrizes()
{
    raceStageText->String.Arguments = {std::to_string(_with->AgilityRace.AgilityStage),
                                       std::to_string(AgilityRaceManager::AgilityMaxStage)};
    // Only the first racer can take the chest, and it counts as taken only when that is somebody
    // else.
    const bool isTaken = !Racers().empty() && HasFinished(Racers().front()) && !IsPlayer(Racers().front());
    chestIcon->Picture = _with->Sprites.RequestRewardChestSprite(Prize().Tier, isTaken);
    chestRays->SetActive(false);
    chestAnimation->Stop();
    currentWinner->SetActive(false);
}

RaceLeaderboardView::Arrival AgilityRaceLeaderboardView::ArrivalOf(std::size_t place) const
{
    const Online::LeaderboardEntry& racer = Racers()[place];
    Arrival arrival{.Order = static_cast<int>(place)};
    // One racer at most gets a final place. When the race is over, the losing clips go to the
    // player and to those who have finished or carry a finish time; the others keep the default
    // arrival.
    if (HasFinished(racer) && place == 0)
        arrival.FinalPlace = 0;
    else if (IsOver() && (HasFinished(racer) || IsPlayer(racer) || racer.finishedTs != 0))
    {
        arrival.PreIdle = petPreLose;
        arrival.Idle = petLose;
    }
    return arrival;
}

void AgilityRaceLeaderboardView::SetupWinners(const RacerProfiles& profiles)
{
    if (Racers().empty())
        return;
    // Among equal scores max_element returns the earliest entry, so the order of the racers
    // settles a tie.
    const Online::LeaderboardEntry& best =
        *std::ranges::max_element(Racers(), {}, &Online::LeaderboardEntry::score);
    const bool hasWon = HasFinished(best);
    // Decided without a finisher means there is no winner to show, and the panel stays as
    // SetupPrizes left it, hidden.
    if (IsDecided() && !hasWon)
        return;
    // The racer must be in the profiles and have a pet, which is dereferenced below without a
    // check.
    const Online::UserProfile& profile = profiles.at(best.userId);
    currentWinner->SetActive(true);
    combinedNames->Content = profile.name.value_or("") + " & " + profile.pet->name.value_or("");
    raceWinFlag->SetActive(hasWon);
    MakeFace(profile, *avatarParent,
             _with->Random.Sample() < 0.5 ? AvatarViewAnimation::Greed : AvatarViewAnimation::Confetti,
             hasWon);
    petParent->DestroyChildren();
    Engine::Object& pet = *_with->PetFactory.GetUIPet(*profile.pet, *petParent);
    pet.Get<Engine::Rect>().Stretch();
    pet.GetInTree<Engine::Skeleton>().Play(hasWon ? petWin : petIdles.front(), true);
    OpenCardOn(*avatarButton, profile);
    OpenCardOn(*petButton, profile);
}

void AgilityRaceLeaderboardView::Celebrate()
{
    chestRays->SetActive(true);
    chestAnimation->Play();
    Announce(RaceSwipeTypes::SwipeWon);
}

// The next race begins below the band that announces it.
void AgilityRaceLeaderboardView::TryAgain()
{
    Announce(RaceSwipeTypes::SwipeRestart);
    LeaveOpen(EventExitType::TryAgainWanted);
}

void AgilityRaceLeaderboardView::ReturnToRace()
{
    HideFooter();
    socialSwipe->iconImage->Owner().SetActive(true);
    Start(socialSwipe->PlaySocialBooster1([this] { Start(FlyGiftAsync()); }));
}

Engine::Task<> AgilityRaceLeaderboardView::FlyGiftAsync()
{
    Engine::Object& icon = socialSwipe->iconImage->Owner();
    // The icon is hidden before the flight sets out from its place.
    icon.SetActive(false);
    // The wait holds back the rest, so the pets change their clips and the band appears only after
    // the gift has reached the player's lane.
    for (std::size_t place = 0; place < Racers().size(); ++place)
        if (IsPlayer(Racers()[place]))
            co_await _with->Flights.RetrySocialBoosterSequence(icon.Get<Engine::Rect>(),
                                                               Lane(place).PetHolder().Get<Engine::Rect>());
    socialSwipe->Owner().SetActive(false);
    // All pets go back to idling, including those that played a losing clip.
    for (std::size_t place = 0; place < Racers().size(); ++place)
        Lane(place).Pet().Play(petIdles.front(), true);
    Announce(RaceSwipeTypes::SwipeBackInRace);
}

} // namespace Vorsk::Shared
