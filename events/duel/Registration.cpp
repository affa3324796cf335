/*
 * Makes both duel components known to the registry that the caller passes in, one Add for each
 * type, and keeps nothing.
 */
#include "events/duel/Registration.h"

#include "engine/stage/ComponentType.h"
#include "events/DuelEventManager.h"
#include "events/duel/DuelEventBottomAttachment.h"
#include "events/duel/DuelJoinPanelView.h"
#include "people/IUserProfileManager.h"

namespace Vorsk::Shared
{

void AddDuelViews(Engine::ComponentRegistry& components)
{
    components.Add<DuelEventBottomAttachment>();
    components.Add<DuelJoinPanelView>();
}

} // namespace Vorsk::Shared
