#include "people/social/Registration.h"

#include "core/VorskHaptics.h"
#include "engine/stage/ComponentType.h"
#include "people/IUserProfileManager.h"
#include "people/avatars/AvatarFactory.h"
#include "people/social/GroltToasterView.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UISpriteLookup.h"

namespace Vorsk::Shared
{

void AddSocial(Engine::ComponentRegistry& components)
{
    components.Add<GroltToasterView>();
}

} // namespace Vorsk::Shared
