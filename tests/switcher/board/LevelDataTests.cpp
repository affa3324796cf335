/*
 * Checks that a level survives writing and reading, and that ReadLevel refuses a broken one with a
 * message that names the field. MakeLevelText starts from a level of 3 x 3 cells, lets a test
 * change the data and writes it as text, which then goes to ReadLevel, directly or through
 * ErrorOf. Cells lie row by row from the bottom, at index x + 3 * y, so cell 5 is (2, 1).
 */
#include "engine/base/Errors.h"
#include "engine/base/Json.h"
#include "switcher/BoardPicture.h"
#include "switcher/board/LevelData.h"

#include <gtest/gtest.h>

#include <functional>
#include <random>
#include <string>

using namespace Vorsk::Switcher;

namespace
{

std::string MakeLevelText(const std::function<void(LevelData&)>& change = [](LevelData&) {})
{
    LevelData level = Vorsk::Switcher::Testing::LevelFromPicture("R B G\nG . R~\nB# q s!");
    change(level);
    return WriteLevel(level);
}

std::string ErrorOf(const std::string& text)
{
    // Caught as std::exception, so that text that cannot be parsed is reported like a wrong field.
    try
    {
        ReadLevel(text);
        return "";
    }
    catch (const std::exception& error)
    {
        return error.what();
    }
}

std::string Replace(std::string text, const std::string& what, const std::string& with)
{
    // Only the first place found is changed. If there is none, the check notes it and replace then
    // throws std::out_of_range, so no test goes on with an unchanged level.
    const std::size_t at = text.find(what);
    EXPECT_NE(at, std::string::npos) << what;
    return text.replace(at, what.size(), with);
}

} // namespace

TEST(LevelData, ReadsWhatItWrites)
{
    const std::string text = MakeLevelText();
    EXPECT_EQ(WriteLevel(ReadLevel(text)), text);
    EXPECT_EQ(ReadLevel(text).Grid->Cells[0].Item->Type, GridItemType::Piece);
}

TEST(LevelData, NamesTheFieldThatIsWrong)
{
    const std::string level = MakeLevelText();
    // The last two cases edit the text itself, to bring in numbers such as 99999999999, which is
    // over the 2147483647 of a 32-bit int.
    const struct
    {
        std::string Text;
        const char* Field;
    } cases[] = {
        {"not a level", ""},
        {"{}", "Grid"},
        {MakeLevelText([](LevelData& data) { data.Grid->Cells.pop_back(); }), "Grid.Cells"},
        {MakeLevelText([](LevelData& data) { data.Grid->Width = 0; }), "Grid.Width"},
        {MakeLevelText([](LevelData& data) { data.Grid->Width = 200; }), "Grid.Width"},
        {MakeLevelText([](LevelData& data) { data.SpawnerGrid->_spawnerItems.pop_back(); }),
         "SpawnerGrid._spawnerItems"},
        {MakeLevelText([](LevelData& data) { data.SpawnerGrid->_spawnerYPositions.pop_back(); }),
         "SpawnerGrid._spawnerYPositions"},
        {MakeLevelText([](LevelData& data)
                       { data.SpawnerGrid->_spawnerItems[0]->_activeColors.resize(6, true); }),
         "SpawnerGrid._spawnerItems"},
        {MakeLevelText([](LevelData& data)
                       { data.SpawnerGrid->_spawnerItems[0]->_activePowerUps.resize(6, true); }),
         "SpawnerGrid._spawnerItems"},
        {MakeLevelText([](LevelData& data) { data.Config->ColorCount = 7; }), "Config.ColorCount"},
        {MakeLevelText([](LevelData& data) { data.Config->Goals[0].Amount = 0; }), "Config.Goals.Amount"},
        {MakeLevelText(
             [](LevelData& data) {
                 // The amount is 1, so that the type alone is refused.
                 data.Config->Goals[0] = {GridItemType::Cuckoo, {}, 1};
             }),
         "Config.Goals.Type"},
        {MakeLevelText([](LevelData& data) { data.Grid->Cells[0].Item->Color = GridColor::Pink; }),
         "Grid.Cells, cell (0, 0)"},
        {MakeLevelText([](LevelData& data) { data.Grid->Cells[5].Item->Type = GridItemType(0x4242); }),
         "Grid.Cells, cell (2, 1)"},
        {MakeLevelText(
             [](LevelData& data) {
                 data.SpawnerGrid->_preplacedSpawns[0] = {{GridItemType::Piece, GridColor::Pink, {}, {}, {}}};
             }),
         "SpawnerGrid._preplacedSpawns, column 0"},
        {MakeLevelText([](LevelData& data) { data.SpawnerGrid->_spawnerYPositions[1] = 0; }),
         "SpawnerGrid._spawnerYPositions, column 1"},
        {MakeLevelText(
             [](LevelData& data)
             {
                 // Cell 6 is (0, 2), as 0 + 3 * 2 = 6: the top of column 0, above the spawner set
                 // to row 1.
                 data.Grid->Cells[6].Type = GridCellType::Void;
                 data.SpawnerGrid->_spawnerYPositions[0] = 1;
             }),
         "Grid.Cells"},
        {Replace(level, "\"Moves\":20", "\"Moves\":99999999999"), "Config.Moves"},
        {Replace(level, "\"Color\":0", "\"Color\":300"), "Color"},
    };
    for (const auto& [text, field] : cases)
    {
        const std::string error = ErrorOf(text);
        EXPECT_NE(error, "") << field;
        // The field may stand anywhere in the message: Grid.Cells is also found in "Grid.Cells,
        // cell (0, 0)".
        EXPECT_NE(error.find(field), std::string::npos) << field << " in: " << error;
    }
}

