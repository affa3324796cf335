/*
 * Wires up the home world for the container. AddWorld passes the component registry on to the
 * folders that have types for it; InstallWorld takes a world tree that is already built, registers
 * the views found in it, and adds the services and flows that work on them. Shared pieces such as
 * the camera, the input toggler and the tutorial arrow come first, then the folders, then the
 * flows that tie them together. Services are registered here by type and get each other through
 * their constructors, so a new dependency needs a registration of its own.
 */
#include "world/Registration.h"

#include "analytics/TutorialFunnelManager.h"
#include "analytics/events/Meta.h"
#include "analytics/outside/CrashReportService.h"
#include "core/DateTimeProvider.h"
#include "core/KeyValueStore.h"
#include "core/SharedEngineCallbacks.h"
#include "core/audio/AudioBankLoader.h"
#include "core/audio/AudioService.h"
#include "core/storage/Backend.h"
#include "economy/ICurrencyInventory.h"
#include "economy/LifeManager.h"
#include "economy/shop/EndlessOffersController.h"
#include "economy/shop/EndlessOffersView.h"
#include "economy/shop/IRewardShow.h"
#include "economy/shop/OvrinProductViewFactory.h"
#include "economy/shop/ShopController.h"
#include "economy/shop/ShopOfferPopupView.h"
#include "economy/shop/StoreOfferController.h"
#include "economy/store/EndlessOffersManager.h"
#include "economy/store/OvrinIAPManager.h"
#include "economy/store/StoreOfferManager.h"
#include "economy/store/TimedOfferManger.h"
#include "engine/base/Container.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "events/CollectionManager.h"
#include "events/EndOfContentManager.h"
#include "events/GrandShow.h"
#include "events/OnlineEventManager.h"
#include "events/WorldEventManager.h"
#include "events/WorldMissionManager.h"
#include "events/ladder/EventPopups.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/LevelDataLoader.h"
#include "levels/start/LevelContextConfigurator.h"
#include "levels/start/OutOfLivesPopupController.h"
#include "levels/start/PlayButtonView.h"
#include "levels/start/PlayPopupController.h"
#include "online/OnlineEnvironment.h"
#include "online/QueuedActionService.h"
#include "people/AlertManager.h"
#include "people/IFriendManager.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "people/SupportCompensation.h"
#include "people/UserStatsManager.h"
#include "people/avatars/editor/AvatarEditorController.h"
#include "people/avatars/editor/Registration.h"
#include "people/cards/AvatarContainerView.h"
#include "people/pets/creator/PetCreatorController.h"
#include "people/pets/creator/Registration.h"
#include "scenes/ISceneLoader.h"
#include "scenes/PluginPrefabLoader.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/popups/ErrorPopupView.h"
#include "ui/popups/StatusPopupView.h"
#include "ui/popups/UpdateGamePopupView.h"
#include "ui/screen/FastForward.h"
#include "ui/screen/GlobalInputHandler.h"
#include "ui/screen/LazyPrefab.h"
#include "ui/screen/WorldInputToggler.h"
#include "ui/tutorial/ArrowPointerSystem.h"
#include "ui/tutorial/TutorialPanelView.h"
#include "ui/views/CoinCounterView.h"
#include "world/EarlyTap.h"
#include "world/EventStartPromotion.h"
#include "world/FirstFaceFlow.h"
#include "world/FirstPetFlow.h"
#include "world/GameWonFlow.h"
#include "world/HomeMusic.h"
#include "world/HomeRenewal.h"
#include "world/LevelAwards.h"
#include "world/OfferPromotion.h"
#include "world/Promotions.h"
#include "world/QueuedEventPopups.h"
#include "world/RoadIntoLevel.h"
#include "world/UnlockFlow.h"
#include "world/WorldEntryPoint.h"
#include "world/WorldScreenController.h"
#include "world/cards/SocialProfileController.h"
#include "world/effects/Registration.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/missions/Registration.h"
#include "world/missions/WorldMissionController.h"
#include "world/plugins/EventIconController.h"
#include "world/plugins/EventManager.h"
#include "world/plugins/EventPromoterController.h"
#include "world/plugins/Registration.h"
#include "world/plugins/ShowGround.h"
#include "world/plugins/WorldPluginManager.h"
#include "world/plugins/WorldRewardDelivery.h"
#include "world/screens/AlertScreenView.h"
#include "world/screens/EventBars.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/MetaTopAreaView.h"
#include "world/screens/NavBarView.h"
#include "world/screens/OnlineCheck.h"
#include "world/screens/Registration.h"
#include "world/screens/WorldUIController.h"
#include "world/settings/RateUsManager.h"
#include "world/settings/Registration.h"
#include "world/social/Registration.h"
#include "world/social/SocialGifts.h"
#include "world/social/SocialLessons.h"
#include "world/unlocks/ForeshadowBarView.h"
#include "world/unlocks/ForeshadowLadderController.h"
#include "world/unlocks/ForeshadowManager.h"
#include "world/unlocks/HomeLessons.h"
#include "world/unlocks/Registration.h"
#include "world/yard/HomeScreenController.h"
#include "world/yard/HomeScreenView.h"
#include "world/yard/HomeSequenceHandler.h"
#include "world/yard/HomeView.h"
#include "world/yard/IEventIcons.h"
#include "world/yard/InspectPetView.h"
#include "world/yard/IntroAnimation.h"
#include "world/yard/LuredPet.h"
#include "world/yard/LuresWhileAway.h"
#include "world/yard/NextLevelButton.h"
#include "world/yard/OwnHouse.h"
#include "world/yard/Registration.h"
#include "world/yard/WorldGeometryContainer.h"
#include "world/yard/YardPets.h"

#include <memory>

