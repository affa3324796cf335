#pragma once

#include "economy/Consumables.h"
#include "economy/ProductInventory.h"
#include "economy/store/OvrinProductId.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

// What the platform's store sells: prices, not products. The numbers in the names are those of the store.
enum class OvrinProductPrice : std::int32_t
{
    Free = 0,
    IAP1 = 1,
    IAP2 = 2,
    IAP3 = 3,
    IAP4 = 4,
    IAP6 = 5,
    IAP8 = 6,
    IAP10 = 7,
    IAP15 = 8,
    IAP20 = 9,
    IAP30 = 10,
    IAP40 = 11,
    IAP55 = 12,
    IAP80 = 13,
    IAP100 = 14
};
BOOST_DESCRIBE_ENUM(OvrinProductPrice, Free, IAP1, IAP2, IAP3, IAP4, IAP6, IAP8, IAP10, IAP15, IAP20, IAP30,
                    IAP40, IAP55, IAP80, IAP100)

enum class OvrinProductCategory : std::int32_t
{
    Base = 0,
    BaseOffer = 1,
    Conversion = 2,
    Snake = 3,
    Gift = 4,
    Egp = 5
};
BOOST_DESCRIBE_ENUM(OvrinProductCategory, Base, BaseOffer, Conversion, Snake, Gift, Egp)

// The store's name of a price: the app's own id there, and ".iap_10". Throws an ArgumentOutOfRangeError.
std::string ToExternalProductId(OvrinProductPrice price, const std::string& storePackageId);

struct OvrinProductCatalogueData
{
    OvrinProductId productId{};
    std::string bundleKey;
    // A row without them must not be taken for a gift in the shop.
    OvrinProductPrice price{-1};
    std::vector<std::string> rewards;
    OvrinProductCategory category{-1};
};
BOOST_DESCRIBE_STRUCT(OvrinProductCatalogueData, (), (productId, bundleKey, price, rewards, category))

struct OvrinProduct
{
    OvrinProductId Id{};
    std::string NameKey; // of its name in the table "default"
    OvrinProductPrice ProductPrice{};
    std::vector<ConsumableAmount> Payout;
    OvrinProductCategory Category{};
};

// Everything that can be bought.
class OvrinProductCatalogue
{
public:
    // Throws when an id comes twice or a product is unknown.
    OvrinProductCatalogue(const ProductInventoryController& products,
                          std::span<const OvrinProductCatalogueData> rows);

    // Null when there is none.
    const OvrinProduct* GetOvrinProduct(OvrinProductId productId) const;
    // In the order of the table. Throws a KeyNotFoundError for a category without products.
    std::vector<const OvrinProduct*> ByCategory(OvrinProductCategory category) const;
    const std::vector<OvrinProduct>& All() const { return _products; }

private:
    std::vector<OvrinProduct> _products;
};

} // namespace Vorsk::Shared
