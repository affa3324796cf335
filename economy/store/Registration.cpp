/*
 * Registers the store's tables, catalogue, purchases and offers with the container. The tables
 * come first; the product inventory is built from them, and the catalogue and the reward data from
 * that inventory and a table of their own. The managers are registered without a factory.
 */
#include "economy/store/Registration.h"

#include "analytics/events/Meta.h"
#include "core/DateTimeProvider.h"
#include "core/KeyValueStore.h"
#include "core/LastKnownPlaySessionHandler.h"
#include "core/Random.h"
#include "economy/ICurrencyInventory.h"
#include "economy/store/ContentTables.h"
#include "economy/store/EndlessOffersManager.h"
#include "economy/store/OvrinIAPManager.h"
#include "economy/store/PurchaseHistoryManager.h"
#include "economy/store/StoreOfferManager.h"
#include "economy/store/TimedOfferManger.h"
#include "engine/base/Container.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Store.h"
#include "levels/ILevelProgressionManager.h"
#include "online/IRPCHandler.h"
#include "online/OnlineEnvironment.h"

#include <memory>

namespace Vorsk::Shared
{

using Engine::Scope;

void InstallStore(Engine::ContainerBuilder& builder, const std::filesystem::path& content)
{
    // Loaded during this call and not in a factory, so an exception from loading comes before
    // anything here is registered.
    builder.Instance(std::make_unique<ContentTables>(LoadContentTables(content)));
    // Needs a factory, because the constructor gets one table out of ContentTables and not the
    // whole.
    builder.Single<ProductInventoryController>(
        [](Scope& scope)
        { return std::make_unique<ProductInventoryController>(scope.Get<ContentTables>().products); });
    builder.Single<OvrinProductCatalogue>(
        [](Scope& scope)
        {
            return std::make_unique<OvrinProductCatalogue>(scope.Get<ProductInventoryController>(),
                                                           scope.Get<ContentTables>().ovrinProducts);
        });
    builder.Single<RewardDataController>(
        [](Scope& scope)
        {
            return std::make_unique<RewardDataController>(scope.Get<ProductInventoryController>(),
                                                          scope.Get<ContentTables>().payouts);
        });
    // Registered under both types, as the offer managers ask for the interface.
    builder.Single<PurchaseHistoryManager>().AsSelf().As<IPurchaseHistoryManager>();
    // Gathers the references that the constructor of OvrinIAPManager takes as its single argument.
    builder.Single<OvrinIAPManager::Parties>();
    builder.Single<OvrinIAPManager>();
    builder.Single<StoreOfferManager>();
    builder.Single<TimedOfferManger>();
    builder.Single<EndlessOffersManager>();
}

} // namespace Vorsk::Shared
