#include "world/settings/Registration.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/base/Application.h"
#include "engine/base/Container.h"
#include "engine/stage/ComponentType.h"
#include "online/OnlineEnvironment.h"
#include "people/IUserProfileManager.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/popups/LegalLinks.h"
#include "ui/screen/LazyPrefab.h"
#include "world/screens/HomeSettingsButtonView.h"
#include "world/settings/SettingsPopupController.h"
#include "world/settings/SettingsPopupView.h"

namespace Vorsk::World
{

void AddSettings(Engine::ComponentRegistry& components)
{
    components.Add<SettingsPopupView>();
}

void InstallSettings(Engine::ContainerBuilder& builder)
{
    builder.Single<SettingsPopupController::Parties>();
    builder.Single<SettingsPopupController>();
}

} // namespace Vorsk::World