TEST(LevelData, TellsHowMostOfAGoalLooks)
{
    const std::string text = MakeLevelText(
        [](LevelData& level)
        {
            // Goes down at every normal cell: the first makes it 2 and gets Health3, the second 1
            // and Health2, the third 0 and Health3. Two of the three boxes have Health3, so that
            // is the look expected.
            int left = 3;
            for (GridCellData& cell : level.Grid->Cells)
                if (cell.Type == GridCellType::Normal && left-- > 0)
                    cell.Item = {GridItemType::Box, GridColor::None,
                                 left == 1 ? GridItemConfig::Health2 : GridItemConfig::Health3};
            level.Config->Goals = {{GridItemType::Box, GridColor::None, 3}};
        });
    EXPECT_EQ(ReadLevel(text).Config->Goals[0].Look, GridItemConfig::Health3);
}

TEST(LevelData, DropsNothingIntoAColumnWithoutAPlace)
{
    const LevelData level = ReadLevel(MakeLevelText(
        [](LevelData& data)
        {
            // Cells 1, 4 and 7 are the whole of column 1, so a spawner at row 2 has no cell to
            // drop into. Reading takes it away instead of refusing the level.
            for (const int cell : {1, 4, 7})
                data.Grid->Cells[cell] = {.Type = GridCellType::Void};
            data.SpawnerGrid->_spawnerYPositions[1] = 2;
        }));
    EXPECT_FALSE(level.SpawnerGrid->HasSpawner(1));
}

TEST(LevelData, HasNoPinkPieces)
{
    const LevelData level = ReadLevel(
        MakeLevelText([](LevelData& data) { data.SpawnerGrid->_spawnerItems[0]->_activeColors[4] = true; }));
    // A fifth colour switched on in a spawner is left out without an error, while a pink piece in
    // a cell or a preplaced spawn is refused.
    EXPECT_EQ(level.SpawnerGrid->_spawnerItems[0]->GetActiveColors().size(), 4u);
}

TEST(MetaSettings, KeepRecordsUntilTheyAreAskedFor)
{
    // The second record has a text where a list belongs, yet reading the settings succeeds; the
    // error comes only with Get.
    const auto settings = Engine::FromJson<MetaSettings>(
        R"({"Barrels":{"colums":[{"index":2,"interval":3}]},"2":{"colums":"not a list"}})");
    EXPECT_EQ(settings.Get<BarrelSettings>().colums.at(0).interval, 3);
    EXPECT_THROW(settings.Get<ShieldSettings>(), std::exception);
    // For settings that are not there, TryGet gives nothing while Get throws.
    EXPECT_FALSE(settings.TryGet<FixedClawSpawnerSettings>());
    EXPECT_THROW(settings.Get<FixedClawSpawnerSettings>(), Engine::KeyNotFoundError);
    EXPECT_EQ(Engine::ToJson(settings).find("{\"Barrels\":"), 0u);
}
