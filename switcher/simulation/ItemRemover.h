#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/GridItem.h"
#include "switcher/items/IInteractionContext.h"

#include <memory>
#include <vector>

namespace Vorsk::Switcher
{

class GridIdleStateHandler;
class IGoalsHandler;
class ItemGenerator;
class SwitcherStatCollector;

enum class CellLayer
{
    Item,
    Base,
    Overlay
};

// Everything that leaves the board leaves it here: marked at once, so that nothing takes it twice, and taken
// out some ticks later, when its views have had the time to show it.
class ItemRemover
{
public:
    ItemRemover(CellGrid& grid, GridIdleStateHandler& idleState, ItemGenerator& generator,
                IGoalsHandler& goals, SwitcherStatCollector& statistics,
                const SwitcherSimulationSettings& settings, bool isFullyHeadless);

    // Finished at once when there is nothing to remove or it is leaving already. Dropping the task drops only
    // the wait.
    Engine::Task<> RemoveAsync(GridCoordinate coordinate, CellLayer layer, RemovalOptions options = {},
                               GridItemType powerUpAfterwards = GridItemType::None);
    Engine::Task<> RemoveAsync(GridItem& item, CellLayer layer, RemovalOptions options = {});

    void RemoveInstant(GridCoordinate coordinate, CellLayer layer, RemovalOptions options = {});
    void RemoveInstant(GridItem& item, CellLayer layer, RemovalOptions options = {});

    void Tick();

    Engine::Event<GridItem&, bool> ItemRemoveStarted; // with whether its view stays
    Engine::Event<GridItem&, bool> ItemRemoved;
    Engine::Event<const GridCell&, GridItem&> BaseRemoveStarted;
    Engine::Event<const GridCell&, GridItem&> BaseRemoved;
    Engine::Event<const GridCell&, GridItem&> OverlayRemoveStarted;
    Engine::Event<const GridCell&, GridItem&> OverlayRemoved;
    // Every removed piece, with whether the player's own move did it.
    Engine::Event<GridCoordinate, GridColor, bool> PieceRemoved;

private:
    struct Request
    {
        GridCoordinate Coordinate;
        GridItem* Item = nullptr; // followed when set
        CellLayer Layer = CellLayer::Item;
        RemovalOptions Options;
        int TicksToActivation = 0;
        GridItemType PowerUpAfterwards = GridItemType::None;
        Engine::Completion<> Done;
    };

    static GridItem*& GetLayer(GridCell& cell, CellLayer layer);
    CellGrid::FoundCell Find(const Request& request);
    // Marks what is to be removed. False when there is nothing, or when it is leaving already.
    bool TryMark(Request& request);
    Engine::Task<> AddAsync(Request request);
    void Remove(const Request& request);

    CellGrid& _grid;
    GridIdleStateHandler& _idleState;
    ItemGenerator& _generator;
    IGoalsHandler& _goals;
    SwitcherStatCollector& _statistics;
    const SwitcherSimulationSettings& _settings;
    bool _isFullyHeadless;
    std::vector<std::unique_ptr<Request>> _requests;
};

} // namespace Vorsk::Switcher
