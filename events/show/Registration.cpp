/*
 * Makes the two views of the show, the ceremony and the leaderboard, known to the component
 * registry, so both headers are needed here.
 */
#include "events/show/Registration.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/ComponentType.h"
#include "events/ladder/IRewardFlights.h"
#include "events/show/EndOfContentCeremonyView.h"
#include "events/show/EndOfContentLeaderboardView.h"

namespace Vorsk::Shared
{

void AddShowViews(Engine::ComponentRegistry& components)
{
    components.Add<EndOfContentCeremonyView>();
    components.Add<EndOfContentLeaderboardView>();
}

} // namespace Vorsk::Shared
