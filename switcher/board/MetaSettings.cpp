/*
 * Gives empty claw spawner settings some entries to edit, and turns a JSON value into the record
 * type that belongs to its key.
 */
#include "switcher/board/MetaSettings.h"

namespace Vorsk::Switcher
{

namespace
{

void AllowAllButTheFirst(std::vector<ColumnSpawnCheck>& columns)
{
    // Appends to what is there; column 0 gets no entry.
    for (int column = 1; column <= 8; ++column)
        columns.push_back({column, true});
}

} // namespace

void FixedClawSpawnerSettings::TryInitialiseDummyData()
{
    // An existing queue leaves the columns untouched as well.
    if (!clawQueue.empty())
        return;
    clawQueue.resize(8);
    AllowAllButTheFirst(columns);
}

void RandomClawSpawnerSettings::TryInitialiseDummyData()
{
    if (!randomClawWeights.empty())
        return;
    randomClawWeights.resize(5);
    AllowAllButTheFirst(columns);
}

TypedMetaSettings GetTypedObject(MetaDataSettings key, const Engine::JsonValue& data)
{
    switch (key)
    {
    case MetaDataSettings::Barrels:
        return data.As<BarrelSettings>();
    case MetaDataSettings::Shield:
        return data.As<ShieldSettings>();
    case MetaDataSettings::FixedClawSpawner:
        return data.As<FixedClawSpawnerSettings>();
    case MetaDataSettings::RandomClawSpawner:
        return data.As<RandomClawSpawnerSettings>();
    default:
        // None and unknown keys end here, as a variant that holds std::monostate.
        return {};
    }
}

} // namespace Vorsk::Switcher
