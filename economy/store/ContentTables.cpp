#include "economy/store/ContentTables.h"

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

namespace
{

// Checks the tables in the order in which they refer to each other.
class MistakeFinder
{
public:
    explicit MistakeFinder(const ContentTables& tables)
        : _tables(tables)
    {
    }

    std::vector<std::string> Find()
    {
        CheckGifts();
        CheckProducts();
        CheckEndlessOffers();
        CheckPayouts();
        return std::move(_mistakes);
    }

private:
    void Demand(bool isFine, const std::string& who, const std::string& problem)
    {
        if (!isFine)
            _mistakes.push_back(who + " " + problem);
    }

    void CheckGifts()
    {
        for (const ProductInventoryData& gift : _tables.products)
        {
            const std::string who = "The gift \"" + gift.productName + "\"";
            const bool isForATime = gift.time.TimeSpan() > SerializableTimeSpan::Span();
            Demand(!Engine::EnumName(gift.consumableType).empty(), who, "is of no kind");
            Demand(_gifts.insert(gift.productName).second, who, "is listed twice");
            Demand(isForATime || gift.amount > 0, who, "grants nothing");
            Demand(isForATime == IsBuff(gift.consumableType), who, "confuses a number with a time");
        }
    }

    void CheckRewards(const std::string& who, const std::vector<std::string>& rewards)
    {
        Demand(!rewards.empty(), who, "grants nothing");
        for (const std::string& name : rewards)
            Demand(_gifts.contains(name), who, "grants the unknown \"" + name + "\"");
    }

    void CheckProducts()
    {
        std::set<OvrinProductCategory> categories;
        for (const OvrinProductCatalogueData& row : _tables.ovrinProducts)
        {
            const std::string who = "The product " + std::to_string(static_cast<int>(row.productId));
            CheckRewards(who, row.rewards);
            Demand(row.productId != OvrinProductId::None && !Engine::EnumName(row.productId).empty(), who,
                   "is unknown to the game");
            Demand(_products.insert(row.productId).second, who, "is listed twice");
            Demand(!Engine::EnumName(row.price).empty(), who, "has no price");
            Demand(!Engine::EnumName(row.category).empty(), who, "has no category");
            categories.insert(row.category);
            // Everything else can be bought again and again.
            Demand(row.price != OvrinProductPrice::Free || row.category == OvrinProductCategory::Snake, who,
                   "is free");
        }
        for (const auto& [id, name] : Engine::NamedValues<OvrinProductId>)
            Demand(id == OvrinProductId::None || _products.contains(id), "The product " + std::string(name),
                   "is missing");
        for (const auto& [category, name] : Engine::NamedValues<OvrinProductCategory>)
            Demand(categories.contains(category), "The category " + std::string(name), "has no products");
    }

    void CheckEndlessOffers()
    {
        Demand(!_tables.endlessOffers.configs.empty(), EndlessOfferConfigs::OfferFile, "has no chain");
        for (const EndlessOfferConfig& chain : _tables.endlessOffers.configs)
        {
            Demand(!chain.ladder.empty(), EndlessOfferConfigs::OfferFile, "has a chain without products");
            for (const OvrinProductId id : chain.ladder)
                Demand(_products.contains(id), EndlessOfferConfigs::OfferFile,
                       "offers the unknown product " + std::to_string(static_cast<int>(id)));
        }
    }

    void CheckPayouts()
    {
        std::set<OvrinPayoutId> payouts;
        boost::mp11::mp_for_each<Engine::FieldsOf<RewardPayouts>>(
            [&](auto field)
            {
                for (const RewardPayoutData& row : _tables.payouts.*field.pointer)
                {
                    const std::string who = "The reward " + std::to_string(static_cast<int>(row.payoutId));
                    CheckRewards(who, row.rewards);
                    Demand(payouts.insert(row.payoutId).second, who, "is listed twice");
                }
            });
        for (const auto& ladder :
             {RewardStructure::AgilityRaceWinReward(), RewardStructure::EnduranceRaceWinRewards(),
              RewardStructure::EndOfContentLeaderboardReward(), RewardStructure::DuelPayout(),
              RewardStructure::BombBlast(), RewardStructure::HatOfP(), RewardStructure::EndOfContentReward(),
              RewardStructure::PetSave()})
            for (const OvrinPayoutId id : ladder)
                Demand(payouts.contains(id), "The reward " + std::to_string(static_cast<int>(id)),
                       "is missing");
    }

    const ContentTables& _tables;
    std::vector<std::string> _mistakes;
    std::set<std::string> _gifts;
    std::set<OvrinProductId> _products;
};

} // namespace

std::vector<std::string> FindMistakes(const ContentTables& tables)
{
    return MistakeFinder(tables).Find();
}

} // namespace Vorsk::Shared
