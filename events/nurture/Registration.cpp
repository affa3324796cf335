/*
 * Adds the three views of this event to the component registry it is given; the registry comes
 * from the caller, and nothing is kept here.
 */
#include "events/nurture/Registration.h"

#include "core/audio/AudioService.h"
#include "engine/stage/ComponentType.h"
#include "events/ladder/IRewardFlights.h"
#include "events/nurture/FullYardPanelView.h"
#include "events/nurture/GoldenHeartPopupView.h"
#include "events/nurture/NurtureBowlView.h"
#include "people/SaveLureManager.h"
#include "people/pets/PetFactory.h"
#include "ui/screen/WorldInputToggler.h"

namespace Vorsk::Shared
{

void AddNurtureViews(Engine::ComponentRegistry& components)
{
    components.Add<FullYardPanelView>();
    components.Add<GoldenHeartPopupView>();
    components.Add<NurtureBowlView>();
}

} // namespace Vorsk::Shared
