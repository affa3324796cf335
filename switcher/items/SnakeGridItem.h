#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItem.h"

#include <vector>

namespace Vorsk::Switcher
{

class CellGrid;

// One segment of a snake that lies across several cells. The config is its shape: an end, which is the head,
// a corner or a straight piece. Every action takes one segment off the far end, however many of the snake's
// cells it reaches; the head goes together with the last one. The segments leave one after the other.
class SnakeGridItem final : public GridItem
{
public:
    static constexpr int RemoveDuration = 10; // ticks between two segments

    explicit SnakeGridItem(GridItemConfig config);

    // Links the segments that follow this head.
    void SetupSnakeIndex(CellGrid& grid, int index, GridCoordinate coordinate);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;
    bool WillDieFromMissileHit(int) const override { return HealthLeft() < 1; }

    bool IsEnd() const;
    const SnakeGridItem& FindBase() const;
    int HealthLeft() const;

    GridItemConfig ItemConfig;
    SnakeGridItem* NextItem = nullptr;   // away from the head
    SnakeGridItem* BeforeItem = nullptr; // toward the head
    int SnakeIndex = -1;
    bool Removed = false; // waits for its turn to leave

    Engine::Event<GridDirection> RotateHead;
    Engine::Event<GridCoordinate> MoveHead;
    Engine::Event<GridDirection> UpdateCorner;
    Engine::Event<> KillItem;

private:
    bool IsCorner() const;
    void Enqueue(SnakeGridItem& segment);
    Engine::Task<> RemoveSnake(IInteractionContext& context);

    // Of the head only.
    std::vector<int> _interactByIndex;
    std::vector<SnakeGridItem*> _queue;
    bool _isRemoving = false;
};

} // namespace Vorsk::Switcher
