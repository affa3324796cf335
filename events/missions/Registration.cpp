/*
 * Adds the two view types of the missions' page, the row and the page around it, to the registry
 * passed in.
 */
#include "events/missions/Registration.h"

#include "engine/stage/ComponentType.h"
#include "events/missions/WorldMissionView.h"
#include "ui/lookups/GoalIconFactory.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/screen/GlobalInputHandler.h"

namespace Vorsk::Shared
{

void AddMissions(Engine::ComponentRegistry& components)
{
    components.Add<MissionView>();
    components.Add<WorldMissionView>();
}

} // namespace Vorsk::Shared
