#pragma once

#include "economy/ProductInventory.h"
#include "economy/Rewards.h"
#include "economy/store/ProductCatalogue.h"

#include <boost/describe/class.hpp>

#include <filesystem>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

// Products that are sold one after the other, and only the next one at a time. Each day offers another chain.
struct EndlessOfferConfig
{
    std::vector<OvrinProductId> ladder;
};
BOOST_DESCRIBE_STRUCT(EndlessOfferConfig, (), (ladder))

struct EndlessOfferConfigs
{
    static constexpr auto OfferFile = "Offer/OfferData.json";

    std::vector<EndlessOfferConfig> configs;
};
BOOST_DESCRIBE_STRUCT(EndlessOfferConfigs, (), (configs))

// What can be owned, bought and won, as the files in content/economy/ and content/Offer/ say.
struct ContentTables
{
    std::vector<ProductInventoryData> products;
    std::vector<OvrinProductCatalogueData> ovrinProducts;
    RewardPayouts payouts;
    EndlessOfferConfigs endlessOffers;
};

// Throws an error that names the file and the place.
ContentTables LoadContentTables(const std::filesystem::path& content);

// Unknown names, what comes twice, missing prices, gifts of nothing, and what the game counts on and isn't
// there.
std::vector<std::string> FindMistakes(const ContentTables& tables);

} // namespace Vorsk::Shared
