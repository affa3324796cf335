/*
 * Makes one change to a sound level in each case and compares what FindLevelMistakes says about
 * it. The table pairs the change with the beginning of the single message expected, or with null
 * where the level stays sound. The level is built anew for each case, so changes never add up.
 * Small helpers reach the places that are changed: a cell, the goals, a column's queue and the pet
 * board.
 */
#include "switcher/BoardPicture.h"
#include "tools/bot/LevelMistakes.h"

#include <gmock/gmock.h>

#include <functional>
#include <string>

using namespace Vorsk::Bot;
using namespace Vorsk::Switcher;

namespace
{

GridCellData& CellAt(LevelData& level, int x, int y)
{
    // Cells lie row after row, so (8, 1) on a board nine wide is 8 + 9 = 17. The level must have a
    // grid, and the place must lie on it.
    return level.Grid->Cells[x + level.Grid->Width * y];
}

void AskFor(LevelData& level, GridItemType type, GridColor color, int amount)
{
    // Replaces the whole list, so a message about goals can only come from this one.
    level.Config->Goals = {{type, color, amount}};
}

void Queue(LevelData& level, int column, const SpawnableItem& item)
{
    // Makes room for each column first, so that any of them can be indexed. The column's queue
    // then holds this item alone.
    level.SpawnerGrid->_preplacedSpawns.resize(level.Grid->Width);
    level.SpawnerGrid->_preplacedSpawns[column] = {item};
}

void PutOnPetBoard(LevelData& level, GridCoordinate cell, PetItemType type)
{
    level.Config->ZandorMode = true;
    // Nine columns by four rows make the 36 cells, and a pet board the level had before is
    // replaced. The cell (4, 1) is number 4 + 9 = 13.
    PetGridData& grid = level.PetGrid.emplace(PetGridData{9, 4, std::vector<PetCellData>(36), {}});
    grid.Cells[cell.X + 9 * cell.Y].Above = {type, GridColor::None, PetItemConfig::Default};
}

} // namespace

TEST(LevelMistakes, NameTheColumnOrCell)
{
    const struct
    {
        std::function<void(LevelData&)> Change;
        const char* Mistake; // none where there is nothing to mend
    } cases[] = {
        {[](LevelData&) {}, nullptr},
        {[](LevelData& level) {
             Queue(level, 3, {GridItemType::Apple, GridColor::None, {}, {}, {}});
         },
         nullptr},
        {[](LevelData& level) { Queue(level, 3, {.above = GridItemType::Butterfly}); }, nullptr},
        {[](LevelData& level) {
             Queue(level, 3, {GridItemType::Box, GridColor::None, {}, {}, {}});
         },
         "column 3: Box never falls onto the board"},
        {[](LevelData& level) { Queue(level, 3, {.above = GridItemType::Ice}); },
         "column 3: Ice never falls onto the board"},
        {[](LevelData& level)
         {
             Queue(level, 3, {GridItemType::Apple, GridColor::None, {}, {}, {}});
             // The apple alone would be fine, as the second case shows. Only the lost spawner
             // makes the queue a mistake.
             level.SpawnerGrid->RemoveAtIndex(3);
         },
         "column 3: nothing falls where there is no spawner"},
        {[](LevelData& level) {
             CellAt(level, 8, 1) = {GridCellType::Void, {}, GridItemData{GridItemType::Stone}, {}};
         },
         "cell (8, 1): Stone never falls onto the board"},
        {[](LevelData& level) {
             CellAt(level, 2, 1).Item = {GridItemType::Stone, {}, GridItemConfig::EndUp};
         },
         "cell (2, 1): Bad item configuration"},
        {[](LevelData& level) { AskFor(level, GridItemType::Box, GridColor::None, 2); }, nullptr},
        {[](LevelData& level) { AskFor(level, GridItemType::Box, GridColor::None, 3); },
         "Config.Goals: Box-None wants 3, and there are 2"},
        {[](LevelData& level) { AskFor(level, GridItemType::Box, GridColor::Red, 1); },
         "Config.Goals: Box-Red wants 1, and there are 0"},
        {[](LevelData& level) { AskFor(level, GridItemType::Soda, GridColor::None, 1); }, nullptr},
        {[](LevelData& level) { AskFor(level, GridItemType::Soda, GridColor::None, 2); },
         "Config.Goals: Soda-None wants 2, and there are 1"},
        {[](LevelData& level) { AskFor(level, GridItemType::Bomb, GridColor::None, 9); }, nullptr},
        {[](LevelData& level) {
             // Five times the same goal, one more than players see. The list has to bring one
             // message, not one for each goal.
             level.Config->Goals = std::vector<GoalData>(5, {GridItemType::Piece, GridColor::Red, 9});
         },
         "Config.Goals: players see only four goals"},
        {[](LevelData& level) {
             PutOnPetBoard(level, {4, 1}, PetItemType::Lamp);
         },
         nullptr},
        {[](LevelData& level) {
             PutOnPetBoard(level, {4, 3}, PetItemType::BarrelSpawner);
         },
         "PetGrid, cell (4, 3): "},
        {[](LevelData& level)
         {
             PutOnPetBoard(level, {4, 1}, PetItemType::Lamp);
             // The board was made with four rows, and only the number is raised, not the cells.
             // The height has to be the one mistake named.
             level.PetGrid->Height = 5;
         },
         "PetGrid: Max height is 4"},
    };
    for (const auto& [change, mistake] : cases)
    {
        // The two x are boxes, and the four q together are one soda. So two boxes or one soda can
        // be asked for, while three boxes or two sodas are too many.
        LevelData level = Testing::Refill(Testing::LevelFromPicture("R B G Y R B G q q\nx x G Y R B G q q"));
        change(level);
        const std::vector<std::string> found = FindLevelMistakes(level);
        // ElementsAre with one matcher also demands that there is exactly one message, so a change
        // that sets off a second complaint fails.
        if (mistake)
            EXPECT_THAT(found, testing::ElementsAre(testing::StartsWith(mistake)));
        else
            EXPECT_THAT(found, testing::IsEmpty());
    }
}
