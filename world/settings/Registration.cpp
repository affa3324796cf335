#include "world/settings/Registration.h"

#include "core/CurrentApplicationSessionData.h"
#include "core/DateTimeProvider.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "core/storage/Storage.h"
#include "engine/base/Application.h"
#include "engine/base/Container.h"
#include "engine/stage/ComponentType.h"
#include "levels/ILevelProgressionManager.h"
#include "online/OnlineEnvironment.h"
#include "people/IUserProfileManager.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/popups/LegalLinks.h"
#include "ui/screen/LazyPrefab.h"
#include "world/screens/HomeSettingsButtonView.h"
#include "world/settings/RateUsManager.h"
#include "world/settings/RateUsView.h"
#include "world/settings/SettingsPopupController.h"
#include "world/settings/SettingsPopupView.h"

namespace Vorsk::World
{

void AddSettings(Engine::ComponentRegistry& components)
{
    components.Add<RateUsView>();
    components.Add<SettingsPopupView>();
}

void InstallSettings(Engine::ContainerBuilder& builder)
{
    builder.Single<SettingsPopupController::Parties>();
    builder.Single<SettingsPopupController>();
    builder.Single<RateUsManager::Parties>();
    builder.Single<RateUsManager>();
}

} // namespace Vorsk::World
