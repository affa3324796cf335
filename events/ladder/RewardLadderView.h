/*
 * Declares the ladder popup and the count of levels reached that goes with it. Construct has to
 * come first, since OnCreate already uses the icons. Show may then be called repeatedly: it takes
 * state and event by value, because its coroutine goes on until the popup is hidden. What
 * Construct receives is kept by pointer and has to outlive the view.
 */
#pragma once

#include "economy/Rewards.h"
#include "engine/base/DateTime.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/interface/ScrollView.h"
#include "events/WorldEvent.h"
#include "events/ladder/EventBarView.h"
#include "events/ladder/LadderEventInfoView.h"
#include "events/ladder/RewardContainerView.h"
#include "ui/controls/ButtonView.h"
#include "ui/popups/Popup.h"
#include "ui/views/ChestContentTab.h"
#include "ui/views/CountdownText.h"

#include <boost/describe/class.hpp>

#include <array>
#include <string>
#include <vector>

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared
{

class LocalizationUtil;
class OnlineEventManager;

// Of an event's rewards. The last level stays the present one when it is reached.
std::int32_t ReachedLevels(const WorldEventState& state);

// All rewards of an event, the first at the bottom, and how far the player has come: events/Ladder...
class RewardLadderView : public Engine::Component
{
public:
    // Has to name an event with a ladder, both for the backgrounds of the levels and for the
    // tracking name.
    Online::EventId ids = Online::EventId::None;
    Engine::Ref<Popup> popup;
    Engine::Ref<EventBarView> mainBarView;
    Engine::Ref<Engine::Object> contentRect; // around the levels
    // For the first reward, also when it is the only one; topCon takes the last of several.
    Engine::Asset<Engine::Template> bottomCon;
    Engine::Asset<Engine::Template> midCon;
    Engine::Asset<Engine::Template> topCon;
    Engine::Ref<Engine::Image> fillBar;
    Engine::Ref<Engine::ScrollView> scrollRect;
    Engine::Ref<ButtonView> closeButton;
    Engine::Ref<ButtonView> infoButton;
    Engine::Asset<Engine::Template> infoView; // with a LadderEventInfoView
    Engine::Ref<ChestContentTab> _chestContentTab;
    Engine::Ref<CountdownText> topBarCountdownText;
    // Explains what comes after the last level; may be missing.
    Engine::Ref<ButtonView> maxPopupButton;
    // Tells whether this part exists. When it is set, the three buttons around it have to be set
    // as well.
    Engine::Ref<Popup> maxPopupView;
    Engine::Ref<ButtonView> maxPopupClose;
    Engine::Ref<ButtonView> maxPopupOk;

    // What else stands on the ladder brings itself up to date.
    Engine::Event<> OnShow;

    // Ends when the player has closed it.
    Engine::Task<> Show(WorldEventState state, WorldEvent worldEvent);
    // Just hides the popup. The waiting ShowAsync then resumes, tracks the closing and puts the
    // chest tab away.
    void Hide() { popup->Hide(); }

    void Construct(const RewardIconFactory& icons, const RewardDataController& rewards,
                   const OnlineEventManager& onlineEvents, const LocalizationUtil& texts,
                   Dorvik::Events::Meta& tracking)
    {
        _icons = &icons;
        _rewards = &rewards;
        _onlineEvents = &onlineEvents;
        _texts = &texts;
        _tracking = &tracking;
    }
    void OnCreate() override;

private:
    Engine::Task<> ShowAsync(WorldEventState state, WorldEvent worldEvent);
    // Takes the end from the event manager for a duel or the end of content, otherwise from the
    // state.
    Engine::DateTime EndOf(const WorldEventState& state) const;
    void SetupRewardContainers(const std::vector<Reward>& rewards);
    void SetupCollectEvent(const WorldEventState& state, const std::vector<Reward>& rewards);
    // Takes an index counted from 0 at the bottom, not the number written on the level.
    void ScrollRectSnapTo(std::size_t level);
    void ShowRewardPopup(const Reward& reward, Engine::Rect& rect);
    void ShowInfo();
    void Track(const char* interaction) const;

    const RewardIconFactory* _icons = nullptr;
    const RewardDataController* _rewards = nullptr;
    const OnlineEventManager* _onlineEvents = nullptr;
    const LocalizationUtil* _texts = nullptr;
    Dorvik::Events::Meta* _tracking = nullptr;
    // In the order of the rewards, bottom first; the position in this list is also the index of
    // the reward.
    std::vector<Engine::Ref<RewardContainerView>> _spawnedContainers;
    // Empty until the info button is first pressed.
    Engine::Ref<LadderEventInfoView> _info;
    // Slots 0 to 2 are filled by OnCreate, and 3 to 5 only if maxPopupView is set.
    std::array<Engine::Connection, 6> _clicks;
};
BOOST_DESCRIBE_STRUCT(RewardLadderView, (),
                      (ids, popup, mainBarView, contentRect, bottomCon, midCon, topCon, fillBar, scrollRect,
                       closeButton, infoButton, infoView, _chestContentTab, topBarCountdownText,
                       maxPopupButton, maxPopupView, maxPopupClose, maxPopupOk))

} // namespace Vorsk::Shared
