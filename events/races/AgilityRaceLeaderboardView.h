/*
 * Declares the hurdle race's version of the shared race popup. The overrides are private, so
 * RaceLeaderboardView decides when they run and this class only answers or draws. The leading pair
 * and the chest are separate groups of parts, and the swipe comes in only when a player returns to
 * the race.
 */
#pragma once

#include "engine/stage/interface/Image.h"
#include "events/races/RaceLeaderboardView.h"
#include "people/cards/MetaSwipe.h"

namespace Vorsk::Shared
{

// The hurdle race, which the first wins who takes all hurdles in a row: events/HurdleRace.
class AgilityRaceLeaderboardView final : public RaceLeaderboardView
{
public:
    Engine::Ref<Engine::LocalizedText> raceStageText;
    // Who leads.
    Engine::Ref<Engine::Object> currentWinner; // with all that follows
    Engine::Ref<Engine::Text> combinedNames;
    Engine::Ref<ButtonView> avatarButton;
    Engine::Ref<Engine::Object> avatarParent;
    Engine::Ref<Engine::Object> raceWinFlag;
    Engine::Ref<ButtonView> petButton;
    Engine::Ref<Engine::Object> petParent;
    // What there is to win.
    Engine::Ref<ButtonView> chestButton;
    Engine::Ref<Engine::Image> chestIcon;
    // Off after SetupPrizes, on once Celebrate has run.
    Engine::Ref<Engine::Object> chestRays;
    Engine::Ref<Engine::ClipPlayer> chestAnimation;
    // The object of its icon is also what flies to the player's lane as the gift.
    Engine::Ref<MetaSwipe> socialSwipe;

    AgilityRaceLeaderboardView()
        : RaceLeaderboardView(
              {.TrackedName = UIElementNames::AgilityLeaderboardPopup, .PrizePlaces = 1, .FewestLanes = 5})
    {
    }
    void OnCreate() override;

private:
    int LevelCount() const override;
    void SetupPrizes() override;
    Arrival ArrivalOf(std::size_t place) const override;
    void SetupWinners(const RacerProfiles& profiles) override;
    void Celebrate() override;
    void TryAgain() override;
    void ReturnToRace() override;

    // Looked up anew at each call, so the chest picture and the contents shown on a click follow
    // the same stage.
    const Reward& Prize() const;
    Engine::Task<> FlyGiftAsync();

    // Holds the click listener made in OnCreate, which captures this view.
    Engine::Connection _chestClick;
};
BOOST_DESCRIBE_STRUCT(AgilityRaceLeaderboardView, (RaceLeaderboardView),
                      (raceStageText, currentWinner, combinedNames, avatarButton, avatarParent, raceWinFlag,
                       petButton, petParent, chestButton, chestIcon, chestRays, chestAnimation, socialSwipe))

} // namespace Vorsk::Shared
