#pragma once

#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "events/OnlineEventRecords.h"
#include "events/duel/DuelEventBottomAttachment.h"
#include "events/duel/DuelJoinPanelView.h"
#include "events/ladder/EventBarView.h"
#include "world/plugins/IWorldPlugin.h"

#include <boost/describe/class.hpp>

#include <optional>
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
class DuelEventManager;
class EventPopups;
class GenericEventJoinView;
class IFeatureUnlockManager;
class OnlineEventManager;
class PlayPopupController;
class WorldEventManager;

namespace Online
{
class IConnectionHandler;
}
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class EventIconController;
class HomeScreenView;
class OfferSearch;
class WorldEffectSequencer;
class WorldPluginManager;

// While the server's duels run, some levels are played against another player, and won duels lead up a ladder
// of rewards. What they bring is booked with the level: this announces duels, and shows what has come of
// them.
class DuelWorldPlugin : public Engine::Component, public IWorldPlugin
{
public:
    struct Parties
    {
        WorldPluginManager& Plugins;
        EventIconController& EventIcons;
        HomeScreenView& HomeScreen;
        WorldEffectSequencer& Effects;
        Shared::EventPopups& EventPopups;
        Shared::GenericEventJoinView& Join;
        Shared::PlayPopupController& PlayPopup;
        Shared::DuelEventManager& Duels;
        Shared::WorldEventManager& Events;
        Shared::OnlineEventManager& OnlineEvents;
        const Shared::IFeatureUnlockManager& Features;
        const Shared::Online::IConnectionHandler& Connection;
        const OfferSearch& Offers;
        const Core::IDateTimeProvider& Dates;
        Dorvik::Events::Meta& Tracking;
    };

    Engine::Ref<Shared::EventBarView> eventBarView;
    Engine::Ref<Shared::DuelEventBottomAttachment> duelEventBottom;
    Engine::Ref<Shared::DuelJoinPanelView> genericEventJoinView;

    Engine::Task<> Configure(Shared::Online::PluginConfig pluginConfig) override;
    Engine::Task<> OnEventHandout(const Shared::GameToWorldContext& level,
                                  Engine::Completion<>& skip) override;
    // How to join until the first duel is won, and the ladder from then on.
    Engine::Task<> OpenModal() override;

    void Construct(const Parties& parties) { _with = &parties; }
    void OnDestroy() override;

private:
    Engine::Task<> OfferAsync(std::string id);
    Engine::Task<> OfferLaterAsync(std::string id);
    void FollowOffer(const std::optional<Shared::OnlineEventInfo>& offer);
    void RegisterEvent();
    // What the player wins counts until the offer ends.
    void JoinOfflineCounter(Engine::DateTime endTime);
    Engine::Task<> FetchServerDuels();
    void ShowThatItIsOver();
    Engine::Task<> OnPlayPopupShow();
    Engine::Task<> FindDuelAsync();
    Engine::Task<> ShowLadderAsync();

    const Parties* _with = nullptr;
    Engine::Connection _clicked;
    Engine::Connection _playPopupShown;
    Engine::Connection _roundBegan;
    Engine::TaskScope _search;
    Engine::TaskScope _ladder; // while it is open
};
BOOST_DESCRIBE_STRUCT(DuelWorldPlugin, (), (eventBarView, duelEventBottom, genericEventJoinView))

} // namespace Vorsk::World
