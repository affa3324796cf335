#include "tools/bot/PetObstacles.h"

#include "engine/base/Record.h"
#include "switcher/petboard/PetShape.h"

#include <optional>
#include <utility>

namespace Vorsk::Bot
{

using namespace Switcher;

namespace
{

std::string NameOf(PetItemType type, int column)
{
    return std::string(Engine::EnumName(type)) + " in column " + std::to_string(column);
}

// The place of a part in the level, if it is of this kind.
std::optional<PetItemData>* FindPart(PetGridData& grid, PetSlot place, PetItemType type)
{
    if (place.Cell.X >= grid.Width || place.Cell.Y >= grid.Height)
        return nullptr;
    auto& stack = grid.Cells[std::size_t(place.Cell.GetIndex(grid.Width))].PathItems;
    if (!stack || place.Slot >= std::ssize(*stack))
        return nullptr;
    std::optional<PetItemData>& part = (*stack)[std::size_t(place.Slot)];
    return part && part->Type == type ? &part : nullptr;
}

// Leaves gaps. The lowest part on the left stands for the whole; the shape of a wall begins at its top.
void TakeOut(PetGridData& grid, PetSlot place, PetItemType type)
{
    constexpr PetSlot single[] = {{}};
    const PetShape* shape = GetShape(type);
    for (const PetSlot part : shape ? shape->Parts : single)
        if (auto* found = FindPart(grid, !shape || shape->IsRigid ? place + part : place - part, type))
            found->reset();
}

void CloseGaps(PetGridData& grid)
{
    for (PetCellData& cell : grid.Cells)
        if (cell.PathItems)
            std::erase(*cell.PathItems, std::nullopt);
}

// The level of one more obstacle, for the caller to take it out.
LevelData& Add(std::vector<TakenObstacle>& taken, std::string name, const LevelData& level)
{
    return taken.emplace_back(TakenObstacle{std::move(name), level}).Level;
}

void TakeSingleItems(const LevelData& level, std::vector<TakenObstacle>& taken)
{
    const PetGridData& grid = *level.PetGrid;
    for (std::size_t index = 0; index < grid.Cells.size(); ++index)
        for (const auto layer : {&PetCellData::Below, &PetCellData::Above})
            if (const auto& item = grid.Cells[index].*layer)
            {
                LevelData& rest = Add(taken, NameOf(item->Type, int(index) % grid.Width), level);
                (rest.PetGrid->Cells[index].*layer).reset();
            }
}

void TakePathItems(const LevelData& level, std::vector<TakenObstacle>& taken)
{
    PetGridData left = *level.PetGrid; // what has not been taken yet
    for (int index = 0; index < std::ssize(left.Cells); ++index)
    {
        const GridCoordinate cell(index % left.Width, index / left.Width);
        const auto& stack = left.Cells[std::size_t(index)].PathItems;
        for (int slot = 0; stack && slot < std::ssize(*stack); ++slot)
            if (const auto item = (*stack)[std::size_t(slot)])
            {
                PetGridData& rest = *Add(taken, NameOf(item->Type, cell.X), level).PetGrid;
                TakeOut(rest, {cell, slot}, item->Type);
                CloseGaps(rest);
                TakeOut(left, {cell, slot}, item->Type);
            }
    }
}

// Others of the queue don't take a claw's place.
void TakeClaws(const LevelData& level, std::vector<TakenObstacle>& taken)
{
    const auto claws = level.Config->MetaSettings.TryGet<FixedClawSpawnerSettings>();
    const int count = claws ? static_cast<int>(claws->clawQueue.size()) : 0;
    for (int i = 0; i < count; ++i)
    {
        FixedClawSpawnerSettings rest = *claws;
        rest.maxClawSpawnCount = rest.maxClawSpawnCount * (count - 1) / count;
        rest.clawQueue.erase(rest.clawQueue.begin() + i);
        const std::string kind(Engine::EnumName(claws->clawQueue[std::size_t(i)].ClawType));
        Add(taken, kind + " that comes later", level).Config->MetaSettings.Set(rest);
    }
}

} // namespace

std::vector<TakenObstacle> TakeOutEachObstacle(const LevelData& level)
{
    std::vector<TakenObstacle> taken;
    TakeSingleItems(level, taken);
    TakePathItems(level, taken);
    TakeClaws(level, taken);
    return taken;
}

std::vector<ObstacleWeight> WeighObstacles(const LevelData& level, const LevelTuning& tuning,
                                           const BotBatch& batch)
{
    std::vector<LevelData> levels{level};
    std::vector<ObstacleWeight> weights;
    for (TakenObstacle& obstacle : TakeOutEachObstacle(level))
    {
        weights.push_back({std::move(obstacle.Name)});
        levels.push_back(std::move(obstacle.Level));
    }
    const auto games = FastBotServer(std::move(levels), tuning).MultiThreadRun(batch).MovesToWin;
    for (std::size_t i = 0; i < weights.size(); ++i)
        for (std::size_t game = 0; game < games[0].size(); ++game)
            weights[i].ChangedGames += games[i + 1][game] != games[0][game];
    return weights;
}

} // namespace Vorsk::Bot
