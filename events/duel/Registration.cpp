#include "events/duel/Registration.h"

#include "engine/stage/ComponentType.h"
#include "events/DuelEventManager.h"
#include "events/duel/DuelEventBottomAttachment.h"
#include "people/IUserProfileManager.h"

namespace Vorsk::Shared
{

void AddDuelViews(Engine::ComponentRegistry& components)
{
    components.Add<DuelEventBottomAttachment>();
}

} // namespace Vorsk::Shared
