#pragma once

#include "economy/ProductCatalogue.h"
#include "economy/ProductInventory.h"
#include "economy/Rewards.h"

#include <boost/describe/class.hpp>

#include <filesystem>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

// What can be owned, bought and won, as the files in content/economy/ say.
struct ContentTables
{
    std::vector<ProductInventoryData> products;
    std::vector<OvrinProductCatalogueData> ovrinProducts;
    RewardPayouts payouts;
};

// Throws an error that names the file and the place.
ContentTables LoadContentTables(const std::filesystem::path& content);

// Unknown names, prices that the store doesn't have, gifts of nothing, and rewards that are missing.
std::vector<std::string> FindMistakes(const ContentTables& tables);

} // namespace Vorsk::Shared
