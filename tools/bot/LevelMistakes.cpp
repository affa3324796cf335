#include "tools/bot/LevelMistakes.h"

#include "engine/base/FrameClock.h"
#include "engine/base/Record.h"
#include "switcher/items/GridItemFactory.h"
#include "switcher/petboard/ZandorLevel.h"

#include <exception>
#include <unordered_map>
#include <utility>

namespace Vorsk::Bot
{

namespace
{

using namespace Switcher;

constexpr std::size_t mostGoals = 4; // that a player sees
constexpr int endless = 1'000'000;
constexpr int partsOfBlock = 4;
constexpr int grassOfBush = 16;

class LevelCheck
{
public:
    explicit LevelCheck(const LevelData& level)
        : _level(level)
        , _grid(*level.Grid)
        , _spawners(*level.SpawnerGrid)
    {
    }

    std::vector<std::string> FindMistakes()
    {
        CheckCells();
        CheckSpawners();
        if (_level.Config->ZandorMode)
            CheckPetBoard();
        else
            CheckGoals();
        return std::move(_mistakes);
    }

private:
    void Report(const std::string& place, const std::string& mistake)
    {
        _mistakes.push_back(place + ": " + mistake);
    }

    bool Build(const std::string& place, const auto& build)
    {
        try
        {
            build();
            return true;
        }
        catch (const std::exception& error)
        {
            Report(place, error.what());
            return false;
        }
    }

    void CheckItem(const std::string& place, GridItemType type, GridColor color, GridItemConfig config,
                   bool isAbove)
    {
        if (type == GridItemType::None)
            return;
        Build(place, [&] { CountFor(_factory.Create(type, color, config)); });
        const bool isOverlay = HasItemAttribute(type, GridItemType::Overlay);
        if (isAbove && (isOverlay ? !HasItemAttribute(type, GridItemType::Follow)
                                  : HasItemAttribute(type, GridItemType::Static)))
            Report(place, std::string(Engine::EnumName(type)) + " never falls onto the board");
    }

    // What the goals get of it.
    void CountFor(const GridItem& item)
    {
        const bool isColoredBox = item.Type == GridItemType::Box && item.Color != GridColor::None;
        _supply[{item.Type, isColoredBox ? GridColor::AllColors : item.Color}] +=
            item.Type == GridItemType::MusicBox ? endless : 1;
        if (item.Type == GridItemType::BottleSpawner)
            _supply[{GridItemType::Apple, GridColor::None}] += endless;
        if (item.Type == GridItemType::GrassSpawner)
            _supply[{GridItemType::Sand, GridColor::None}] += grassOfBush / partsOfBlock;
    }

    void CheckCells()
    {
        for (int index = 0; index < static_cast<int>(_grid.Cells.size()); ++index)
        {
            const GridCellData& cell = _grid.Cells[index];
            const std::string place = "cell " + GridCoordinate::GetCoord(index, _grid.Width).ToString();
            const bool isVoid = cell.Type == GridCellType::Void;
            for (const auto& item : {cell.Base, cell.Item, cell.Overlay})
                if (item)
                    CheckItem(place, item->Type, item->Color, item->Config, isVoid);
            if (!isVoid && !cell.Item)
                for (int color = 0; color < _level.Config->ColorCount; ++color)
                    ++_supply[{GridItemType::Piece, static_cast<GridColor>(color)}];
        }
    }

    void CheckSpawners()
    {
        for (int x = 0; x < _grid.Width; ++x)
        {
            const std::string place = "column " + std::to_string(x);
            // Beside a pet board every spawner has an entry, whatever the file says.
            const auto& spawner = _spawners._spawnerItems[x];
            const bool drops = spawner && (_level.Config->ZandorMode || _spawners.HasSpawner(x));
            if (drops)
                for (const GridColor color : spawner->GetActiveColors())
                    _supply[{GridItemType::Piece, color}] += endless;
            if (_spawners._preplacedSpawns.empty())
                continue;
            for (const SpawnableItem& spawn : _spawners._preplacedSpawns[x])
            {
                CheckItem(place, spawn.type, spawn.color, spawn.config, true);
                CheckItem(place, spawn.above, GridColor::None, spawn.aboveConfig, true);
                if (!drops && !spawn.IsEmpty())
                    Report(place, "nothing falls where there is no spawner");
            }
        }
    }

    void CheckGoals()
    {
        const std::vector<GoalData>& goals = _level.Config->Goals;
        if (goals.size() > mostGoals)
            Report("Config.Goals", "players see only four goals");
        for (const GoalData& goal : goals)
        {
            const GridItemTypeColor wanted{goal.Type, goal.Color};
            const bool isBlock = HasItemAttribute(goal.Type, GridItemType::MultiItem);
            const int most = _supply[wanted] / (isBlock ? partsOfBlock : 1);
            const bool isMade =
                HasItemAttribute(goal.Type, GridItemType::PowerUp) && goal.Color == GridColor::None;
            if (!isMade && goal.Amount > most)
                Report("Config.Goals", wanted.ToString() + " wants " + std::to_string(goal.Amount) +
                                           ", and there are " + std::to_string(most));
        }
    }

    // Each cell by itself, which tells whose mistake it is.
    void CheckPetBoard()
    {
        LevelData level = _level;
        level.Grid->Cells.assign(_grid.Cells.size(), {});
        const std::vector<PetCellData> cells = std::exchange(level.PetGrid->Cells, {});
        const auto build = [&]
        {
            Engine::FrameClock clock;
            ZandorLevel(level, {}, {}, clock).PostStart();
        };
        if (!Build("PetGrid", build))
            return;
        for (int index = 0; index < static_cast<int>(cells.size()); ++index)
        {
            level.PetGrid->Cells.assign(index, {});
            level.PetGrid->Cells.push_back(cells[index]);
            Build("PetGrid, cell " + GridCoordinate::GetCoord(index, level.PetGrid->Width).ToString(), build);
        }
    }

    const LevelData& _level;
    const CellGridData& _grid;
    const SpawnerGrid& _spawners;
    ItemStore _items;
    GridItemFactory _factory{_items};
    std::unordered_map<GridItemTypeColor, int> _supply; // a block counts for each of its parts
    std::vector<std::string> _mistakes;
};

} // namespace

std::vector<std::string> FindLevelMistakes(const LevelData& level)
{
    return LevelCheck(level).FindMistakes();
}

} // namespace Vorsk::Bot
