#pragma once

#include "engine/base/Event.h"
#include "engine/base/Vector.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/GridItem.h"
#include "switcher/simulation/FixedTime.h"

namespace Vorsk::Switcher
{

class GridIdleStateHandler;
class IInteractionContext;
class SpawnerGrid;
struct SwitcherSimulationSettings;

// Makes items fall: straight down, through gaps of void cells, or diagonally into a hole that nothing above
// can fill. Positions are continuous, and an item belongs to the cell nearest to it. Cells are visited column
// by column, from the bottom up, the extra rows included. A moving item books the cell that it moves into.
class CellUpdater
{
public:
    CellUpdater(CellGrid& grid, const SpawnerGrid& spawners, GridIdleStateHandler& idleState,
                const SwitcherSimulationSettings& settings, IInteractionContext& context);

    void Tick(FixedTime time);

    // With the velocity at which it landed.
    Engine::Event<GridItem&, Engine::Vec2f> ItemLanded;

private:
    // A slide's state, the neighbour below on its side, and the sideways step.
    struct Side
    {
        GridItemState State;
        int Step;

        GridCoordinate Below(GridCoordinate c) const { return {c.X + Step, c.Y - 1}; }
    };
    static constexpr Side LeftSide{GridItemState::FallingDiagonallyLeft, -1};
    static constexpr Side RightSide{GridItemState::FallingDiagonallyRight, 1};

    // One item's movement in one tick.
    struct Move
    {
        GridItem& Item;
        const GridCell& Place;
        GridCoordinate Cell;
        Engine::Vec2f TickVelocity;
        Engine::Vec2f Proposed;
        GridCoordinate Landing;
        const GridCell* LandingCell; // null below the board

        // Where it would be, it touches what lies at that height.
        bool Reaches(float height) const { return Proposed.y - height < 1; }
    };

    void UpdateColumn(int x, FixedTime time);

    void TryStartFall(GridItem& item, GridCoordinate cell);
    bool TryStartSlide(GridItem& item, GridCoordinate cell, const Side& side);

    bool IsFree(const GridCell* cell, bool ignoreBookings) const;
    // Follows a gap of void cells down to where the item would end.
    bool CanFallFrom(GridCoordinate from, GridCoordinate& target) const;
    bool CanSlide(GridCoordinate from, const Side& side) const;
    bool CanSlideTo(GridCoordinate from, GridCoordinate target, const Side& side, bool ignoreBookings) const;
    bool IsClosedAbove(GridCoordinate target, const Side& side) const;
    // Nothing resting above the item could slide that way instead.
    bool MaySlideBeforeItsColumn(GridCoordinate cell, const Side& side) const;
    bool IsBelowSpawner(GridCoordinate cell) const;
    bool HoldsItemSliding(GridCoordinate cell, const Side& side) const;
    int HolesAvailableBelow(GridCoordinate cell, const GridItem& item) const;

    void Fall(GridItem& item, const GridCell& place, GridCoordinate cell, FixedTime time);
    Move ProposeFall(GridItem& item, const GridCell& place, GridCoordinate cell, float dt) const;
    Move ProposeSlide(GridItem& item, const GridCell& place, GridCoordinate cell, float dt) const;
    bool CollidesWithSlidingNeighbour(const Move& move) const;
    void MoveTo(GridItem& item, const GridCell* cell, Engine::Vec2f position);
    void Advance(const Move& move);
    void FollowItemBelow(const Move& move, const GridItem& below);
    void FallThroughGap(const Move& move);
    void Slide(const Move& move);
    void ChangeCell(const Move& move, GridCoordinate next);
    void ChangeCellSliding(const Move& move, GridCoordinate next);
    void SnapSlide(GridItem& item, GridCoordinate place);
    void Snap(const Move& move, GridCoordinate place);
    void Land(const Move& move, GridCoordinate place);

    void Book(GridItem& item, GridCoordinate target);
    void ClearBooking(GridCoordinate cell);

    CellGrid& _grid;
    const SpawnerGrid& _spawners;
    GridIdleStateHandler& _idleState;
    const SwitcherSimulationSettings& _settings;
    IInteractionContext& _context;
    Engine::Vec2f _gravity;
    bool _lastSlideTestWasLeft = false;
};

} // namespace Vorsk::Switcher
