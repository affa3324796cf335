#include "economy/shop/Registration.h"

#include "economy/shop/EndlessOffersView.h"
#include "economy/shop/IRewardShow.h"
#include "economy/shop/OvrinProductView.h"
#include "economy/shop/OvrinProductViewFactory.h"
#include "economy/shop/ShopController.h"
#include "economy/shop/ShopOfferPopupView.h"
#include "economy/shop/ShopScreenStatusPopupHolder.h"
#include "economy/shop/ShopScreenView.h"
#include "economy/store/EndlessOffersManager.h"
#include "economy/store/OvrinIAPManager.h"
#include "economy/store/StoreOfferManager.h"
#include "economy/store/TimedOfferManger.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/InstallRecord.h"
#include "engine/stage/Stage.h"
#include "people/IUserProfileManager.h"
#include "people/pets/PetFactory.h"
#include "ui/lookups/LocalizationUtil.h"

namespace Vorsk::Shared
{

void AddShop(Engine::ComponentRegistry& components)
{
    components.Add<EndlessOffersView>();
    components.Add<OfferPanelView>();
    components.Add<OvrinProductView>();
    components.Add<ShopOfferPopupView>();
    components.Add<ShopScreenView>();
    components.Add<ShopScreenPopupView>();
    components.Add<ShopLoadingScreenView>();
    components.Add<ShopScreenStatusPopupHolder>();
}

void InstallShop(Engine::ContainerBuilder& builder, const std::filesystem::path& content,
                 Engine::Object& popups)
{
    Engine::InstallRecord<OvrinProductViewHolder>(builder, content, "lookups/ShopCards.json");
    builder.Single<OvrinProductViewFactory>();
    auto& popup = popups.GetInTree<ShopScreenPopupView>();
    builder.Instance(popup);
    builder.Instance(popups.GetInTree<ShopScreenStatusPopupHolder>());
    builder.Factory<ShopScreenView*()>(
        [&popup]() -> ShopScreenView*
        {
            for (ShopScreenView* view :
                 popup.Stage().Root().AllInTree<ShopScreenView>(Engine::Inactive::Skip))
                if (view != &popup)
                    return view;
            return nullptr;
        });
    builder.Single<ShopController::Parties>();
    builder.Single<ShopController>().AsSelf().As<IShopController>();
}

} // namespace Vorsk::Shared
