/*
 * Tells the container how to build the friends' page. The views are looked up in the scene and
 * registered as existing instances, while the controllers are registered by type together with
 * their Parties, the structures of references through which they reach the views, the managers and
 * one another. SocialGifts and SocialGiftSending connect their listeners in Start and not in their
 * constructors, so creating them is not enough to make them react to touches.
 */
#include "world/social/Registration.h"

#include "analytics/events/Meta.h"
#include "core/DateTimeProvider.h"
#include "core/storage/Storage.h"
#include "economy/ICurrencyInventory.h"
#include "economy/LifeManager.h"
#include "economy/shop/OvrinProductViewFactory.h"
#include "economy/shop/ShopController.h"
#include "engine/base/Container.h"
#include "engine/base/Sharing.h"
#include "engine/stage/Stage.h"
#include "events/PetWhereabouts.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/start/PlayPopupController.h"
#include "online/IInboxManager.h"
#include "online/IRPCHandler.h"
#include "online/OnlineEnvironment.h"
#include "people/AlertManager.h"
#include "people/BackToSocialManager.h"
#include "people/ExtraLifeManager.h"
#include "people/IFriendManager.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "people/SocialGiftManager.h"
#include "people/UserInteractionHistoryManager.h"
#include "people/social/SocialContactRequestView.h"
#include "people/social/SocialContactView.h"
#include "people/social/SocialScreenView.h"
#include "people/social/SocialSearchView.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/screen/GlobalInputHandler.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/cards/SocialProfileController.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/NavBarView.h"
#include "world/screens/OnlineCheck.h"
#include "world/screens/WorldUIController.h"
#include "world/social/SocialGiftSending.h"
#include "world/social/SocialGifts.h"
#include "world/social/SocialLessons.h"
#include "world/social/SocialRequests.h"
#include "world/social/SocialRevenge.h"
#include "world/social/SocialScreenController.h"
#include "world/social/SocialSearch.h"
#include "world/yard/HomeScreenView.h"

namespace Vorsk::World
{

// The views have to be in the tree of the scene that is handed in, since they are looked up at
// once, while the builder is being filled.
void InstallFriends(Engine::ContainerBuilder& builder, const Engine::Object& scene)
{
    builder.Instance(scene.GetInTree<Shared::SocialScreenView>());
    builder.Instance(scene.GetInTree<Shared::SocialContactView>());
    builder.Instance(scene.GetInTree<Shared::SocialContactRequestView>());
    builder.Instance(scene.GetInTree<Shared::SocialSearchView>());
    builder.Instance(scene.GetInTree<Shared::SocialUnlockStatusPopupView>());
    // A Parties goes in beside the class that takes it. Its members are references and cannot be
    // left unset, so a type added to one needs a registration as well, here or with the other
    // screens.
    builder.Single<SocialScreenController::Parties>();
    builder.Single<SocialScreenController>();
    builder.Single<SocialRequests::Parties>();
    builder.Single<SocialRequests>();
    // SocialGifts copies its Parties, but the copy still refers to the same objects, which must
    // live as long as it does. The same holds for SocialGiftSending.
    builder.Single<SocialGifts::Parties>();
    builder.Single<SocialGifts>();
    // Also needs the shop, the navigation bar and the top area, which are not registered in this
    // function.
    builder.Single<SocialGiftSending::Parties>();
    builder.Single<SocialGiftSending>();
    builder.Single<SocialRevenge::Parties>();
    builder.Single<SocialRevenge>();
    builder.Single<SocialSearch::Parties>();
    builder.Single<SocialSearch>();
    builder.Single<SocialLessons::Parties>();
    builder.Single<SocialLessons>();
}

} // namespace Vorsk::World
