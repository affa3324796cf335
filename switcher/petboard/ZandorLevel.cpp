/*
 * Builds a level with a pet board from its data and offers tests a way to drive it. Preparing the
 * data, mirroring it and building both grids happen inside the constructor's initialiser list,
 * where later steps use the results of earlier ones.
 */
#include "switcher/petboard/ZandorLevel.h"

#include "core/Debug.h"
#include "switcher/board/RandomFill.h"
#include "switcher/items/BoardSetup.h"
#include "switcher/items/LevelBoard.h"

#include <utility>

namespace Vorsk::Switcher
{

namespace
{

// A level without this record is left as it is. With a width of 7, column 0 becomes 6, column 2
// becomes 4 and column 3 stays.
template <class Record, class Column>
void MirrorColumns(MetaSettings& settings, std::vector<Column> Record::*columns, int width)
{
    auto record = settings.TryGet<Record>();
    if (!record)
        return;
    for (Column& column : (*record).*columns)
        column.index = width - 1 - column.index;
    settings.Set(*record);
}

LevelData Prepare(LevelData data, bool isMirrored)
{
    if (!isMirrored)
        return data;
    MetaSettings& settings = data.Config->MetaSettings;
    const int width = data.PetGrid->Width;
    MirrorColumns(settings, &BarrelSettings::colums, width);
    MirrorColumns(settings, &ShieldSettings::colums, width);
    MirrorColumns(settings, &FixedClawSpawnerSettings::columns, width);
    MirrorColumns(settings, &RandomClawSpawnerSettings::columns, width);
    data.Config->PetModeType = ZandorModeType::Lure;
    return data;
}

PetGrid MakePetBoard(const LevelData& data, PetItemFactory& items, bool isMirrored)
{
    PetGrid grid = BuildPetGrid(*data.PetGrid, items);
    if (isMirrored)
        grid.InverseForEoC();
    return grid;
}

CellGrid MakeBoard(LevelData& data, IItemFactory& items, Core::RandomSource& random, bool isMirrored)
{
    CellGrid grid = BuildBoard(*data.Grid, items);
    PreSimulationAction(grid);
    grid.FlipGrid();
    if (isMirrored)
        grid.InverseForEoC();
    else
        data.SpawnerGrid->FlipSpawnerGrid();
    data.SpawnerGrid->AdjustSpawnerPositionsForPet(grid);
    // Comes after the flipping, so the random pieces are chosen for the cells where they will lie
    // in play.
    RandomizeGrid(grid, data.Config->ColorCount, random, items);
    return grid;
}

} // namespace

// The mode is read here, while data is still whole: the other constructor moves data away, and
// Prepare changes the mode of a mirrored level to Lure. An end-of-content level that is not a
// rescue level stays unmirrored.
ZandorLevel::ZandorLevel(LevelData data, const SwitcherSimulationValues& values,
                         const ZandorSimulationValues& petValues, Engine::FrameClock& clock,
                         ZandorLevelOptions options)
    : ZandorLevel(options.IsEndOfContent && data.Config->PetModeType == ZandorModeType::Save, data, values,
                  petValues, clock, options)
{
}

// Once the base has taken data, the initialisers read _data instead. Members are built in the
// order of their declaration, so PetGrid finds _petItems ready, and Simulation comes after the
// boards and goals it refers to. Level receives Simulation before it is built and may only keep
// the reference.
ZandorLevel::ZandorLevel(bool isMirrored, LevelData& data, const SwitcherSimulationValues& values,
                         const ZandorSimulationValues& petValues, Engine::FrameClock& clock,
                         ZandorLevelOptions options)
    : Level(Simulation, Prepare(std::move(data), isMirrored), values, clock, options.Seed)
    , _petSettings(_settings, petValues)
    , PetGrid(MakePetBoard(_data, _petItems, isMirrored))
    , PetBoard({PetGrid, _petItems, Random, _petSettings, _data.Config->MetaSettings, clock,
                _data.Config->PetModeType, _data.Config->PetModeTheme, options.IsEndOfContent})
    , Grid(MakeBoard(_data, _factory, Random, isMirrored))
    , Goals(PetBoard, Moves, clock)
    , Simulation({Grid, *_data.SpawnerGrid, _factory, Random, _settings, Moves, Goals, _matcher, clock,
                  *_data.Config, *_data.TutorialConfig, &PetBoard, options.IsFullyHeadless, &*_data.Grid})
{
}

void ZandorLevel::TestMakeMove()
{
    PetBoard.TestRegisterIntent();
    Moves.MakeMove();
    PetBoard.TestClearIntent();
}

// Plays no frame if the board is already at rest. After 10,000 frames it logs an error and returns
// normally, so a caller that depends on a resting board has to ask IsIdle itself.
void ZandorLevel::TickUntilZandorIdle()
{
    constexpr int longestWait = 10'000;
    for (int ticks = 0; !PetBoard.IsIdle(); ++ticks)
    {
        if (ticks == longestWait)
            return Debug::LogError("ZandorSim timed out");
        PlayFrame();
    }
}

} // namespace Vorsk::Switcher
