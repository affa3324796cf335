#pragma once

#include "engine/base/OrderedMap.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <optional>
#include <string>

// What a player has reached, owns and has bought.
namespace Vorsk::Shared::Online
{

struct LevelProgression
{
    std::int64_t currentLevel = 0;
    std::int64_t endOfContentCurrentLevel = 0;
    std::int64_t attempt = 0;
    std::int64_t levelStreak = 0;
};
BOOST_DESCRIBE_STRUCT(LevelProgression, (), (currentLevel, endOfContentCurrentLevel, attempt, levelStreak))

enum class Consumable : std::int32_t
{
    Life = 1,
    GatheredLife = 3,
    Coin = 4,
    SocialBooster1 = 5,
    SocialBooster2 = 6,
    PreGameBooster1 = 7,
    PreGameBooster2 = 8,
    PreGameBooster3 = 9,
    InGameBooster1 = 10,
    InGameBooster2 = 11,
    InGameBooster3 = 12,
    InGameBooster4 = 13,
    SocialCoin = 14,
    InfiniteLife = 1000,
    InfinitePreGameBooster1 = 1001,
    InfinitePreGameBooster2 = 1002,
    InfinitePreGameBooster3 = 1003
};
BOOST_DESCRIBE_ENUM(Consumable, Life, GatheredLife, Coin, SocialBooster1, SocialBooster2, PreGameBooster1,
                    PreGameBooster2, PreGameBooster3, InGameBooster1, InGameBooster2, InGameBooster3,
                    InGameBooster4, SocialCoin, InfiniteLife, InfinitePreGameBooster1,
                    InfinitePreGameBooster2, InfinitePreGameBooster3)

struct ConsumablesInventory
{
    Engine::OrderedMap<Consumable, std::int64_t> items = {};
    Engine::OrderedMap<Consumable, std::int64_t> temporalItems = {}; // when each runs out
};
BOOST_DESCRIBE_STRUCT(ConsumablesInventory, (), (items, temporalItems))

enum class Statistic : std::int32_t
{
    LevelsCleared = 1,
    FirstTry = 2,
    PetsSaved = 5,
    PetsLured = 6,
    OwnPetSaved = 10,
    OwnPetLured = 11,
    EoCQualified = 20,
    EoCTotalMedals = 21,
    EoCTotalTop1 = 22,
    EoCTotalTop2 = 23,
    EoCTotalTop3 = 24
};
BOOST_DESCRIBE_ENUM(Statistic, LevelsCleared, FirstTry, PetsSaved, PetsLured, OwnPetSaved, OwnPetLured,
                    EoCQualified, EoCTotalMedals, EoCTotalTop1, EoCTotalTop2, EoCTotalTop3)

struct UserStats
{
    Engine::OrderedMap<Statistic, std::int64_t> stats = {};
};
BOOST_DESCRIBE_STRUCT(UserStats, (), (stats))

struct EconomySettings
{
    bool petMultiplierEnabled = false;
};
BOOST_DESCRIBE_STRUCT(EconomySettings, (), (petMultiplierEnabled))

struct PurchaseEntry
{
    float amount = 0; // the price as the store showed it, in its currency
    std::optional<std::string> currency = {};
    std::optional<std::string> receipt = {};
};
BOOST_DESCRIBE_STRUCT(PurchaseEntry, (), (amount, currency, receipt))

struct PurchaseHistory
{
    std::int64_t numPurchases = 0;
};
BOOST_DESCRIBE_STRUCT(PurchaseHistory, (), (numPurchases))

} // namespace Vorsk::Shared::Online
