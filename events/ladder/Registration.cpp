/*
 * Makes the event views known to the component registry in one place. RewardLadderView
 * instantiates templates and asks them for a RewardContainerView and a LadderEventInfoView, so
 * those two are registered next to the view that looks them up.
 */
#include "events/ladder/Registration.h"

#include "analytics/events/Meta.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/ComponentType.h"
#include "events/OnlineEventManager.h"
#include "events/WorldEventManager.h"
#include "events/ladder/EventBarView.h"
#include "events/ladder/EventPopups.h"
#include "events/ladder/EventStartView.h"
#include "events/ladder/EventTutorialView.h"
#include "events/ladder/GenericEventJoinView.h"
#include "events/ladder/GenericEventPanelView.h"
#include "events/ladder/IRewardFlights.h"
#include "events/ladder/LadderEventInfoView.h"
#include "events/ladder/RewardContainerView.h"
#include "events/ladder/RewardLadderView.h"
#include "events/ladder/RewardPanelView.h"
#include "events/ladder/TakeoverPopupView.h"
#include "levels/start/PlayButtonView.h"
#include "people/pets/PetFactory.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/popups/AboveDimmer.h"

namespace Vorsk::Shared
{

void AddEventViews(Engine::ComponentRegistry& components)
{
    // Some view headers only forward-declare what their Construct takes, as RewardPanelView.h does
    // with IRewardFlights. The includes above bring in the full types, so a new Construct
    // parameter may need its header added here.
    components.Add<EventBarView>();
    components.Add<EventPopups>();
    components.Add<EventStartView>();
    components.Add<EventTutorialView>();
    components.Add<GenericEventJoinView>();
    components.Add<GenericEventPanelView>();
    components.Add<LadderEventInfoView>();
    components.Add<RewardContainerView>();
    components.Add<RewardLadderView>();
    components.Add<RewardPanelView>();
    components.Add<TakeoverPopupView>();
}

} // namespace Vorsk::Shared
