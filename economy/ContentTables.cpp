#include "economy/ContentTables.h"

#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Record.h"

#include <boost/mp11/algorithm.hpp>

#include <set>
#include <stdexcept>
#include <string>

namespace Vorsk::Shared
{

namespace
{

template <class T>
T Load(const std::filesystem::path& file)
{
    const auto text = Engine::ReadFile(file);
    if (!text)
        throw Engine::KeyNotFoundError("There is no " + file.string());
    try
    {
        return Engine::FromJson<T>(*text);
    }
    catch (const Engine::JsonError& error)
    {
        throw std::runtime_error(file.string() + ": " + error.what());
    }
}

} // namespace

ContentTables LoadContentTables(const std::filesystem::path& content)
{
    const std::filesystem::path folder = content / "economy";
    return {Load<std::vector<ProductInventoryData>>(folder / "products.json"),
            Load<std::vector<OvrinProductCatalogueData>>(folder / "catalogue.json"),
            Load<RewardPayouts>(folder / "payouts.json")};
}

std::vector<std::string> FindMistakes(const ContentTables& tables)
{
    std::vector<std::string> mistakes;
    std::set<std::string> names;
    for (const ProductInventoryData& product : tables.products)
    {
        if (Engine::EnumName(product.consumableType).empty() || !names.insert(product.productName).second)
            mistakes.push_back("The product " + product.productName + " is of no kind, or listed twice");
        if (product.amount <= 0 && product.time.TimeSpan() <= SerializableTimeSpan::Span())
            mistakes.push_back("The product " + product.productName + " grants nothing");
    }
    const auto check = [&](const std::string& owner, const std::vector<std::string>& rewards)
    {
        if (rewards.empty())
            mistakes.push_back(owner + " grants nothing");
        for (const std::string& name : rewards)
            if (!names.contains(name))
                mistakes.push_back(owner + " grants the unknown product " + name);
    };
    for (const OvrinProductCatalogueData& row : tables.ovrinProducts)
    {
        const std::string owner = "The catalogue's " + std::to_string(static_cast<int>(row.productId));
        check(owner, row.rewards);
        if (Engine::EnumName(row.price).empty())
            mistakes.push_back(owner + " has no price");
    }
    std::set<OvrinPayoutId> payouts;
    boost::mp11::mp_for_each<Engine::FieldsOf<RewardPayouts>>(
        [&](auto field)
        {
            for (const RewardPayoutData& row : tables.payouts.*field.pointer)
            {
                check("The reward " + std::to_string(static_cast<int>(row.payoutId)), row.rewards);
                payouts.insert(row.payoutId);
            }
        });
    for (const auto& ladder :
         {RewardStructure::AgilityRaceWinReward(), RewardStructure::EnduranceRaceWinRewards(),
          RewardStructure::EndOfContentLeaderboardReward(), RewardStructure::DuelPayout(),
          RewardStructure::BombBlast(), RewardStructure::HatOfP(), RewardStructure::EndOfContentReward(),
          RewardStructure::PetSave()})
        for (const OvrinPayoutId id : ladder)
            if (!payouts.contains(id))
                mistakes.push_back("The reward " + std::to_string(static_cast<int>(id)) + " is missing");
    return mistakes;
}

} // namespace Vorsk::Shared
