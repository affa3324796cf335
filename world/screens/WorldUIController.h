#pragma once

#include "engine/base/OrderedMap.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "events/ladder/EventBarView.h"
#include "levels/FeatureId.h"
#include "online/EventId.h"
#include "people/cards/MetaSwipe.h"
#include "ui/popups/StatusPopupView.h"
#include "ui/views/EventIconView.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>

namespace Vorsk::World
{

enum class SwipeType : std::int32_t
{
    Normal = 0,
    SocialGift = 1,
    Revenged = 2
};
BOOST_DESCRIBE_ENUM(SwipeType, Normal, SocialGift, Revenged)

// Finds what home has of one kind for several events, offers or occasions. What there is once, the scene's
// services find by its class; popups that are made when they are first needed come from the LazyPrefabLoader.
class WorldUIController : public Engine::Component
{
public:
    Engine::OrderedMap<SwipeType, Engine::Ref<Shared::MetaSwipe>> Swipes;
    Engine::OrderedMap<Shared::FeatureId, Engine::Ref<Shared::OfferEventIconView>> OfferIcons;
    Engine::OrderedMap<Shared::Online::EventId, Engine::Ref<Shared::EventBarView>> EventBars;

    Engine::Ref<Shared::StatusPopupView> slotsFullPopup; // the player can have no more friends

    Shared::MetaSwipe& QuerySwipeView(SwipeType type) const { return *Swipes.at(type); }
    // Nothing for an offer or event that has none.
    Shared::OfferEventIconView* QueryShopIconView(Shared::FeatureId offer) const
    {
        return Find(OfferIcons, offer);
    }
    Shared::EventBarView* QueryEventView(Shared::Online::EventId event) const
    {
        return Find(EventBars, event);
    }

private:
    template <class Id, class View>
    static View* Find(const Engine::OrderedMap<Id, Engine::Ref<View>>& views, Id id)
    {
        const auto found = views.find(id);
        return found == views.end() ? nullptr : found->second.Get();
    }
};
BOOST_DESCRIBE_STRUCT(WorldUIController, (), (Swipes, OfferIcons, EventBars, slotsFullPopup))

} // namespace Vorsk::World
