/*
 * Makes the settings views known to the component registry and the objects behind them to the
 * containers, each as a single instance. The container functions are split by lifetime:
 * AccountChange has to survive the change of scene that it brings about, while the settings
 * controller and the rating manager belong to home.
 */
#include "world/settings/Registration.h"

#include "core/CurrentApplicationSessionData.h"
#include "core/DateTimeProvider.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "core/storage/Storage.h"
#include "economy/ICurrencyInventory.h"
#include "engine/base/Application.h"
#include "engine/base/Container.h"
#include "engine/base/PlatformSignIn.h"
#include "engine/stage/ComponentType.h"
#include "levels/ILevelProgressionManager.h"
#include "online/ISignInManager.h"
#include "online/ISignInService.h"
#include "online/OnlineEnvironment.h"
#include "online/SocialRecords.h"
#include "online/StorageReloadHandler.h"
#include "people/IUserProfileManager.h"
#include "people/SupportDeskService.h"
#include "people/avatars/AvatarFactory.h"
#include "people/pets/PetFactory.h"
#include "scenes/SceneLoader.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/popups/ErrorPopupView.h"
#include "ui/popups/LegalLinks.h"
#include "ui/screen/LazyPrefab.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/screens/HomeSettingsButtonView.h"
#include "world/screens/OnlineCheck.h"
#include "world/settings/AccountChange.h"
#include "world/settings/ChooseProgressView.h"
#include "world/settings/RateUsManager.h"
#include "world/settings/RateUsView.h"
#include "world/settings/SaveProgressPopupView.h"
#include "world/settings/SettingsPopupController.h"
#include "world/settings/SettingsPopupView.h"
#include "world/settings/SignInStatusPopupView.h"

namespace Vorsk::World
{

void AddSettings(Engine::ComponentRegistry& components)
{
    components.Add<RateUsView>();
    components.Add<SettingsPopupView>();
    components.Add<SaveProgressPopupView>();
    components.Add<ChooseProgressView>();
    // The card is a component of its own, because ChooseProgressView refers to two of them.
    components.Add<ChooseProgressViewHolder>();
    components.Add<SignInStatusPopupView>();
}

void InstallAccountChange(Engine::ContainerBuilder& builder)
{
    // AccountChange takes its references bundled in Parties, so the bundle is registered as well.
    // A new member there needs a service that this container can reach.
    builder.Single<AccountChange::Parties>();
    builder.Single<AccountChange>();
}

// Follows the same pattern of a Parties beside its user. SettingsPopupController reloads the game
// through AccountChange, so InstallAccountChange must have registered that where home's container
// finds it.
void InstallSettings(Engine::ContainerBuilder& builder)
{
    builder.Single<SettingsPopupController::Parties>();
    builder.Single<SettingsPopupController>();
    builder.Single<RateUsManager::Parties>();
    builder.Single<RateUsManager>();
}

} // namespace Vorsk::World
