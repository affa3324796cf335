/*
 * Fires a line blast: rays that run from its cell across the board, and on levels with a pet board
 * across that as well. InteractAsync decides from the operation whether it goes off alone, through
 * FireAsync, or with a second power-up, through FireCombinedAsync. Both get their rays from AddRay
 * and AddPetRay, which store them in _directionBlasts, and pass them to ResolveBlasts, which moves
 * them tick by tick. End then tells the view and the pet's turn that the blast is over.
 */
#include "switcher/items/LineBlastGridItem.h"

#include "switcher/board/CellGrid.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/BombExplosionPatterns.h"
#include "switcher/items/BombGridItem.h"
#include "switcher/items/IPetInteractionContext.h"
#include "switcher/items/ItemReactions.h"

#include <algorithm>
#include <utility>
#include <variant>

namespace Vorsk::Switcher
{

namespace
{

constexpr GridCoordinate left{-1, 0};
constexpr GridCoordinate right{1, 0};
constexpr GridCoordinate up{0, 1};
constexpr GridCoordinate down{0, -1};

// Together with a bomb the rays leave from the rim of the 3 x 3 cells that are hit directly.
constexpr float rim = 1.49f;
// Compared with the summed velocity, not with ticks: at 1 per tick the run can last 501 rounds,
// since the test still passes at exactly 500.
constexpr float maxTravel = 500;

// Void cells do not count as gaps, and the rows above the board are not searched.
bool HasGap(const CellGrid& grid, int column)
{
    for (int y = 0; y < grid.Height(); ++y)
        if (const GridCell* cell = grid.Get({column, y}); cell && !cell->IsVoid() && !cell->Item)
            return true;
    return false;
}

} // namespace

LineBlastGridItem::LineBlastGridItem(GridItemType type, GridItemConfig config)
    : PowerUpGridItem(type, config)
{
}

Engine::Task<> LineBlastGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    IPetInteractionContext* pet = context.GetPetInteractionContext();
    if (operation.Op == GridItemOp::SpawnedFromPet)
        LandFromPetBoard(context, *this, operation, OnPetSpawn, [this] { KillItem.Raise(); });
    else if (operation.Op == GridItemOp::ColorBombActivation && !IsStateSet(GridItemState::PrebookedByItem))
    {
        // Marked before the wait, so a second colour bomb activation during the delay finds the
        // state set and does nothing. The intent is registered early too, so the pet's turn
        // already waits.
        context.GetCellGrid().SetStateOnItem(*this, GridItemState::PrebookedByItem);
        if (pet)
            pet->RegisterIntent(*this);
        co_await context.WaitForTicks(std::get<ColorBombTriggerActivationData>(operation.Data).Delay);
        context.PreventIdleState(0.5f);
        // Position is read after the wait, so the rays leave from where the item is by then.
        SingleLineBlastLogic(context, GridCoordinate(Position).ToVector2());
    }
    else if ((operation.Op == GridItemOp::Activation || operation.Op == GridItemOp::Damage) &&
             CanGoOff(operation.Op))
    {
        if (operation.Op == GridItemOp::Activation && pet)
            pet->RegisterIntent(*this);
        context.GetCellGrid().SetStateOnItem(*this, GridItemState::PrebookedByItem);
        context.PreventIdleState(0.5f);
        // A plain hit, or an activation without a partner, gives a single blast. That one is only
        // started, while a combined one is awaited and keeps this reaction open until it has
        // ended.
        if (operation.Op == GridItemOp::Damage || !operation.InteractingItem)
            SingleLineBlastLogic(context, operation.TargetCoordinate.ToVector2());
        else
            co_await FireCombinedAsync(operation, context);
    }
}

void LineBlastGridItem::SingleLineBlastLogic(IInteractionContext& context, Engine::Vec2f position)
{
    context.Start(FireAsync(context, position));
}

