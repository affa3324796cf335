#pragma once

#include "engine/base/Errors.h"
#include "engine/base/Json.h"
#include "engine/base/OrderedMap.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

// What a level tells single items of its pet board beyond their type and variant.
namespace Vorsk::Switcher
{

// Level tools show such a field, but let nobody change it.
template <class T>
using ReadOnlySetting = T;

struct BarrelColumSettings
{
    ReadOnlySetting<int> index = 0; // the column
    int interval = 0;               // turns between two barrels
    int firstOffset = 0;
    int maxSpawn = 0;
};
BOOST_DESCRIBE_STRUCT(BarrelColumSettings, (), (index, interval, firstOffset, maxSpawn))

struct BarrelSettings
{
    std::vector<BarrelColumSettings> colums;
};
BOOST_DESCRIBE_STRUCT(BarrelSettings, (), (colums))

struct ShieldColumnSettings
{
    ReadOnlySetting<int> index = 0;
    int amount = 0; // the shield's health
};
BOOST_DESCRIBE_STRUCT(ShieldColumnSettings, (), (index, amount))

struct ShieldSettings
{
    std::vector<ShieldColumnSettings> colums;
};
BOOST_DESCRIBE_STRUCT(ShieldSettings, (), (colums))

enum class ClawTypes : std::int32_t
{
    ClawObstacle = 0,
    ClawPet = 1
};
BOOST_DESCRIBE_ENUM(ClawTypes, ClawObstacle, ClawPet)

enum class ClawSpawnOptions : std::int32_t
{
    None = 0,
    Box = 1,
    RedBox = 2,
    BlueBox = 3,
    GreenBox = 4,
    YellowBox = 5,
    Random = 6
};
BOOST_DESCRIBE_ENUM(ClawSpawnOptions, None, Box, RedBox, BlueBox, GreenBox, YellowBox, Random)

struct ColumnSpawnCheck
{
    ReadOnlySetting<int> index = 0;
    bool allowSpawn = false;
};
BOOST_DESCRIBE_STRUCT(ColumnSpawnCheck, (), (index, allowSpawn))

struct ClawSpawnData
{
    ClawTypes ClawType = ClawTypes::ClawObstacle;
    ClawSpawnOptions ClawConfig = ClawSpawnOptions::None;
    int TurnsToSpawn = 0;
};
BOOST_DESCRIBE_STRUCT(ClawSpawnData, (), (ClawType, ClawConfig, TurnsToSpawn))

struct FixedClawSpawnerSettings
{
    bool loopingQueue = false;
    int startSpawnOffset = 0;
    std::vector<ClawSpawnData> clawQueue;
    std::vector<ColumnSpawnCheck> columns;
    int maxClawSpawnCount = -1;

    // Something to start from, for level tools: unless there is a queue, one of 8 and all columns but the
    // first.
    void TryInitialiseDummyData();
};
BOOST_DESCRIBE_STRUCT(FixedClawSpawnerSettings, (),
                      (loopingQueue, startSpawnOffset, clawQueue, columns, maxClawSpawnCount))

struct RandomClawConfiguration
{
    ClawTypes ClawType = ClawTypes::ClawObstacle;
    ClawSpawnOptions ClawConfig = ClawSpawnOptions::None;
    int Weight = 0;
};
BOOST_DESCRIBE_STRUCT(RandomClawConfiguration, (), (ClawType, ClawConfig, Weight))

struct RandomClawSpawnerSettings
{
    int startSpawnOffset = 0;
    int turnsBetweenSpawns = 0;
    int totalClawCount = 0;
    std::vector<RandomClawConfiguration> randomClawWeights;
    std::vector<ColumnSpawnCheck> columns;

    // The same with 5 choices.
    void TryInitialiseDummyData();
};
BOOST_DESCRIBE_STRUCT(RandomClawSpawnerSettings, (),
                      (startSpawnOffset, turnsBetweenSpawns, totalClawCount, randomClawWeights, columns))

enum class MetaDataSettings : std::int32_t
{
    None = 0,
    Barrels = 1,
    Shield = 2,
    FixedClawSpawner = 3,
    RandomClawSpawner = 4
};
BOOST_DESCRIBE_ENUM(MetaDataSettings, None, Barrels, Shield, FixedClawSpawner, RandomClawSpawner)

// The key under which a level file holds a record.
template <class Record>
inline constexpr MetaDataSettings MetaSettingsKey = MetaDataSettings::None;
template <>
inline constexpr MetaDataSettings MetaSettingsKey<BarrelSettings> = MetaDataSettings::Barrels;
template <>
inline constexpr MetaDataSettings MetaSettingsKey<ShieldSettings> = MetaDataSettings::Shield;
template <>
inline constexpr MetaDataSettings MetaSettingsKey<FixedClawSpawnerSettings> =
    MetaDataSettings::FixedClawSpawner;
template <>
inline constexpr MetaDataSettings MetaSettingsKey<RandomClawSpawnerSettings> =
    MetaDataSettings::RandomClawSpawner;

// A record whose type is known only by its key; none for a key that has no type.
using TypedMetaSettings = std::variant<std::monostate, BarrelSettings, ShieldSettings,
                                       FixedClawSpawnerSettings, RandomClawSpawnerSettings>;
TypedMetaSettings GetTypedObject(MetaDataSettings key, const Engine::JsonValue& data);

// The records of one level, each read when an item asks for it.
class MetaSettings : public Engine::OrderedMap<MetaDataSettings, Engine::JsonValue>
{
public:
    static constexpr bool KeysByName = true;

    template <class Record>
    std::optional<Record> TryGet() const
    {
        const auto found = find(MetaSettingsKey<Record>);
        return found == end() ? std::nullopt : std::optional(found->second.template As<Record>());
    }

    // An error when the level does not have it.
    template <class Record>
    Record Get() const
    {
        return at(MetaSettingsKey<Record>).template As<Record>();
    }

    template <class Record>
    void Set(const Record& record)
    {
        insert_or_assign(MetaSettingsKey<Record>, Engine::JsonValue::From(record));
    }
};

} // namespace Vorsk::Switcher
