/*
 * Defines the names under which interface events are reported, and the component that reports
 * them. Its two described fields hold what to report, Construct hands in the tracker, and OnCreate
 * then listens to the button.
 */
#pragma once

#include "analytics/events/Meta.h"
#include "engine/base/Event.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>

namespace Vorsk::Shared
{

enum class UIInteractionTypes : std::int32_t
{
    Opened = 0,
    Closed = 1,
    Accepted = 2,
    Declined = 3,
    Clicked = 4
};
// The values are listed a second time by hand: one that is added to the enum but not here would be
// reported under the fallback text.
BOOST_DESCRIBE_ENUM(UIInteractionTypes, Opened, Closed, Accepted, Declined, Clicked)

// Reports travel with these names.
BOOST_DEFINE_FIXED_ENUM_CLASS(UIElementNames, std::int32_t, Unknown, PlayPopup, WinScreenView,
                              OutOfMovesPopup, BuyPreGameBoosterPopup, NavigationSocialButton,
                              NavigationHomeButton, NavigationMissionButton, NavigationShopButton,
                              NavigationAlertsButton, SaveEventIcon, LureEventIcon, AgilityEventIcon,
                              EnduranceEventIcon, EndOfContentEventIcon, BombBlastEventIcon,
                              PawsomePrizesEventIcon, AgilityLeaderboardPopup, EnduranceLeaderboardPopup,
                              EndOfContentLeaderboardPopup, SaveEventRewardLadder, LureEventRewardLadder,
                              BombBlastEventRewardLadder, PawsomePrizesEventRewardLadder,
                              EndOfContentRewardLadder, RewardItem, SocialProfile, AvatarIcon, SettingsIcon,
                              AlertIcon, DuelEventRewardLadder, DuelEventIcon, ForeshadowBarLadder)
static_assert(static_cast<int>(UIElementNames::ForeshadowBarLadder) == 32);

// Reports each click of the button beside it.
class ButtonInteractionTracker : public Engine::Component
{
public:
    UIElementNames elementName = UIElementNames::Unknown;
    UIInteractionTypes interaction = UIInteractionTypes::Opened;

    // Has to come before the first click, because Track uses the pointer as it is. The tracker is
    // not owned and must outlive this component.
    void Construct(Dorvik::Events::Meta& metaTracker) { _metaTracker = &metaTracker; }
    void OnCreate() override;

private:
    void Track();

    Dorvik::Events::Meta* _metaTracker = nullptr;
    // Holds the listener, whose lambda keeps a bare this; the callback ends together with this
    // member.
    Engine::Connection _clicked;
};
BOOST_DESCRIBE_STRUCT(ButtonInteractionTracker, (), (elementName, interaction))

} // namespace Vorsk::Shared
