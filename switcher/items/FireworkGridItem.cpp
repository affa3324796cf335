/*
 * Spends the rockets of a box one hit at a time and, when none is left, strikes the whole board. A
 * hit lowers one entry of ColorHealth through TakePoint, and the hit that brings the sum to zero
 * starts the explosion. That waits for its effects, marks one target in each cell that offers one,
 * removes the box and then requests damage for all targets under a single process index.
 */
#include "switcher/items/FireworkGridItem.h"

#include "core/Random.h"
#include "switcher/board/CellGrid.h"
#include "switcher/items/ItemReactions.h"

#include <algorithm>
#include <numeric>

namespace Vorsk::Switcher
{

namespace
{

constexpr int colorCount = std::tuple_size_v<decltype(FireworkGridItem::ColorHealth)>;

} // namespace

FireworkGridItem::FireworkGridItem(GridItemConfig config)
    : MultiGridItem(GridItemType::Firework, config, GridColor::None)
{
    OneInteractionPerIndex = true;
}

int FireworkGridItem::Health() const
{
    return std::accumulate(ColorHealth.begin(), ColorHealth.end(), 0);
}

bool FireworkGridItem::WillDieFromMissileHit(int hits) const
{
    // The head's rockets are counted, so every part of the block gives the same answer.
    return GetHead(*this).Health() <= hits;
}

Engine::Task<> FireworkGridItem::MultiInteractAsync(ItemOperation operation, IInteractionContext& context)
{
    // The box stays on the board while its explosion waits. Hits in that time must end here, or
    // they would go on drawing random colours for nothing.
    if (!IsHit(operation.Op) || Health() < 1)
        co_return;
    bool isHit = false;
    if (operation.Op == GridItemOp::Damage)
        isHit = TakeAnyPoint(context);
    else
    {
        const GridColor color =
            operation.InteractingItem ? operation.InteractingItem->Color : GridColor::None;
        // A hit without a colour draws just once and is lost if that colour has run out, unlike
        // direct damage, which goes on trying.
        isHit = TakePoint(color == GridColor::None ? Core::PickIndex(context.GetRandom(), colorCount)
                                                   : static_cast<int>(color));
    }
    if (isHit && Health() < 1)
        co_await ExplodeAsync(context);
}

// Every try is a draw, also one for a colour that has gone.
bool FireworkGridItem::TakeAnyPoint(IInteractionContext& context)
{
    // With only colour 2 left, a first draw of 0 fails and leaves 1, 2 and 3; the next draw of
    // index 1 then finds colour 2. Four draws are the limit.
    std::vector<int> colors{0, 1, 2, 3};
    while (!colors.empty())
    {
        const auto picked =
            colors.begin() + Core::PickIndex(context.GetRandom(), static_cast<int>(colors.size()));
        if (TakePoint(*picked))
            return true;
        colors.erase(picked);
    }
    return false;
}

bool FireworkGridItem::TakePoint(int color)
{
    // The range is tested first, as it guards the array access.
    if (color >= colorCount || ColorHealth[color] < 1)
        return false;
    --ColorHealth[color];
    OnHit.Raise(static_cast<GridColor>(color));
    return true;
}

Engine::Task<> FireworkGridItem::ExplodeAsync(IInteractionContext& context)
{
    // Covers both waits below, 1.26 together.
    context.PreventIdleState(2);
    co_await context.WaitFor(0.25f);
    OnExplode.Raise();
    co_await context.WaitFor(1.01f);

    std::vector<GridItem*> targets = MarkTargets(context);
    context.Start(context.RemoveItemsAsync(Children));

    // One action for the whole board, the power-ups first.
    context.BumpCurrentProcessIndex();
    const HitOptions hit{.IndexOverride = context.GetCurrentProcessIndex()};
    // Stable, so that within both groups the targets keep the order of their cells.
    std::ranges::stable_partition(targets, &GridItem::IsPowerUp);
    for (GridItem* target : targets)
    {
        context.GetCellGrid().ClearStateOnItem(*target, GridItemState::TargetedByColorBomb);
        context.AddProcessRequest(ToGridCoord(Position), this, *target, GridItemOp::Damage, hit);
    }
}

// In each cell the overlay, or else the item, or else the base.
std::vector<GridItem*> FireworkGridItem::MarkTargets(IInteractionContext& context)
{
    const CellGrid& grid = context.GetCellGrid();
    std::vector<GridItem*> targets;
    for (int index = 0; index < grid.CellCount(); ++index)
    {
        const GridCell& cell = grid.GetAtIndex(index);
        if (cell.NotTargetable())
            continue;
        GridItem* target = cell.Overlay;
        if (!target && cell.Item != this)
            target = cell.Item;
        // An item that is marked already, by this loop or by another effect, is left out and the
        // cell's base is taken instead, if there is one. This also keeps an item from being listed
        // twice.
        if (!target || (target == cell.Item && target->IsStateSet(GridItemState::TargetedByColorBomb)))
            target = cell.Base;
        if (!target)
            continue;
        context.GetCellGrid().SetStateOnItem(*target, GridItemState::TargetedByColorBomb);
        targets.push_back(target);
    }
    return targets;
}

} // namespace Vorsk::Switcher
