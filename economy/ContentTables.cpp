#include "economy/ContentTables.h"

#include "engine/base/JsonFile.h"
#include "engine/base/Record.h"

#include <boost/mp11/algorithm.hpp>

#include <set>
#include <string>

namespace Vorsk::Shared
{

ContentTables LoadContentTables(const std::filesystem::path& content)
{
    const std::filesystem::path folder = content / "economy";
    return {Engine::ReadJsonFile<std::vector<ProductInventoryData>>(folder / "products.json"),
            Engine::ReadJsonFile<std::vector<OvrinProductCatalogueData>>(folder / "catalogue.json"),
            Engine::ReadJsonFile<RewardPayouts>(folder / "payouts.json"),
            Engine::ReadJsonFile<EndlessOfferConfigs>(content / EndlessOfferConfigs::OfferFile)};
}

std::vector<std::string> FindMistakes(const ContentTables& tables)
{
    std::vector<std::string> mistakes;
    const auto demand = [&](bool isFine, const std::string& who, const std::string& problem)
    {
        if (!isFine)
            mistakes.push_back(who + " " + problem);
    };

    std::set<std::string> names;
    for (const ProductInventoryData& product : tables.products)
    {
        const std::string who = "The gift \"" + product.productName + "\"";
        const bool isForATime = product.time.TimeSpan() > SerializableTimeSpan::Span();
        demand(!Engine::EnumName(product.consumableType).empty(), who, "is of no kind");
        demand(names.insert(product.productName).second, who, "is listed twice");
        demand(isForATime || product.amount > 0, who, "grants nothing");
        demand(isForATime == IsBuff(product.consumableType), who, "confuses a number with a time");
    }
    const auto checkRewards = [&](const std::string& who, const std::vector<std::string>& rewards)
    {
        demand(!rewards.empty(), who, "grants nothing");
        for (const std::string& name : rewards)
            demand(names.contains(name), who, "grants the unknown \"" + name + "\"");
    };

    std::set<OvrinProductId> products;
    std::set<OvrinProductCategory> categories;
    for (const OvrinProductCatalogueData& row : tables.ovrinProducts)
    {
        const std::string who = "The product " + std::to_string(static_cast<int>(row.productId));
        checkRewards(who, row.rewards);
        demand(row.productId != OvrinProductId::None && !Engine::EnumName(row.productId).empty(), who,
               "is unknown to the game");
        demand(products.insert(row.productId).second, who, "is listed twice");
        demand(!Engine::EnumName(row.price).empty(), who, "has no price");
        demand(!Engine::EnumName(row.category).empty(), who, "has no category");
        categories.insert(row.category);
        // Everything else can be bought again and again.
        demand(row.price != OvrinProductPrice::Free || row.category == OvrinProductCategory::Snake, who,
               "is free");
    }
    for (const auto& [id, name] : Engine::NamedValues<OvrinProductId>)
        demand(id == OvrinProductId::None || products.contains(id), "The product " + std::string(name),
               "is missing");

    for (const auto& [category, name] : Engine::NamedValues<OvrinProductCategory>)
        demand(categories.contains(category), "The category " + std::string(name), "has no products");

    demand(!tables.endlessOffers.configs.empty(), EndlessOfferConfigs::OfferFile, "has no chain");
    for (const EndlessOfferConfig& chain : tables.endlessOffers.configs)
    {
        demand(!chain.ladder.empty(), EndlessOfferConfigs::OfferFile, "has a chain without products");
        for (const OvrinProductId id : chain.ladder)
            demand(products.contains(id), EndlessOfferConfigs::OfferFile,
                   "offers the unknown product " + std::to_string(static_cast<int>(id)));
    }

    std::set<OvrinPayoutId> payouts;
    boost::mp11::mp_for_each<Engine::FieldsOf<RewardPayouts>>(
        [&](auto field)
        {
            for (const RewardPayoutData& row : tables.payouts.*field.pointer)
            {
                const std::string who = "The reward " + std::to_string(static_cast<int>(row.payoutId));
                checkRewards(who, row.rewards);
                demand(payouts.insert(row.payoutId).second, who, "is listed twice");
            }
        });
    for (const auto& ladder :
         {RewardStructure::AgilityRaceWinReward(), RewardStructure::EnduranceRaceWinRewards(),
          RewardStructure::EndOfContentLeaderboardReward(), RewardStructure::DuelPayout(),
          RewardStructure::BombBlast(), RewardStructure::HatOfP(), RewardStructure::EndOfContentReward(),
          RewardStructure::PetSave()})
        for (const OvrinPayoutId id : ladder)
            demand(payouts.contains(id), "The reward " + std::to_string(static_cast<int>(id)), "is missing");
    return mistakes;
}

} // namespace Vorsk::Shared
