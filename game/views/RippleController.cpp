/*
 * Pushes the pictures of items away from a blast and brings them back. The functions that add a
 * ripple only queue it with its size, reach, time and strength, and Update does all the work. It
 * picks the items of a new ripple once through FindItems, then writes their offsets each frame as
 * a push, set by the distance curve, times a strength, set by the movement curve. The offsets are
 * written and not added up, so frames cannot pile them up.
 */
#include "game/views/RippleController.h"

#include "engine/stage/Object.h"
#include "game/views/SwitcherGameSettings.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/CellGrid.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace Vorsk::Game
{

namespace
{

using Switcher::GridCoordinate;

// dx and dy count from the centre of the ripple. VerticalOnly keeps the column with dx 0,
// HorizontalOnly the row with dy 0, and Omni passes every cell.
bool IsOnAxis(const RipplePoint& point, int dx, int dy)
{
    return (point.Type != RippleType::VerticalOnly || dx == 0) &&
           (point.Type != RippleType::HorizontalOnly || dy == 0);
}

// In whole cells, to the nearest cell of the source that lies on the board.
float DistanceToSource(const Switcher::CellGrid& grid, const RipplePoint& point, GridCoordinate cell)
{
    // Stays this large if no cell of the source passes the tests below.
    float nearest = std::numeric_limits<float>::max();
    // Size 3 gives a reach of 2, so the source is a square of 5 x 5 cells. Size 1 is the centre
    // alone.
    const int reach = point.Size - 1;
    for (int dy = -reach; dy <= reach; ++dy)
        for (int dx = -reach; dx <= reach; ++dx)
            if (const GridCoordinate source = point.Coordinate + GridCoordinate(dx, dy);
                IsOnAxis(point, dx, dy) && grid.IsInsideGrid(source))
                nearest = std::min(nearest, static_cast<float>(cell.DistanceTo(source)));
    return nearest;
}

} // namespace

void RippleController::AddBombRipplePoint(GridCoordinate cell)
{
    // 5 x 5 cells stand still and 5 rings around them move, so the ripple ends 2 + 5 = 7 cells
    // from the centre.
    Add({cell, 3, 5, _settings.BombTime, _settings.BombMagnitude});
}

void RippleController::AddBombBombRipplePoint(GridCoordinate cell)
{
    Add({cell, 4, 7, _settings.BombBombTime, _settings.BombBombMagnitude});
}

void RippleController::AddColorBombRipplePoint(GridCoordinate cell)
{
    // 11 rings cover a board of 9 x 9 cells even from a corner, but the distance curve decides how
    // much of the push is left out there.
    Add({cell, 1, 11, _settings.ColorBombTime, _settings.ColorBombMagnitude});
}

void RippleController::AddHammerRipplePoint(GridCoordinate cell)
{
    Add({cell, 1, 5, _settings.BombTime, _settings.BombMagnitude});
}

void RippleController::AddSingleTileRipplePoint(GridCoordinate cell, RippleType type)
{
    Add({cell, 1, _settings.SinglePointRippleSize, _settings.SinglePointRippleTime,
         _settings.SinglePointRippleMagnitude, type});
}

void RippleController::Update(float seconds)
{
    for (Ripple& ripple : _ripples)
    {
        // The items are looked up in the first update and not when the ripple is added, so the
        // board counts as it stands in that frame.
        if (!ripple.IsStarted)
            ripple.Items = FindItems(ripple.Point);
        ripple.IsStarted = true;
        ripple.Time += seconds;
        // With the default curve and a time of 0.5 seconds the strength is 0 at the start, 0.5
        // after 0.25 seconds and 0 again at the end.
        const float strength = _settings.RippleGlobalMovementCurve.At(ripple.Time / ripple.Point.TotalTime);
        for (const MovedItem& item : ripple.Items)
            if (item.View)
            {
                Engine::Vec3f& place = item.View->ViewTransform->LocalPosition;
                place = {item.Push.x * strength, item.Push.y * strength, place.z};
            }
    }
    // Comes after the loop, so that a ripple still writes its offsets at the end of the curve.
    // Without that last step its items would stay where the frame before had put them.
    std::erase_if(_ripples, [](const Ripple& ripple) { return ripple.Time >= ripple.Point.TotalTime; });
}

std::vector<RippleController::MovedItem> RippleController::FindItems(const RipplePoint& point) const
{
    const Switcher::CellGrid& grid = _view.Grid();
    const int still = point.Size - 1;
    const int reach = still + point.MaxRippleSize;
    std::vector<MovedItem> items;
    for (int dy = -reach; dy <= reach; ++dy)
        for (int dx = -reach; dx <= reach; ++dx)
        {
            const int x = point.Coordinate.X + dx;
            const int y = point.Coordinate.Y + dy;
            // Rings are square: a cell counts by the larger of its two offsets, so (2, 1) lies in
            // ring 2.
            const bool isSource = std::max(std::abs(dx), std::abs(dy)) <= still;
            const Switcher::GridCell* cell = grid.Get(x, y);
            if (isSource || !IsOnAxis(point, dx, dy) || !cell || !cell->Item || cell->Item->IsStatic() ||
                cell->Overlay)
                continue;
            GridItemView* view = _view.Views.GetGridItemView(*cell->Item);
            if (!view)
                continue;
            // A turned board turns the pushes of its items, which stand upright in it.
            const float push = _settings.RippleGlobalDistanceCurve.At(DistanceToSource(grid, point, {x, y})) *
                               point.Magnitude * (_view.IsZandor() ? -1.0f : 1.0f);
            // The clamp leaves only the direction on each axis. An item at dx 3 and dy -1 gets the
            // whole push to both sides, as (push, -push).
            items.push_back({*view, {push * std::clamp(dx, -1, 1), push * std::clamp(dy, -1, 1)}});
        }
    return items;
}

} // namespace Vorsk::Game
