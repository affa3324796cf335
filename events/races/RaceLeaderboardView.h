#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/interface/ScrollView.h"
#include "engine/stage/motion/Clip.h"
#include "events/races/AgilityLeaderboardItemView.h"
#include "events/races/IOnlineRaceLeaderboard.h"
#include "events/races/OnlineRaceLeaderboardUtil.h"
#include "events/races/RaceSwipeView.h"
#include "people/avatars/AvatarView.h"
#include "people/avatars/AvatarViewAnimation.h"
#include "ui/controls/ButtonInteractionTracker.h"
#include "ui/controls/ButtonView.h"
#include "ui/popups/Popup.h"
#include "ui/views/ChestContentTab.h"
#include "ui/views/CountdownText.h"

#include <boost/describe/class.hpp>

#include <cstddef>
#include <string>
#include <vector>

namespace Vorsk::Core
{
class IDateTimeProvider;
}

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared
{

class AvatarFactory;
class ICurrencyInventory;
class ILevelProgressionManager;
class IPlayerCards;
class IRewardFlights;
class LadderEventInfoView;
struct AgilityRaceManager;
struct EnduranceRaceManager;
struct UISpriteLookup;

// What the leaderboards of both races do alike: pets run in on their lanes, the winners can be seen, and when
// the race is over a band and a button say what became of the player.
class RaceLeaderboardView : public Engine::Component, public IOnlineRaceLeaderboard
{
public:
    struct Parties
    {
        IUserProfileManager& Profiles;
        IPlayerCards& Cards;
        const PetFactory& PetFactory;
        AvatarFactory& Avatars;
        const AgilityRaceManager& AgilityRace;
        const EnduranceRaceManager& EnduranceRace;
        const ILevelProgressionManager& Progression;
        ICurrencyInventory& Inventory;
        const RewardDataController& Payouts;
        const RewardIconFactory& RewardIcons;
        const UISpriteLookup& Sprites;
        IRewardFlights& Flights;
        Audio::IAudioService& Audio;
        Dorvik::Events::Meta& Tracking;
        const Core::IDateTimeProvider& Dates;
        Core::RandomSource& Random;
    };

    Engine::Ref<Popup> popup;
    Engine::Ref<ButtonView> closeButton;
    Engine::Ref<ButtonView> infoButton;
    Engine::Asset<Engine::Template> infoView; // with a LadderEventInfoView
    Engine::Ref<CountdownText> countdownText;
    Engine::Ref<Engine::LocalizedText> descriptionText;
    Engine::LocalizedString descriptionString; // gets the number of levels
    Engine::Ref<Engine::ScrollView> scrollRect;
    Engine::Ref<Engine::Object> contentRect;       // in it, around the lanes
    Engine::Asset<Engine::Template> spawnableItem; // a lane
    Engine::Ref<ChestContentTab> chestContentTab;
    // The one way out of a race that is over, or into one that begins.
    Engine::Ref<Engine::ClipPlayer> eventFooterAnimation;
    Engine::Ref<Engine::LocalizedText> footerLabelText;
    Engine::Ref<ButtonView> claimButton;
    Engine::Ref<Engine::LocalizedText> footerText;
    Engine::Ref<RaceSwipeView> raceSwipeView;
    Engine::Ref<Engine::Object> confettiCelebration;
    // What a friend's gift does for a race that is lost.
    Engine::Ref<Engine::Object> socialBoosterPopup;
    Engine::Ref<ButtonView> socialBoosterButton;
    Engine::Ref<Engine::Text> socialBoosterAmount;
    // What pets do; cats and dogs know the same.
    std::vector<std::string> petIdles;
    std::string petWin;
    std::string petPreLose;
    std::string petLose;

    Engine::Task<EventExitType> Show(Online::WorldEventInstanceEntry state, bool firstShow,
                                     bool allowSocialBoosters) override;
    void Update(Online::WorldEventInstanceEntry state) override;
    void Hide() override;
    bool IsShown() const override { return popup->IsShown(); }
    bool DidUseSocialBoosters() const override { return _usedSocialBooster; }
    bool WantsNextRace() const override { return _wantsNextRace; }
    Engine::Rect& GetLeaderboardTransform() override { return Owner().Get<Engine::Rect>(); }

    void Construct(const Parties& parties) { _with = &parties; }
    void OnCreate() override;

protected:
    struct RaceKind
    {
        UIElementNames TrackedName;
        std::size_t PrizePlaces;
        std::size_t FewestLanes; // also without racers
    };
    explicit RaceLeaderboardView(RaceKind kind)
        : _kind(kind)
    {
    }

    // How a racer comes in, and how he takes it.
    struct Arrival
    {
        int Order = 0;       // they start one after the other
        int Placement = -1;  // his place until the race is over, if it counts
        int FinalPlace = -1; // the badge that he gets, if any
        std::string PreIdle{};
        std::string Idle{}; // any, when empty
    };

    virtual int LevelCount() const = 0;
    // Before anything is known of the racers.
    virtual void SetupPrizes() = 0;
    virtual Arrival ArrivalOf(std::size_t place) const = 0;
    // Who stands beside the prizes: those who lead, and once it is decided, who has won.
    virtual void SetupWinners(const RacerProfiles& profiles) = 0;
    virtual void Celebrate() = 0;
    virtual void TryAgain();
    // Thanks to the gift.
    virtual void ReturnToRace() = 0;

    const std::vector<Online::LeaderboardEntry>& Racers() const { return _state.items; }
    bool IsPlayer(const Online::LeaderboardEntry& racer) const;
    std::int64_t PlayersPlace() const;
    bool HasFinished(const Online::LeaderboardEntry& racer) const { return racer.score >= LevelCount(); }
    bool IsOver() const { return _isOver; }
    // Nobody can win any more, but for those who have.
    bool IsDecided() const;

    AgilityLeaderboardItemView& Lane(std::size_t place) const { return *_lanes[place]; }
    void MakeFace(const Online::UserProfile& profile, Engine::Object& place, AvatarViewAnimation whenFinished,
                  bool hasFinished);
    void OpenCardOn(ButtonView& button, const Online::UserProfile& profile);
    void Announce(RaceSwipeTypes type, const std::string& placement = "");
    void HideFooter() { eventFooterAnimation->Owner().SetActive(false); }
    // Ends the showing, but neither the popup nor the band that is under way.
    void LeaveOpen(EventExitType exit);

    const Parties* _with = nullptr;

private:
    Engine::Task<EventExitType> ShowAsync(Online::WorldEventInstanceEntry state, bool firstShow,
                                          bool allowSocialBoosters);
    void SetupLanes();
    void ScrollToPlayer();
    Engine::Task<> FillLanesAsync();
    Engine::Task<> UpdateAsync(Online::WorldEventInstanceEntry state);
    void SetupRacers(const RacerProfiles& profiles);
    void SetupRacer(std::size_t place, const Online::UserProfile& profile);
    Engine::Task<> RunInAsync(AgilityLeaderboardItemView& lane, Arrival arrival);
    Engine::Task<> OfferStartAsync();
    void SetupOutcome(bool allowSocialBoosters);
    void SetupFooter(const char* text, std::function<void()> action);
    bool IsTimeUp() const;
    bool AreAllPrizesWon() const;
    void OfferSocialBooster();
    void UseSocialBooster();
    void ShowInfo();
    void Track(const char* interaction) const;

    const RaceKind _kind;
    std::vector<Engine::Ref<AgilityLeaderboardItemView>> _lanes;
    Online::WorldEventInstanceEntry _state;
    bool _isFirstShow = false;
    bool _isOver = false;
    bool _hasAnimated = false; // the pets of this race have run in
    bool _keepsBand = false;
    bool _usedSocialBooster = false;
    bool _wantsNextRace = false;
    EventExitType _lastExitType = EventExitType::None;
    Engine::Completion<> _left;
    Engine::Ref<LadderEventInfoView> _info;
    std::vector<Engine::Connection> _clicks;
    std::vector<Engine::Connection> _cardClicks; // on those who are shown
    Engine::Connection _footerClick;
    Engine::TaskScope _showing; // what goes on beside it
};
BOOST_DESCRIBE_STRUCT(RaceLeaderboardView, (),
                      (popup, closeButton, infoButton, infoView, countdownText, descriptionText,
                       descriptionString, scrollRect, contentRect, spawnableItem, chestContentTab,
                       eventFooterAnimation, footerLabelText, claimButton, footerText, raceSwipeView,
                       confettiCelebration, socialBoosterPopup, socialBoosterButton, socialBoosterAmount,
                       petIdles, petWin, petPreLose, petLose))

} // namespace Vorsk::Shared
