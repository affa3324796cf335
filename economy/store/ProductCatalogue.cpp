/*
 * Turns the rows of the product table into products with their payouts, and builds the names under
 * which the store knows the prices. The constructor fills the list once, and the lookups hand out
 * pointers into it, so these last no longer than the catalogue.
 */
#include "economy/store/ProductCatalogue.h"

#include "engine/base/Errors.h"
#include "engine/base/Record.h"

#include <algorithm>

namespace Vorsk::Shared
{

std::string ToExternalProductId(OvrinProductPrice price, const std::string& storePackageId)
{
    const std::string name(Engine::EnumName(price));
    if (name.empty())
        throw Engine::ArgumentOutOfRangeError("price", "There is no such price");
    // Goes by the name, not the value: IAP6 has the value 5, but substr(3) leaves "6", which gives
    // ".iap_6" after the package id.
    return storePackageId + (price == OvrinProductPrice::Free ? ".free" : ".iap_" + name.substr(3));
}

OvrinProductCatalogue::OvrinProductCatalogue(const ProductInventoryController& products,
                                             std::span<const OvrinProductCatalogueData> rows)
{
    for (const OvrinProductCatalogueData& row : rows)
    {
        // Searches the rows taken so far, so the second of two equal ids throws.
        if (GetOvrinProduct(row.productId))
            throw Engine::ArgumentError("The product " + std::to_string(static_cast<int>(row.productId)) +
                                        " is listed twice");
        _products.push_back(
            {row.productId, row.bundleKey, row.price, products.GetProducts(row.rewards), row.category});
    }
}

const OvrinProduct* OvrinProductCatalogue::GetOvrinProduct(OvrinProductId productId) const
{
    const auto found = std::ranges::find(_products, productId, &OvrinProduct::Id);
    return found == _products.end() ? nullptr : &*found;
}

std::vector<const OvrinProduct*> OvrinProductCatalogue::ByCategory(OvrinProductCategory category) const
{
    std::vector<const OvrinProduct*> products;
    for (const OvrinProduct& product : _products)
        if (product.Category == category)
            products.push_back(&product);
    if (products.empty())
        throw Engine::KeyNotFoundError("The category has no products");
    return products;
}

} // namespace Vorsk::Shared