Engine::Task<> LineBlastGridItem::FireAsync(IInteractionContext& context, Engine::Vec2f position)
{
    // The index is raised first and then read, so that the rays and the hit on the blast's own
    // cell share a new one and count as one action.
    context.BumpCurrentProcessIndex();
    const int groupIndex = context.GetCurrentProcessIndex();
    context.TriggerSpecialItemTriggered(*this);
    StartLineBlast.Raise(false);
    // The removal runs beside the rays, not before them. The view has to outlast it, and goes when
    // End raises KillItem.
    context.Start(context.RemoveItemAsync(*this, KeepView));
    const GridCoordinate cell = ToGridCoord(position);
    context.AddProcessRequest(cell, this, cell, GridItemOp::Damage, {.IndexOverride = groupIndex});

    // A ray on the pet board belongs to the view of the ray that runs the other way here.
    const bool hasPetBoard = context.GetPetInteractionContext() != nullptr;
    Rays rays;
    if (Type == GridItemType::LineblastHorizontal)
    {
        rays = {&AddRay(context, position, left, groupIndex), &AddRay(context, position, right, groupIndex)};
        const int leftIndex = Draw(position, *rays[0]);
        const int rightIndex = Draw(position, *rays[1]);
        if (hasPetBoard)
        {
            rays.push_back(&AddPetRay(context, position, left, rightIndex));
            rays.push_back(&AddPetRay(context, position, right, leftIndex));
        }
    }
    else
    {
        rays = {&AddRay(context, position, up, groupIndex), &AddRay(context, position, down, groupIndex)};
        // The booster enters from the edge, and shows only the ray that crosses the board.
        const int firstIndex = Draw(position, *rays[ShowInGameBooster && hasPetBoard ? 1 : 0]);
        // Without the booster the two calls draw rays 0 and 1. With it both draw the same ray: 1
        // on a level with a pet board, 0 elsewhere.
        const int secondIndex = Draw(position, *rays[ShowInGameBooster && !hasPetBoard ? 0 : 1]);
        if (hasPetBoard)
        {
            rays.push_back(&AddPetRay(context, position, up, secondIndex));
            rays.push_back(&AddPetRay(context, position, down, firstIndex));
        }
        VerticalSlideStateToggle(static_cast<int>(position.x), context.GetCellGrid(), true);
    }
    co_await ResolveBlasts(context, cell.X, std::move(rays));
    End(context);
}

Engine::Task<> LineBlastGridItem::FireCombinedAsync(ItemOperation operation, IInteractionContext& context)
{
    context.BumpCurrentProcessIndex();
    const int groupIndex = context.GetCurrentProcessIndex();
    context.TriggerSpecialItemTriggered(*this);
    const GridCoordinate from = operation.InteractingCoordinate;
    const GridCoordinate center = operation.TargetCoordinate;
    // A second line blast gives a cross, a bomb gives three columns and three rows. With any other
    // partner no ray is fired and only End runs.
    if (auto* other = dynamic_cast<LineBlastGridItem*>(operation.InteractingItem))
        co_await FireCrossAsync(context, *other, from, center, groupIndex);
    else if (auto* bomb = dynamic_cast<BombGridItem*>(operation.InteractingItem))
        co_await FireWithBombAsync(context, *bomb, from, center, groupIndex);
    End(context);
}

Engine::Task<> LineBlastGridItem::FireCrossAsync(IInteractionContext& context, LineBlastGridItem& other,
                                                 GridCoordinate from, GridCoordinate center, int groupIndex)
{
    SpawnLineBlastLineBlast.Raise();
    StartLineBlast.Raise(false);
    context.Start(context.RemoveItemAsync(from, KeepView));
    context.Start(context.RemoveItemAsync(center, KeepView));
    other.KillItem.Raise();
    context.AddProcessRequest(center, this, center, GridItemOp::Damage);

    const Engine::Vec2f start = center.ToVector2();
    Rays rays;
    for (const GridCoordinate direction : {left, right, up, down})
        rays.push_back(&AddRay(context, start, direction, groupIndex));
    // Each turn overwrites the index, so it ends as that of the ray going down, the last in the
    // list. The pet ray that goes up belongs to it, so the order of the directions matters.
    int viewIndex = -1;
    for (DirectionBlast* ray : rays)
        viewIndex = Draw(start, *ray);
    if (context.GetPetInteractionContext())
        rays.push_back(&AddPetRay(context, start, up, viewIndex));
    VerticalSlideStateToggle(center.X, context.GetCellGrid(), true);
    co_await ResolveBlasts(context, center.X, std::move(rays));
}

