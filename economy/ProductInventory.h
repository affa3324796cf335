#pragma once

#include "economy/Consumables.h"
#include "economy/SerializableTimeSpan.h"

#include <boost/describe/class.hpp>

#include <map>
#include <span>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

// A gift with a name, which the catalogue and the rewards put together.
struct ProductInventoryData
{
    std::string productName;
    Consumable consumableType{};
    SerializableTimeSpan time; // of what is given for a time; the amount counts without one
    std::int32_t amount = 0;
};
BOOST_DESCRIBE_STRUCT(ProductInventoryData, (), (productName, consumableType, time, amount))

class ProductInventoryController
{
public:
    // Throws an ArgumentError when a name comes twice.
    explicit ProductInventoryController(std::span<const ProductInventoryData> products);

    static ConsumableAmount UnpackProduct(const ProductInventoryData& row);
    // Throws a KeyNotFoundError.
    const ConsumableAmount& GetProduct(const std::string& productName) const;
    std::vector<ConsumableAmount> GetProducts(std::span<const std::string> productNames) const;

private:
    std::map<std::string, ConsumableAmount> _products;
};

} // namespace Vorsk::Shared
