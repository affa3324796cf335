#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "events/ladder/EventBarView.h"
#include "events/races/PlayPopupBottomRace.h"
#include "events/races/RaceJoinPanelView.h"
#include "online/EventId.h"
#include "world/plugins/IWorldPlugin.h"

#include <boost/describe/class.hpp>

#include <string>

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
class GenericEventJoinView;
class IFeatureUnlockManager;
class ILevelProgressionManager;
class OnlineEventManager;
class PlayPopupView;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class EventIconController;
class EventManager;
class EventPromoterController;
class OfferSearch;
class WorldPluginManager;

// A race in which players win levels against each other: over hurdles, which who loses a level leaves, or the
// long run. Levels count without its help; it lets the player join, see how the race stands, and take the
// prize.
class RaceWorldPlugin : public Engine::Component, public IWorldPlugin
{
public:
    struct Parties
    {
        WorldPluginManager& Plugins;
        EventManager& EventManager;
        EventIconController& EventIcons;
        EventPromoterController& Promoter;
        Shared::GenericEventJoinView& JoinPopup;
        Shared::PlayPopupView& PlayPopupView;
        Shared::OnlineEventManager& OnlineEvents;
        const Shared::IFeatureUnlockManager& Features;
        const Shared::ILevelProgressionManager& Progression;
        const OfferSearch& Offers;
        const Core::IDateTimeProvider& Dates;
        Dorvik::Events::Meta& Tracking;
    };

    Shared::Online::EventId eventId = Shared::Online::EventId::None;
    std::string trackedAs; // touches of the icon
    Engine::Ref<Shared::EventBarView> eventBarView;
    Engine::Ref<Shared::RaceJoinPanelView> genericJoinView;
    Engine::Ref<Shared::PlayPopupBottomRace> bottomLadder;

    Engine::Task<> Configure(Shared::Online::PluginConfig pluginConfig) override;
    // The leaderboard, or the popup for joining.
    Engine::Task<> OpenModal() override { return Run(OpenAsync()); }

    void Construct(const Parties& parties) { _with = &parties; }
    void OnDestroy() override;

private:
    Engine::Task<> OfferAsync(std::string id);
    Engine::Task<> OfferLaterAsync(std::string id);
    void RegisterEvents();
    void CountDown();
    void UnRegisterEvents();
    Engine::Task<> AwaitEndAsync();
    // There is a race to look at or to join. Nobody joins one who has no level to win.
    bool HasRace() const;
    void OnIconClicked();
    Engine::Task<> JoinAsync();
    Engine::Task<> OpenAsync();
    Engine::Task<> ShowLeaderboardAsync(bool isFirstTime);

    const Parties* _with = nullptr;
    bool _isOffered = false;
    bool _isOpen = false;
    bool _hasOpened = false; // in this visit
    Engine::Connection _clicked;
};
BOOST_DESCRIBE_STRUCT(RaceWorldPlugin, (), (eventId, trackedAs, eventBarView, genericJoinView, bottomLadder))

} // namespace Vorsk::World
