/*
 * Declares the popup with the standings of a round, which others drive through
 * IOnlineRaceLeaderboard. Show opens it and ends with what should come next, Update brings in
 * newer standings, and Hide closes it. Construct has to run before OnCreate, which already reads
 * the parties. The public references are set from outside by way of the description at the end,
 * while the private part holds the current round, its rows, the connections and the running tasks.
 */
#pragma once

#include "core/Random.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "engine/stage/interface/Layout.h"
#include "engine/stage/interface/Localization.h"
#include "events/ladder/EventBarView.h"
#include "events/ladder/LadderEventInfoView.h"
#include "events/races/IOnlineRaceLeaderboard.h"
#include "events/races/LeaderboardItemView.h"
#include "events/races/OnlineRaceLeaderboardUtil.h"
#include "ui/popups/Popup.h"
#include "ui/views/ChestContentTab.h"
#include "ui/views/CountdownText.h"

#include <boost/describe/class.hpp>

#include <array>
#include <cstddef>
#include <cstdint>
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
class AvatarView;
// Declared with its underlying type, so that it can be passed by value here without its full
// definition.
enum class AvatarViewAnimation : std::int32_t;
class EventPopups;
class IPlayerCards;
class IUserProfileManager;
class LocalizationUtil;
class WorldEventManager;

// All players of a round of the show by their points, the first three on the podium above, and what the first
// ten will get: events/GrandShow. The player's own row stays at the lower edge while it is further down.
class EndOfContentLeaderboardView : public Engine::Component, public IOnlineRaceLeaderboard
{
public:
    // What the view works with, in one bundle. Construct keeps only the address, so the bundle and
    // everything it refers to must outlive the view.
    struct Parties
    {
        IUserProfileManager& Profiles;
        AvatarFactory& Avatars;
        const WorldEventManager& Events;
        EventPopups& EventPopups;
        IPlayerCards& Cards;
        const RewardDataController& Payouts;
        const RewardIconFactory& RewardIcons;
        const LocalizationUtil& Texts;
        const UIGradientLookup& Gradients;
        const Core::IDateTimeProvider& Dates;
        // Moods, gestures and delays are all drawn from this.
        Core::RandomSource& Random;
        Dorvik::Events::Meta& Tracking;
    };

    Engine::Ref<Popup> popup;
    Engine::Ref<EventBarView> mainBarView; // leads to the rewards for points
    // Off only while the rows slide in. OnLateUpdate takes its state as the sign that the rows are
    // in place.
    Engine::Ref<Engine::LayoutGroup> layoutGroup;
    Engine::Asset<Engine::Template> leaderboardItemView;
    Engine::Ref<CountdownText> topBarCountdown;
    // Goes by place, the first one at index 0. FillPodium uses the same index for topFrames and
    // topButtons, so these must be at least as long.
    std::vector<Engine::Ref<Engine::Object>> topContainers;
    std::vector<Engine::Ref<GradientImage>> topFrames; // in the colours of their teams
    std::vector<Engine::Ref<ButtonView>> topButtons;
    // Its height is also the mark: the copy shows while the row in the list is below it.
    Engine::Ref<Engine::Object> hoverParent; // where the own row stays
    Engine::Ref<ButtonView> closeButton;
    Engine::Ref<ButtonView> infoButton;
    Engine::Asset<Engine::Template> infoView; // with a LadderEventInfoView
    // In spite of its name it also comes up at the first showing of a round that still runs.
    Engine::Ref<Engine::Object> eventEndedFooter;
    Engine::Ref<ButtonView> claimButton;
    Engine::Ref<Engine::LocalizedText> footerText;
    Engine::Ref<Engine::LocalizedText> footerLabelText;
    // For a finished round in which the player has won a prize; the next one is for a finished
    // round without.
    Engine::LocalizedString claimFooterText;
    Engine::LocalizedString continueFooterText;
    Engine::Ref<ChestContentTab> chestContentTab;
    Engine::Ref<Engine::Rect> rewardPanel; // makes room for the footer

    // Ends when the popup is hidden: with TriggerPlayPopup after a first showing, otherwise with
    // None.
    Engine::Task<EventExitType> Show(Online::WorldEventInstanceEntry state, bool firstShow,
                                     bool allowSocialBoosters) override;
    void Update(Online::WorldEventInstanceEntry state) override;
    void Hide() override { popup->Hide(); }
    bool IsShown() const override { return popup->IsShown(); }
    bool DidUseSocialBoosters() const override { return false; }
    Engine::Rect& GetLeaderboardTransform() override { return Owner().Get<Engine::Rect>(); }

    void Construct(const Parties& parties) { _with = &parties; }
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    using Round = Online::WorldEventInstanceEntry;

    Engine::Task<EventExitType> ShowAsync(Round round, bool isFirstTime);
    void ShowPoints();
    Engine::Task<> BuildAsync(Round round);
    Engine::Task<> UpdateAsync(Round round);
    void Fill(const Round& round, const RacerProfiles& profiles);
    void Clear();
    // The parent is the list or, for the second copy of the own row, hoverParent. The index counts
    // from 0 and decides the prize as well.
    LeaderboardItemView& AddRow(Engine::Object& parent, std::size_t index,
                                const Online::LeaderboardEntry& entry, const Online::UserProfile& profile);
    void ShowPrize(LeaderboardItemView& row, std::size_t index);
    Engine::Task<> BeSadAsync(LeaderboardItemView& row, AvatarViewAnimation mood);
    void FillPodium(const Round& round, const RacerProfiles& profiles);
    Engine::Task<> CelebrateAsync(Engine::Ref<AvatarView> avatar, std::size_t place, bool isOver);
    Engine::Task<> SlideInAsync();
    // The way on. It doesn't wait for the players.
    Engine::Task<> ShowFooterAsync(Engine::LocalizedString label, Engine::LocalizedString button);
    bool HasWonPrize(const Round& round) const;
    void ShowInfo();
    Engine::Task<> OpenRewardLadder();

    const Parties* _with = nullptr;
    // The round shown last, kept so that the list can be built again when only the player's
    // profile has changed.
    Round _round;
    std::vector<Engine::Ref<LeaderboardItemView>> _rows;
    // Also an element of _rows, which Clear destroys.
    Engine::Ref<LeaderboardItemView> _ownRow;
    Engine::Ref<LeaderboardItemView> _stickyRow; // the same, at the edge
    // Made when the info button is first used.
    Engine::Ref<LadderEventInfoView> _info;
    // One for each handler in OnCreate; one more handler needs a larger array.
    std::array<Engine::Connection, 6> _clicks;
    // For the buttons of the rows, the chests and the podium. Clear empties it, and Fill adds them
    // again.
    std::vector<Engine::Connection> _cardClicks;
    // Building, moods, gestures and the footer all run in here, so that one End stops them
    // together.
    Engine::TaskScope _building;
};
// A new reference must be named here too, or code that goes by this description won't find it.
// Private state stays out.
BOOST_DESCRIBE_STRUCT(EndOfContentLeaderboardView, (),
                      (popup, mainBarView, layoutGroup, leaderboardItemView, topBarCountdown, topContainers,
                       topFrames, topButtons, hoverParent, closeButton, infoButton, infoView,
                       eventEndedFooter, claimButton, footerText, footerLabelText, claimFooterText,
                       continueFooterText, chestContentTab, rewardPanel))

} // namespace Vorsk::Shared
