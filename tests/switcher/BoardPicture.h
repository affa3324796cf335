#pragma once

#include "switcher/board/CellGrid.h"
#include "switcher/board/LevelData.h"

#include <algorithm>
#include <iterator>
#include <sstream>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// Boards as text, the top row first, cells apart by blanks. So a rule is tested by a picture before and a
// picture after.
//
//     R B G Y   pieces          C colour bomb   O bomb     M missile   - | line blasts
//     .         an empty cell   #  no cell      x  box     s  stone    a  apple
//     q         a quarter of a soda crate                  c  cuckoo   p  a quarter of a firework
//
// A sign behind the item: ~ on sand, ! under ice, + in chains.
namespace Vorsk::Switcher::Testing
{

struct Symbol
{
    char Sign;
    GridItemType Type;
    GridColor Color = GridColor::None;
};

inline constexpr Symbol itemSymbols[] = {{'R', GridItemType::Piece, GridColor::Red},
                                         {'B', GridItemType::Piece, GridColor::Blue},
                                         {'G', GridItemType::Piece, GridColor::Green},
                                         {'Y', GridItemType::Piece, GridColor::Yellow},
                                         {'C', GridItemType::Colorbomb},
                                         {'O', GridItemType::Bomb},
                                         {'M', GridItemType::Missile},
                                         {'-', GridItemType::LineblastHorizontal},
                                         {'|', GridItemType::LineblastVertical},
                                         {'x', GridItemType::Box},
                                         {'s', GridItemType::Stone},
                                         {'a', GridItemType::Apple},
                                         {'q', GridItemType::Soda},
                                         {'c', GridItemType::Cuckoo},
                                         {'p', GridItemType::Firework}};

inline std::vector<std::vector<std::string>> ReadRows(std::string_view picture)
{
    std::vector<std::vector<std::string>> rows;
    std::istringstream lines{std::string(picture)};
    for (std::string line; std::getline(lines, line);)
    {
        std::istringstream cells(line);
        std::vector<std::string> row{std::istream_iterator<std::string>(cells), {}};
        if (!row.empty())
            rows.insert(rows.begin(), std::move(row));
    }
    return rows;
}

inline GridCellData ReadCell(const std::string& text)
{
    GridCellData cell;
    if (text[0] == '#')
        cell.Type = GridCellType::Void;
    const auto* symbol = std::ranges::find(itemSymbols, text[0], &Symbol::Sign);
    if (symbol != std::end(itemSymbols))
        cell.Item = GridItemData{symbol->Type, symbol->Color, GridItemConfig::Default};
    else if (text[0] != '.' && text[0] != '#')
        throw std::invalid_argument("No item is drawn as " + text);
    if (text.find('~') != std::string::npos)
        cell.Base = GridItemData{GridItemType::Sand, GridColor::None, GridItemConfig::Default};
    if (text.find('!') != std::string::npos)
        cell.Overlay = GridItemData{GridItemType::Ice, GridColor::None, GridItemConfig::Default};
    if (text.find('+') != std::string::npos)
        cell.Overlay = GridItemData{GridItemType::Chain, GridColor::None, GridItemConfig::Default};
    return cell;
}

// A level that looks like the picture. Its cells stay empty where the picture is, and nothing enters from
// above: `Refill` changes that.
inline LevelData LevelFromPicture(std::string_view picture)
{
    const auto rows = ReadRows(picture);
    LevelData level;
    CellGridData& grid = level.Grid.emplace();
    grid.Width = static_cast<int>(rows.at(0).size());
    grid.Height = static_cast<int>(rows.size());
    grid.ExtraHeight = grid.Height;
    for (const auto& row : rows)
        for (const std::string& cell : row)
        {
            grid.Cells.push_back(ReadCell(cell));
            if (cell[0] == '.')
                grid.Cells.back().Item =
                    GridItemData{GridItemType::SafeSpace, GridColor::None, GridItemConfig::Default};
        }
    LevelConfigData& config = level.Config.emplace();
    config.Seed = 25;
    config.ColorCount = 4;
    config.Moves = 20;
    config.Goals = {{GridItemType::Piece, GridColor::Red, 1000}};
    SpawnerGrid& spawners = level.SpawnerGrid.emplace(grid.Width, grid.Height);
    spawners._spawnerYPositions.assign(grid.Width, SpawnerGrid::NoSpawner);
    return level;
}

inline LevelData Refill(LevelData level)
{
    level.SpawnerGrid.emplace(level.Grid->Width, level.Grid->Height);
    return level;
}

inline std::string DrawCell(const GridCell& cell)
{
    std::string text(1, cell.IsVoid() ? '#' : '.');
    if (cell.Item)
    {
        const auto* symbol =
            std::ranges::find_if(itemSymbols,
                                 [&](const Symbol& candidate)
                                 {
                                     return candidate.Type == cell.Item->Type &&
                                            (!cell.Item->IsPiece() || candidate.Color == cell.Item->Color);
                                 });
        text = symbol == std::end(itemSymbols) ? '?' : symbol->Sign;
    }
    if (cell.Base)
        text += '~';
    if (cell.Overlay)
        text += cell.Overlay->Type == GridItemType::Ice ? '!' : '+';
    return text;
}

// The same form as above, one blank between the cells.
inline std::string Draw(const CellGrid& grid)
{
    std::string picture = "\n";
    for (int y = grid.Height() - 1; y >= 0; --y)
        for (int x = 0; x < grid.Width(); ++x)
            picture += DrawCell(*grid.Get(x, y)) + (x + 1 < grid.Width() ? ' ' : '\n');
    return picture;
}

// A picture written in a test, as Draw would give it.
inline std::string Picture(std::string_view picture)
{
    std::string text = "\n";
    const auto rows = ReadRows(picture);
    for (auto row = rows.rbegin(); row != rows.rend(); ++row)
        for (std::size_t x = 0; x < row->size(); ++x)
            text += (*row)[x] + (x + 1 < row->size() ? ' ' : '\n');
    return text;
}

} // namespace Vorsk::Switcher::Testing