Engine::Task<> LineBlastGridItem::FireWithBombAsync(IInteractionContext& context, BombGridItem& bomb,
                                                    GridCoordinate from, GridCoordinate center,
                                                    int groupIndex)
{
    CellGrid& grid = context.GetCellGrid();
    InGameType = LineBlastType::Big;
    context.PreventIdleState(2.5f);
    SpawnLineBlastBomb.Raise();
    bomb.HideItem.Raise();
    context.RemoveItemInstant(from, true);
    co_await context.WaitFor(0.5f);

    StartLineBlast.Raise(true);
    // Another item may stand in the centre after the half second of waiting. The view is kept only
    // if this blast is still there.
    context.Start(context.RemoveItemAsync(center, {.KeepView = grid.GetItem(center) == this}));
    co_await context.WaitFor(0.05f);

    for (int dy = -1; dy <= 1; ++dy)
        for (int dx = -1; dx <= 1; ++dx)
        {
            const GridCoordinate cell = center + GridCoordinate(dx, dy);
            if (!grid.IsInsideGrid(cell))
                continue;
            context.AddProcessRequest(center, this, cell, GridItemOp::Damage, {.KeepRequestOverTicks = 2});
            grid.SetStateOnCell(cell, GridCellState::CellSpawnReserved, this);
        }
    bomb.KillItem.Raise();

    Rays columns = MakeColumnRays(context, center, groupIndex);
    TriggerSmallShake.Raise();
    // Not awaited, so columns and rows run side by side. The blast ends with the run of the rows.
    context.Start(ResolveBlasts(context, center.X, std::move(columns)));

    Rays rows = MakeRowRays(context, center, groupIndex);
    for (const GridCoordinate offset : BombExplosionPatterns::First)
        if (grid.IsInsideGrid(center + offset))
            grid.ClearStateOnCell(center + offset, GridCellState::CellSpawnReserved);
    TriggerSmallShake.Raise();
    co_await ResolveBlasts(context, center.X, std::move(rows));
}

// Only the rays of the middle are drawn.
LineBlastGridItem::Rays LineBlastGridItem::MakeColumnRays(IInteractionContext& context, GridCoordinate center,
                                                          int groupIndex)
{
    Rays rays;
    // Pet rays are gathered apart and appended, so ResolveBlasts moves the rays of this board
    // first in each tick.
    Rays petRays;
    for (int i = -1; i <= 1; ++i)
    {
        // For a centre of (4, 4) and i = -1 the rays start at (3, 5.49) and (3, 2.51).
        const Engine::Vec2f middle = (center + GridCoordinate(i, 0)).ToVector2();
        const Engine::Vec2f top = middle + Engine::Vec2f{0, rim};
        const Engine::Vec2f bottom = middle - Engine::Vec2f{0, rim};
        DirectionBlast& upRay = AddRay(context, top, up, groupIndex);
        DirectionBlast& downRay = AddRay(context, bottom, down, groupIndex);
        rays.insert(rays.end(), {&upRay, &downRay});
        int viewIndex = -1;
        if (i == 0)
        {
            Draw(top, upRay);
            viewIndex = Draw(bottom, downRay);
        }
        // Beside the middle column the index is still -1 here, as no ray was drawn that the pet
        // ray could belong to.
        if (context.GetPetInteractionContext())
            petRays.push_back(&AddPetRay(context, bottom, up, viewIndex));
    }
    rays.insert(rays.end(), petRays.begin(), petRays.end());
    return rays;
}

LineBlastGridItem::Rays LineBlastGridItem::MakeRowRays(IInteractionContext& context, GridCoordinate center,
                                                       int groupIndex)
{
    Rays rays;
    Rays petRays;
    for (int j = -1; j <= 1; ++j)
    {
        const GridCoordinate row = center + GridCoordinate(0, j);
        // The rays of a row start out at the rim, so its middle cell gets a request of its own.
        context.AddProcessRequest(row, this, row, GridItemOp::Damage);
        const Engine::Vec2f leftStart = row.ToVector2() - Engine::Vec2f{rim, 0};
        const Engine::Vec2f rightStart = row.ToVector2() + Engine::Vec2f{rim, 0};
        DirectionBlast& leftRay = AddRay(context, leftStart, left, groupIndex);
        DirectionBlast& rightRay = AddRay(context, rightStart, right, groupIndex);
        rays.insert(rays.end(), {&leftRay, &rightRay});
        const int leftIndex = j == 0 ? Draw(leftStart, leftRay) : -1;
        const int rightIndex = j == 0 ? Draw(rightStart, rightRay) : -1;
        if (context.GetPetInteractionContext())
        {
            petRays.push_back(&AddPetRay(context, rightStart, right, leftIndex));
            petRays.push_back(&AddPetRay(context, leftStart, left, rightIndex));
        }
    }
    rays.insert(rays.end(), petRays.begin(), petRays.end());
    return rays;
}

