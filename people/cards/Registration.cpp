/*
 * Makes four component types known to the registry: the framed avatar, the sweeping band, the
 * profile card and the bait picture. Each type is added by name, so a further component needs a
 * line of its own.
 */
#include "people/cards/Registration.h"

#include "core/audio/AudioService.h"
#include "engine/stage/ComponentType.h"
#include "people/IUserProfileManager.h"
#include "people/avatars/AvatarFactory.h"
#include "people/cards/AvatarContainerView.h"
#include "people/cards/MetaSwipe.h"
#include "people/cards/PlayerProfileView.h"
#include "people/cards/RivalsBait.h"
#include "people/pets/PetFactory.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UISpriteLookup.h"

namespace Vorsk::Shared
{

void AddPlayerCards(Engine::ComponentRegistry& components)
{
    components.Add<AvatarContainerView>();
    components.Add<MetaSwipe>();
    components.Add<PlayerProfileView>();
    components.Add<RivalsBait>();
}

} // namespace Vorsk::Shared
