/*
 * Makes the views of races known to the engine's component registry. AddRaces does nothing else:
 * it names one type after the other and keeps no state of its own. A new race view has to be added
 * here as well, with the header that defines it.
 */
#include "events/races/Registration.h"

#include "core/audio/AudioService.h"
#include "engine/stage/ComponentType.h"
#include "events/IOnlineEventManager.h"
#include "events/RaceManagers.h"
#include "events/races/AgilityLeaderboardItemView.h"
#include "events/races/AgilityRaceLeaderboardView.h"
#include "events/races/EnduranceLeaderboardView.h"
#include "events/races/LeaderboardItemView.h"
#include "events/races/PlayPopupBottomRace.h"
#include "events/races/PlayPopupBottomRaceLeaderboard.h"
#include "events/races/RaceJoinPanelView.h"
#include "events/races/RaceSwipeView.h"
#include "people/IUserProfileManager.h"
#include "people/avatars/AvatarFactory.h"
#include "people/pets/PetFactory.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UIFontMaterialLookup.h"

namespace Vorsk::Shared
{

void AddRaces(Engine::ComponentRegistry& components)
{
    components.Add<AgilityLeaderboardItemView>();
    components.Add<AgilityRaceLeaderboardView>();
    components.Add<EnduranceLeaderboardView>();
    // It has no header of its own in the list above; its declaration comes in with one of the
    // others.
    components.Add<EnduranceTopPlaceView>();
    components.Add<LeaderboardItemView>();
    components.Add<PlayPopupBottomRace>();
    components.Add<PlayPopupBottomRaceLeaderboard>();
    components.Add<RaceJoinPanelView>();
    components.Add<RaceSwipeView>();
}

} // namespace Vorsk::Shared