// Rays on the match-3 board never stop by themselves: the run ends when they have gone far beyond it.
Engine::Task<> LineBlastGridItem::ResolveBlasts(IInteractionContext& context, int column, Rays rays)
{
    CellGrid& grid = context.GetCellGrid();
    // A booster blast counts half as far per tick, so its run may last about twice as many. The
    // velocity must be above zero, or the travelled distance would not grow.
    const float travel = context.GetSettings().LineblastVelocity * (ShowInGameBooster ? 0.5f : 1);
    bool isColumnFree = true;
    bool isActive = true;
    for (float travelled = 0; isActive && travelled <= maxTravel;)
    {
        travelled += travel;
        // Both flags are set afresh in each round. A round that finds every ray stopped is the
        // last, and the column counts as free once no vertical ray is inside the grid, whatever
        // earlier rounds found.
        isActive = false;
        isColumnFree = true;
        for (DirectionBlast* ray : rays)
        {
            if (ray->BlastStopped)
                continue;
            isActive = true;
            ray->UpdateDirectionBlast();
            if (ray->IsVertical() && grid.IsInsideGrid(ToGridCoord(ray->Position)))
                isColumnFree = false;
        }
        // A level may not be lost while a ray can still win it, or what slides into the column afterwards.
        if (HasGap(grid, column) || std::ranges::any_of(rays, &DirectionBlast::CanStillHit))
            context.PreventIdleState(0);
        co_await context.WaitForTicks(1);
    }
    if (HasGap(grid, column))
        context.PreventIdleState(0);
    co_await context.WaitForTicks(1);
    if (isColumnFree)
        VerticalSlideStateToggle(column, grid, false);
}

// While rays run through a column, nothing slides into it.
void LineBlastGridItem::VerticalSlideStateToggle(int column, CellGrid& grid, bool state) const
{
    for (int y = 0; y < grid.Height(); ++y)
    {
        if (state)
            grid.SetStateOnCell({column, y}, GridCellState::CellSlideNotAvailable, this);
        else
            grid.ClearStateOnCell({column, y}, GridCellState::CellSlideNotAvailable);
    }
}

// Comes last in both the single and the combined blast. Its TriggerSpecialItemTriggered answers
// the one from the start of the blast, so the two must stay paired.
void LineBlastGridItem::End(IInteractionContext& context)
{
    KillItem.Raise();
    context.TriggerSpecialItemTriggered(*this);
    // Also runs for a blast that was set off by damage and has registered no intent.
    if (IPetInteractionContext* pet = context.GetPetInteractionContext())
        pet->RemoveIntentItem(*this);
}

void LineBlastGridItem::DestroySingleBlastCall(int viewIndex, bool hit, IInteractionContext& context)
{
    // Started as a task of its own, so the caller goes on at once and the event follows a tick
    // later.
    context.Start(ReportDestroyedAsync(viewIndex, hit, context));
}

Engine::Task<> LineBlastGridItem::ReportDestroyedAsync(int viewIndex, bool hit, IInteractionContext& context)
{
    co_await context.WaitForTicks(1);
    DestroySingleBlast.Raise(viewIndex, hit);
}

DirectionBlast& LineBlastGridItem::AddRay(IInteractionContext& context, Engine::Vec2f start,
                                          GridCoordinate direction, int groupIndex)
{
    // The item owns the rays. Each lives in its own heap object, so the pointers in Rays stay
    // valid while more are added.
    return *_directionBlasts.emplace_back(
        std::make_unique<DirectionBlast>(context, *this, start, direction, groupIndex));
}

DirectionBlast& LineBlastGridItem::AddPetRay(IInteractionContext& context, Engine::Vec2f start,
                                             GridCoordinate direction, int viewIndex)
{
    // Only a ray that runs sideways can sweep; one going up or down does not, whatever
    // HorizontalPetMode says.
    const bool isSweeping = HorizontalPetMode && direction.Y == 0;
    return *_directionBlasts.emplace_back(
        std::make_unique<PetDirectionBlast>(context, *this, start, direction, viewIndex, isSweeping));
}

} // namespace Vorsk::Switcher
