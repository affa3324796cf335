/*
 * Links the segments of a snake into a chain from its head and takes it apart again from the far
 * end. SetupSnakeIndex has to run on the head first, since a hit on any segment climbs the chain
 * to the head, which keeps the queue and the record of counted actions. InteractAsync only cuts
 * off the last segment and queues it; RemoveSnake then takes the queued ones out of the grid at
 * intervals. A cut segment keeps its link toward the head, which later hits and the removal both
 * need.
 */
#include "switcher/items/SnakeGridItem.h"

#include "core/Debug.h"
#include "engine/base/Errors.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/ItemReactions.h"

#include <algorithm>

namespace Vorsk::Switcher
{

namespace
{

// The sides of its cell through which a segment joins its neighbours. For a head, First points to
// the body; for the others either side may be the way in.
struct Shape
{
    GridItemConfig Config;
    GridDirection First;
    GridDirection Second; // None for a head
};

constexpr Shape shapes[] = {{GridItemConfig::EndUp, GridDirection::Up, GridDirection::None},
                            {GridItemConfig::EndDown, GridDirection::Down, GridDirection::None},
                            {GridItemConfig::EndLeft, GridDirection::Left, GridDirection::None},
                            {GridItemConfig::EndRight, GridDirection::Right, GridDirection::None},
                            {GridItemConfig::LeftUp, GridDirection::Left, GridDirection::Up},
                            {GridItemConfig::LeftDown, GridDirection::Left, GridDirection::Down},
                            {GridItemConfig::RightUp, GridDirection::Right, GridDirection::Up},
                            {GridItemConfig::RightDown, GridDirection::Right, GridDirection::Down},
                            {GridItemConfig::LeftRight, GridDirection::Left, GridDirection::Right},
                            {GridItemConfig::UpDown, GridDirection::Down, GridDirection::Up}};

const Shape& GetShape(GridItemConfig config)
{
    const auto shape = std::ranges::find(shapes, config, &Shape::Config);
    if (shape == std::end(shapes))
        throw Engine::ArgumentOutOfRangeError("config", "This is no shape of a snake.");
    return *shape;
}

// The side on which the snake goes on, coming from a cell in a direction. A shape that does not join up leads
// back along its first side.
GridDirection GetNextDirection(const Shape& shape, GridDirection arrival)
{
    // Entering a RightDown piece while going Up, the snake goes on Right, as Up is not the
    // opposite of Right; entering it while going Left, it goes on Down.
    return arrival == GetOppositeDirection(shape.First) ? shape.Second : shape.First;
}

SnakeGridItem* GetSnake(const CellGrid& grid, GridCoordinate coordinate)
{
    return dynamic_cast<SnakeGridItem*>(grid.GetItem(coordinate));
}

} // namespace

// The config is not checked here: one without an entry in shapes makes GetShape throw when the
// shape is first asked for.
SnakeGridItem::SnakeGridItem(GridItemConfig config)
    : GridItem(GridItemType::Snake, config, GridColor::None)
    , ItemConfig(config == GridItemConfig::Default ? GridItemConfig::UpDown : config)
{
}

void SnakeGridItem::SetupSnakeIndex(CellGrid& grid, int index, GridCoordinate coordinate)
{
    SnakeIndex = index;
    SnakeGridItem* last = this;
    GridDirection direction = GetShape(ItemConfig).First;
    while (true)
    {
        coordinate = coordinate.GetAdjacent(direction);
        SnakeGridItem* next = GetSnake(grid, coordinate);
        if (!next || next->IsEnd())
            return;
        // A body that loops back on itself also ends here, as its segments already carry the
        // index. For that the index passed in must not be -1.
        if (next->SnakeIndex != -1)
        {
            Debug::LogError("Two snakes share a body at " + coordinate.ToString());
            return;
        }
        next->SnakeIndex = index;
        next->BeforeItem = last;
        last->NextItem = next;
        last = next;
        direction = GetNextDirection(GetShape(next->ItemConfig), direction);
    }
}

bool SnakeGridItem::IsEnd() const
{
    return GetShape(ItemConfig).Second == GridDirection::None;
}

bool SnakeGridItem::IsCorner() const
{
    return !IsEnd() && ItemConfig != GridItemConfig::LeftRight && ItemConfig != GridItemConfig::UpDown;
}

const SnakeGridItem& SnakeGridItem::FindBase() const
{
    const SnakeGridItem* segment = this;
    while (segment->BeforeItem)
        segment = segment->BeforeItem;
    return *segment;
}

int SnakeGridItem::HealthLeft() const
{
    int linked = 0;
    for (const SnakeGridItem* segment = &FindBase(); segment; segment = segment->NextItem)
        ++linked;
    return linked - static_cast<int>(_queue.size());
}

Engine::Task<> SnakeGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    auto& head = const_cast<SnakeGridItem&>(FindBase());
    // An action with an index counts once, however many segments it reaches; operations with -1
    // count each time.
    if (operation.GroupIndex != -1)
    {
        if (std::ranges::find(head._interactByIndex, operation.GroupIndex) != head._interactByIndex.end())
            co_return;
        head._interactByIndex.push_back(operation.GroupIndex);
    }
    if (!IsHit(operation.Op))
        co_return;

    // From the head: the segment that was hit may have left the chain, and wait for its turn to go.
    SnakeGridItem* last = &head;
    while (last->NextItem)
        last = last->NextItem;
    if (last->BeforeItem)
        last->BeforeItem->NextItem = nullptr;
    head.Enqueue(*last);
    // The head needs no action of its own: with a head and two segments, the first action queues
    // the far one, the second queues the near one and the head.
    if (last->BeforeItem == &head)
        head.Enqueue(head);
    // A running removal picks up what was queued just now, as it goes on until the queue is empty.
    if (!head._isRemoving)
        context.Start(head.RemoveSnake(context));
}

void SnakeGridItem::Enqueue(SnakeGridItem& segment)
{
    // Once only the head is linked, further hits pick it again, but it must be queued just once.
    if (segment.Removed)
        return;
    segment.Removed = true;
    _queue.push_back(&segment);
}

Engine::Task<> SnakeGridItem::RemoveSnake(IInteractionContext& context)
{
    _isRemoving = true;
    while (!_queue.empty())
    {
        SnakeGridItem& current = *_queue.front();
        _queue.erase(_queue.begin());
        if (&current == this)
        {
            // _isRemoving stays set, so that a late hit does not start another removal for a snake
            // that is gone.
            KillItem.Raise();
            context.RemoveItemInstant(*this);
            co_return;
        }
        SnakeGridItem& before = *current.BeforeItem;
        MoveHead.Raise(ToGridCoord(before.Position));
        context.RemoveItemInstant(ToGridCoord(current.Position), true);
        // The next segment may win the level.
        context.PreventIdleState(context.GetSettings().FixedDeltaTime * (RemoveDuration + 1));
        co_await context.WaitForTicks(RemoveDuration);
        // A corner that becomes the end has only the side toward the head left, so it must turn
        // that way; a straight piece keeps its direction. A corner is no head, so its BeforeItem
        // is set.
        if (before.IsCorner())
        {
            const GridDirection direction =
                ToGridCoord(before.Position).GetDirectionTo(ToGridCoord(before.BeforeItem->Position));
            before.UpdateCorner.Raise(direction);
            RotateHead.Raise(direction);
        }
        current.KillItem.Raise();
    }
    _isRemoving = false;
}

} // namespace Vorsk::Switcher
