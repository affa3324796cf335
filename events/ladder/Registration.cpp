#include "events/ladder/Registration.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/ComponentType.h"
#include "events/ladder/EventBarView.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/lookups/UISpriteLookup.h"

namespace Vorsk::Shared
{

void AddEventViews(Engine::ComponentRegistry& components)
{
    components.Add<EventBarView>();
}

} // namespace Vorsk::Shared
