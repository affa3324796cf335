#include "people/cards/Registration.h"

#include "engine/stage/ComponentType.h"
#include "people/IUserProfileManager.h"
#include "people/avatars/AvatarFactory.h"
#include "people/cards/AvatarContainerView.h"
#include "people/cards/MetaSwipe.h"
#include "ui/lookups/LocalizationUtil.h"

namespace Vorsk::Shared
{

void AddPlayerCards(Engine::ComponentRegistry& components)
{
    components.Add<AvatarContainerView>();
    components.Add<MetaSwipe>();
}

} // namespace Vorsk::Shared
