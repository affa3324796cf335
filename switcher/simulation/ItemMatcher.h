#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"

#include <vector>

namespace Vorsk::Switcher
{

class CellGrid;
class CellProcessor;
class GridIdleStateHandler;
class IMatcher;
class ItemGenerator;
struct Match;
struct SwitcherSimulationSettings;

// Turns the matches on the board into hits on their pieces. Matches of one colour that touch form a field; a
// field waits while a piece of its colour still falls onto it, unless the player's own move made it.
class ItemMatcher
{
public:
    ItemMatcher(CellGrid& grid, const IMatcher& matcher, CellProcessor& cellProcessor,
                GridIdleStateHandler& idleState, const SwitcherSimulationSettings& settings,
                const ItemGenerator& generator);

    void Tick();

    bool IsDisabled = false;

    Engine::Event<const Match&> MatchProcessed;

private:
    // A connected area of one colour with at least one matched cell.
    struct Field
    {
        std::vector<GridCoordinate> Cells;
        std::vector<int> Matches; // indices, in the order of the cells
    };
    std::vector<Field> FindFields(const std::vector<Match>& matches) const;
    bool MustWait(const Field& field) const;
    bool IsPieceArriving(const Field& field, GridCoordinate cell) const;
    void Process(const Match& match);
    GridCoordinate ChooseSpawnCell(const Match& match) const;

    CellGrid& _grid;
    const IMatcher& _matcher;
    CellProcessor& _cellProcessor;
    GridIdleStateHandler& _idleState;
    const SwitcherSimulationSettings& _settings;
    const ItemGenerator& _generator;
};

} // namespace Vorsk::Switcher