namespace Vorsk::World
{

namespace
{

// Joins the shop views in the tree to the controllers of the two kinds of offer. The tree must
// hold a WorldUIController that knows both shop icons, as its answers are dereferenced right away.
void InstallOffers(Engine::ContainerBuilder& builder, const Engine::Object& world)
{
    const auto& views = world.GetInTree<WorldUIController>();
    // Both offer icons come out of the same query with the same type, so the type alone could not
    // tell them apart. This one is registered as the instance; the one for the conversion offer
    // goes straight to its controller below.
    builder.Instance(*views.QueryShopIconView(Shared::FeatureId::EndlessSnakeOffer));
    builder.Instance(world.GetInTree<Shared::EndlessOffersView>());
    builder.Single<Shared::EndlessOffersController>();
    // Built by hand because of that second icon. The captures refer to the views in the world and
    // not to locals, so the factory may run after this function has returned, as long as the world
    // is alive. The other arguments are fetched from the scope when the controller is made.
    builder.Single<Shared::StoreOfferController>(
        [&icon = *views.QueryShopIconView(Shared::FeatureId::ConversionOffer),
         &popup = world.GetInTree<Shared::ShopOfferPopupView>()](Engine::Scope& scope)
        {
            return std::make_unique<Shared::StoreOfferController>(
                icon, popup, scope.Get<Shared::StoreOfferManager>(),
                scope.Get<Shared::OvrinProductCatalogue>(), scope.Get<Shared::OvrinIAPManager>(),
                scope.Get<Shared::OvrinProductViewFactory>(), scope.Get<Shared::ShopController>(),
                scope.Get<Shared::IUserProfileManager>());
        });
    // A struct of references that is registered like a service, so that OfferPromotion can take
    // its many partners as one argument. The same pair of lines returns for the flows below. A
    // member that is added to such a struct must have a type the container can resolve.
    builder.Single<OfferPromotion::Parties>();
    builder.Single<OfferPromotion>();
}

} // namespace

void AddWorld(Engine::ComponentRegistry& components)
{
    // Unlocks, home screens, yard, plugins and settings have a part here as well as an Install
    // call below; effects, missions and friends have only the latter.
    AddUnlocks(components);
    AddHomeScreens(components);
    AddYard(components);
    AddWorldPlugins(components);
    AddSettings(components);
}

// Expects the whole tree to be there: the views are looked up now, while the services that use
// them are only described to the builder.
void InstallWorld(Engine::ContainerBuilder& builder, Engine::Object& world)
{
    // What the folders below share.
    builder.Instance(world);
    builder.Instance(world.GetInTree<Engine::Camera>());
    // Has to be one for the whole world: QueuedEventPopups asks it whether anything is locked, and
    // would not notice a lock that was set on another one.
    builder.Single<Shared::WorldInputToggler>();
    builder.Single<Shared::FastForward>();
    builder.Single<Shared::LazyPrefabLoader>();
    // The tree needs a node at this path, since the result is dereferenced at once. The arrow and
    // the panel must both lie under it.
    const Engine::Object& popups = *world.FindPath("Popups"); // some pages have lessons of their own
    builder.Instance(popups.GetInTree<Shared::TutorialArrowView>());
    builder.Instance(popups.GetInTree<Shared::TutorialPanelView>());
    builder.Instance(world.GetInTree<Shared::AvatarContainerView>());
    builder.Single<Shared::ArrowPointerSystem>();

    InstallUnlocks(builder, world);
    InstallHomeScreens(builder, world);
    InstallHomeEffects(builder, world);
    InstallYard(builder, world);
    InstallWorldPlugins(builder, world);
    InstallMissions(builder, world);
    InstallFriends(builder, world);
    InstallSettings(builder);
    // Also brings OfferPromotion, which Promotions takes in its constructor.
    InstallOffers(builder, world);
    Shared::InstallAvatarEditor(builder);
    Shared::InstallPetCreator(builder, world);
    builder.Single<SocialProfileController::Parties>();
    // One object under two types: who only needs the cards can ask for the interface and still
    // gets the same controller.
    builder.Single<SocialProfileController>().AsSelf().As<Shared::IPlayerCards>();

    builder.Instance(world.GetInTree<Shared::SoftUpdateGamePopupView>());
    builder.Instance(world.GetInTree<Shared::StatusPopupView>());
    builder.Single<LevelAwards::Parties>();
    // A single one matters here, as it keeps state between calls: the connections made by InitBars
    // and the animations that still run. A second one would not follow progress until its own
    // InitBars, and both would then set the same bar.
    builder.Single<LevelAwards>();
    builder.Single<RoadIntoLevel::Parties>();
    builder.Single<RoadIntoLevel>();
    builder.Single<WorldScreenController::Parties>();
    builder.Single<WorldScreenController>();
    builder.Single<FirstPetFlow::Parties>();
    builder.Single<FirstPetFlow>();
    builder.Single<FirstFaceFlow>();
    builder.Single<GameWonFlow>();
    builder.Single<UnlockFlow::Parties>();
    builder.Single<UnlockFlow>();
    // Its Tick opens nothing until somebody has called Begin, so registering it does not yet let
    // popups through.
    builder.Single<QueuedEventPopups>();
    builder.Single<EarlyTap>();
    builder.Single<EventStartPromotion>();
    builder.Single<HomeMusic>();
    builder.Single<HomeRenewal::Parties>();
    builder.Single<HomeRenewal>();
    // Has no Parties struct: its constructor takes each partner by itself, as that of
    // QueuedEventPopups does. A new partner there means a new constructor parameter and no change
    // here, if its type is already registered.
    builder.Single<Promotions>();
    builder.Single<WorldEntryPoint::Parties>();
    builder.Single<WorldEntryPoint>();
}

} // namespace Vorsk::World
