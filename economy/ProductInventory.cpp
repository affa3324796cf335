#include "economy/ProductInventory.h"

#include "engine/base/Errors.h"

namespace Vorsk::Shared
{

ProductInventoryController::ProductInventoryController(std::span<const ProductInventoryData> products)
{
    for (const ProductInventoryData& row : products)
        if (!_products.emplace(row.productName, UnpackProduct(row)).second)
            throw Engine::ArgumentError("The product " + row.productName + " is listed twice");
}

ConsumableAmount ProductInventoryController::UnpackProduct(const ProductInventoryData& row)
{
    if (row.time.TimeSpan() > SerializableTimeSpan::Span())
        return {row.consumableType, row.time.TimeSpan()};
    return {row.consumableType, row.amount};
}

const ConsumableAmount& ProductInventoryController::GetProduct(const std::string& productName) const
{
    const auto found = _products.find(productName);
    if (found == _products.end())
        throw Engine::KeyNotFoundError("There is no product " + productName);
    return found->second;
}

std::vector<ConsumableAmount>
ProductInventoryController::GetProducts(std::span<const std::string> productNames) const
{
    std::vector<ConsumableAmount> products;
    for (const std::string& name : productNames)
        products.push_back(GetProduct(name));
    return products;
}

} // namespace Vorsk::Shared
