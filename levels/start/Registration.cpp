/*
 * Brings the way into a level into the game in two steps. AddLevelStart makes the component types
 * known to the registry, and InstallLevelStart puts the popup views and the objects that work with
 * them into the container. The views are found in an object tree that exists already, while the
 * rest is named by type for the container to build.
 */
#include "levels/start/Registration.h"

#include "analytics/TutorialFunnelManager.h"
#include "analytics/events/Meta.h"
#include "core/DateTimeProvider.h"
#include "core/KeyValueStore.h"
#include "core/MeasureTime.h"
#include "core/Random.h"
#include "core/audio/AudioService.h"
#include "core/storage/Backend.h"
#include "economy/ICurrencyInventory.h"
#include "economy/IPetYard.h"
#include "economy/LifeManager.h"
#include "economy/shop/ShopScreenView.h"
#include "engine/base/Container.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Object.h"
#include "events/IEndOfContentTargets.h"
#include "events/IOnlineEventManager.h"
#include "events/PetWhereabouts.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/LevelDataLoader.h"
#include "levels/start/BannerPlace.h"
#include "levels/start/BuyBoosterPopupView.h"
#include "levels/start/LevelContextConfigurator.h"
#include "levels/start/LifeBarView.h"
#include "levels/start/OutOfLivesPopupController.h"
#include "levels/start/OutOfLivesView.h"
#include "levels/start/PlayPopupController.h"
#include "levels/start/PlayPopupView.h"
#include "levels/start/PlayersStakes.h"
#include "people/ExtraLifeManager.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "people/avatars/AvatarFactory.h"
#include "people/pets/PetFactory.h"
#include "scenes/ISceneLoader.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/lookups/GoalIconFactory.h"
#include "ui/lookups/LastSeenStreakContainer.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UIFontMaterialLookup.h"
#include "ui/screen/GlobalInputHandler.h"
#include "ui/screen/Navigation.h"
#include "ui/views/CoinCounterView.h"

namespace Vorsk::Shared
{

// Adds types and creates no component. A new component of this folder's templates needs its line
// here, helper views such as TargetItemView included, not just the panels that hold them.
void AddLevelStart(Engine::ComponentRegistry& components)
{
    components.Add<BannerPlace>();
    components.Add<BoosterPanel>();
    components.Add<BuyBoosterPopupView>();
    components.Add<DialoguePanelView>();
    components.Add<LifeBarView>();
    components.Add<MultiplierView>();
    components.Add<OutOfLivesView>();
    components.Add<PetPanelView>();
    components.Add<PlayButtonView>();
    components.Add<PlayPopupView>();
    components.Add<PreGameBoosterItemView>();
    components.Add<StreakPanelView>();
    components.Add<TargetItemView>();
    components.Add<TargetPanelView>();
}

// CoinCounterView is looked up here but not added by AddLevelStart, so its type has to be
// registered elsewhere.
void InstallLevelStart(Engine::ContainerBuilder& builder, Engine::Object& popups)
{
    // These lookups run during the call, so the popups must already be below the object that is
    // passed in.
    builder.Instance(popups.GetInTree<PlayPopupView>());
    builder.Instance(popups.GetInTree<BuyBoosterPopupView>());
    builder.Instance(popups.GetInTree<OutOfLivesView>());
    builder.Instance(popups.GetInTree<CoinCounterView>());
    builder.Single<LastSeenStreakContainer>();
    builder.Single<LevelContextConfigurator>();
    // Its constructor loads the saved stakes, so the record's storage must be usable by the time
    // this is built.
    builder.Single<PlayersStakes>();
    // Nested in PlayPopupController, but a registration of its own.
    builder.Single<PlayPopupController::Parties>();
    builder.Single<PlayPopupController>();
    builder.Single<OutOfLivesPopupController>();
}

} // namespace Vorsk::Shared
