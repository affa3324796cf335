#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/Vector.h"
#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItem.h"

#include <memory>
#include <vector>

namespace Vorsk::Switcher
{

class CellGrid;
class IInteractionContext;
class IItemFactory;
struct GridCell;

// Puts new items on the board other than from above: power-ups of matches, what obstacles leave behind, and
// what the pet board throws in.
class ItemCreator
{
public:
    ItemCreator(CellGrid& grid, IItemFactory& items, IInteractionContext& context);

    // Created in the next run of this stage, so that the item can match in the same tick.
    Engine::Task<GridItem*> CreateItemAsync(GridCoordinate coordinate, GridItemType type, GridColor color);
    Engine::Task<GridItem*> CreateBaseAsync(GridCoordinate coordinate, GridItemType type);

    // Whatever lies in the cell's layer is replaced.
    GridItem& CreateItem(GridCoordinate coordinate, GridItemType type, GridColor color = GridColor::None,
                         GridItemConfig config = GridItemConfig::Default,
                         GridItemState state = GridItemState::None);
    GridItem& CreateBase(GridCoordinate coordinate, GridItemType type,
                         GridItemConfig config = GridItemConfig::Default);
    GridItem& CreateItemOutsideGrid(GridCoordinate coordinate, GridItemType type);

    // An item that the pet board throws. It finds its place by itself.
    Engine::Task<> CreateItemFromZandor(GridCoordinate coordinate, GridItemType type, int ticks,
                                        OperationData data);
    // One over every cell of an area that can take it: offsets from shape.X to shape.Y in both directions.
    void CreateItemsFromZandor(GridCoordinate coordinate, GridItemType type, Engine::Vec2f shape);

    void Tick();

    Engine::Event<GridCoordinate, GridItem&> ItemCreated;
    Engine::Event<GridCoordinate, GridItem&> ItemCreatedOutsideGrid;

private:
    struct Request
    {
        GridCoordinate Coordinate;
        GridItemType Type;
        GridColor Color;
        bool IsBase;
        Engine::Completion<GridItem*> Created;
    };
    Engine::Task<GridItem*> AddAsync(GridCoordinate coordinate, GridItemType type, GridColor color,
                                     bool isBase);

    CellGrid& _grid;
    IItemFactory& _items;
    IInteractionContext& _context;
    std::vector<std::unique_ptr<Request>> _requests;
};

} // namespace Vorsk::Switcher
