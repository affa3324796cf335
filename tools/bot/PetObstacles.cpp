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

// Others of the queue don't take its place.
void TakeOutClaw(MetaSettings& settings, FixedClawSpawnerSettings claws, std::size_t index)
{
    const auto count = static_cast<int>(claws.clawQueue.size());
    claws.maxClawSpawnCount = claws.maxClawSpawnCount * (count - 1) / count;
    claws.clawQueue.erase(claws.clawQueue.begin() + std::ptrdiff_t(index));
    settings.Set(claws);
}

} // namespace

std::vector<TakenObstacle> TakeOutEachObstacle(const LevelData& level)
{
    std::vector<TakenObstacle> taken;
    const auto add = [&](std::string name) -> LevelData& {
        return taken.emplace_back(TakenObstacle{std::move(name), level}).Level;
    };

    PetGridData rest = *level.PetGrid;
    for (std::size_t index = 0; index < rest.Cells.size(); ++index)
    {
        const GridCoordinate cell(int(index) % rest.Width, int(index) / rest.Width);
        for (auto layer : {&PetCellData::Below, &PetCellData::Above})
            if (const auto& item = rest.Cells[index].*layer)
                (add(NameOf(item->Type, cell.X)).PetGrid->Cells[index].*layer).reset();
        const auto& stack = rest.Cells[index].PathItems;
        for (int slot = 0; stack && slot < std::ssize(*stack); ++slot)
        {
            const auto& item = (*stack)[std::size_t(slot)];
            if (!item)
                continue;
            const PetItemType type = item->Type;
            PetGridData& grid = *add(NameOf(type, cell.X)).PetGrid;
            TakeOut(grid, {cell, slot}, type);
            CloseGaps(grid);
            TakeOut(rest, {cell, slot}, type);
        }
    }
    if (const auto claws = level.Config->MetaSettings.TryGet<FixedClawSpawnerSettings>())
        for (std::size_t i = 0; i < claws->clawQueue.size(); ++i)
            TakeOutClaw(add(std::string(Engine::EnumName(claws->clawQueue[i].ClawType)) + " that comes later")
                            .Config->MetaSettings,
                        *claws, i);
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
