/*
 * Shows on the pet board how far the pet's way is free, what blocks it and what clears the block.
 * SetUp lays the signs out once the boards have their places. In a pet level OnLateUpdate then
 * asks the simulation for the current stop, moves ring and tag along with the stop's view, and
 * redraws the rest only when the pet's column or the stop has changed. _petColumn and _stop
 * remember what is on display, and _awake the view that was woken last.
 */
#include "game/petviews/PetSigns.h"

#include "engine/stage/Object.h"
#include "engine/stage/Text.h"
#include "engine/stage/Tween.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/PetItemView.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/CellGrid.h"
#include "switcher/items/LockObstacleKeyGridItem.h"
#include "switcher/items/PetSpace.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/ZandorSimulation.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <string>

namespace Vorsk::Game
{

namespace
{

constexpr float edgeRow = -0.8f; // before the first row of the match-3 board
constexpr float halfTurn = 180;
constexpr float rowHeight = 0.5f; // in columns
constexpr float ringBelowMiddle = 0.11f;
constexpr float tagAboveItem = 0.45f;
constexpr float highestTag = 2.9f; // below the bar with the moves
constexpr float besideFace = 0.75f;
constexpr float punch = 0.12f;
constexpr float punchSeconds = 0.3f;

} // namespace

void PetSigns::SetUp(bool isPetLevel)
{
    _isShown = isPetLevel;
    _stop = {};
    // Matches no column from 0 to MaxWidth - 1, so the next OnLateUpdate can't take its early
    // return for a pet on the board, even where nothing stops it.
    _petColumn = -1;
    _awake = {};
    for (const Engine::Ref<Engine::Object>& part : {Ground, Edge, Columns})
        part->SetActive(isPetLevel);
    if (!isPetLevel)
        return;

    const BoardLayout& layout = Board->Board->Layout();
    const Engine::Vec3f size{layout.CellSize, layout.CellSize, 1};
    // Columns count from 0, so this lies halfway between the outermost two. PlaceStop subtracts
    // the same value, and both have to change together.
    const float middle = (Switcher::PetGrid::MaxWidth - 1) * 0.5f;
    Ground->LocalPosition = layout.GetPetGridLocalPosition({middle, 0});
    Ground->LocalScale = size;
    Edge->SetWorldPosition(layout.GetWorldPosition(Engine::Vec2f{middle, edgeRow}));
    Edge->LocalScale = size;
    const int rows = Board->Board->Grid().Height();
    for (int x = 0; x < Switcher::PetGrid::MaxWidth; ++x)
    {
        Engine::Object& column = *Columns->Children()[static_cast<std::size_t>(x)];
        // The two boards count their columns in opposite directions: pet column x lies over
        // match-3 column PetSpaceMirror - x. FindKeyColumn uses the same formula for the way back.
        column.LocalPosition =
            layout.GetLocalPosition(Engine::Vec2f{static_cast<float>(Switcher::PetSpaceMirror - x), -0.5f});
        column.LocalScale = {layout.CellSize, layout.Pitch() * static_cast<float>(rows), 1};
    }
    // Everything goes the other way, and words stay readable.
    const bool isLure = Board->Simulation().PetModeType() == Switcher::ZandorModeType::Lure;
    // This rotation also serves as the record of the mode: PlaceStop and OnLateUpdate read it to
    // tell a lure from a rescue.
    Ground->LocalRotation.y = Tag->LocalRotation.y = isLure ? halfTurn : 0;
}

void PetSigns::OnLateUpdate()
{
    if (!_isShown)
        return;
    const Switcher::PlayerPetItem& pet = Board->Simulation().GetPlayerPetManager().PlayerPet();
    std::optional<Switcher::PetStop> stop = Switcher::FindPetStop(Board->Simulation());
    if (const PetItemView* view = stop ? Board->GetPetItemView(*stop->Item) : nullptr)
    {
        // While the view is still above or below its place, the signs of the previous stop stay as
        // they are.
        const Engine::Vec3f lag = view->Lag();
        if (std::abs(lag.y) > 0.01f) // it isn't in the pet's way yet
            return;
        // Follows the view, not the simulation, which is already ahead. With the stop in cell 3
        // and the view 0.6 cells to the left, column is 2.4 and Cell.X becomes 2, so the
        // whole-column signs change as the view passes from one column to the next. A stop two
        // columns wide at 3 is centred on 3.5.
        const float column = static_cast<float>(stop->Cell.X) + lag.x / Board->Board->Layout().PetCellSize.x;
        stop->Cell.X = static_cast<int>(std::nearbyint(column));
        PlaceStop(column + static_cast<float>(stop->Columns - 1) * 0.5f);
        // A big mushroom lifts the pet on its left half. In a rescue the pet looks to the right there.
        const PetItemView* petView = Board->GetPetItemView(pet);
        // PlaceStop has just set x afresh, so the shift doesn't add up from frame to frame.
        if (stop->Columns > 1 && petView && petView->ParentItem() == view && Ground->LocalRotation.y == 0)
            Tag->LocalPosition.x += besideFace;
    }
    // Ring and tag have been moved by now; what follows would restart the tag's punch if it ran
    // every frame.
    if (_petColumn == pet.GetCoordinate().X && stop == _stop)
        return;
    _petColumn = pet.GetCoordinate().X;
    _stop = stop;
    // Distances from the start have no sign, so ShowWay works the same whichever way the pet
    // walks.
    const int steps = std::abs(_petColumn - pet.StartPosition.X);
    ShowWay(steps, stop ? std::abs(stop->Cell.X - pet.StartPosition.X) : Switcher::PetGrid::MaxWidth);
    StopRing->SetActive(stop.has_value());
    Tag->SetActive(stop && !stop->NeedsTime);
    if (stop)
        ShowStop(*stop);
    Wake(stop ? stop->Target : nullptr);
    LightColumns();
}

// The way behind the pet stays golden.
void PetSigns::ShowWay(int steps, int stop) const
{
    // The pet's own column counts as free even if the stop is nearer to the start. With 2 steps
    // and a stop at 5, columns 0 to 4 are golden; with 4 steps and a stop at 2, it is the same
    // five. Without a stop the caller passes MaxWidth, which lights the goal too.
    const int free = std::max(stop, steps + 1);
    for (int column = 0; column < Switcher::PetGrid::MaxWidth; ++column)
        FreeWay->Children()[static_cast<std::size_t>(column)]->SetActive(column < free);
    Goal->SetActive(free == Switcher::PetGrid::MaxWidth);
}

void PetSigns::PlaceStop(float column) const
{
    // The half turn of the Ground flips its x axis. One column right of the middle is 1 in a
    // rescue and -1 when turned.
    const float side = Ground->LocalRotation.y > 0 ? -1.0f : 1.0f;
    const float place = side * (column - (Switcher::PetGrid::MaxWidth - 1) * 0.5f);
    StopRing->LocalPosition.x = place;
    Tag->LocalPosition.x = place;
}

void PetSigns::ShowStop(const Switcher::PetStop& stop)
{
    const float row = static_cast<float>(stop.Cell.Y) * rowHeight;
    StopRing->LocalPosition.y = row - ringBelowMiddle;
    StopRing->LocalScale.x = static_cast<float>(stop.Columns);

    // Over all that stands there, and over the pet if that is caught in it.
    float top = row;
    // Stop, target and pet may be null, and a view may lack an anchor; those are passed over.
    // Anchors are brought into the Ground's space, in which the tag is placed. In row 2 without
    // anchors the tag sits at 1 + 0.45 = 1.45; an anchor at 2.6 would give 3.05, which is cut to
    // 2.9.
    const Switcher::PetCell& cell = *Board->Simulation().GetPetGrid().Get(stop.Cell);
    std::vector<const Switcher::ZandorItem*> items(cell.PathItems.begin(), cell.PathItems.end());
    items.insert(items.end(), {stop.Item, stop.Target, cell.Pet});
    for (const Switcher::ZandorItem* item : items)
        if (const PetItemView* view = item ? Board->GetPetItemView(*item) : nullptr; view && view->UIAnchor)
            top = std::max(top, Ground->World().Inverse().Point(view->UIAnchor->WorldPosition()).y);
    Tag->LocalPosition.y = std::min(top + tagAboveItem, highestTag);

    Hits->Content = stop.NeedsKey ? "" : std::to_string(stop.Hits);
    Key->SetActive(stop.NeedsKey);
    AllColors->SetActive(!stop.NeedsKey && stop.Color == Switcher::GridColor::None);
    // The colour's enum value is the index, so Colors must be in the order of Switcher::GridColor.
    for (std::size_t color = 0; color < Colors.size(); ++color)
        Colors[color]->SetActive(!stop.NeedsKey && static_cast<std::size_t>(stop.Color) == color);
    // A punch may still be running from the last change. Ending it and restoring the scale keeps
    // the new one from starting at a distorted size.
    Engine::KillTweens(*Tag);
    Tag->LocalScale = {1, 1, 1};
    Engine::PunchScale(*Tag, {punch, punch, 0}, punchSeconds, 4, 0.3f);
}

void PetSigns::Wake(const Switcher::ZandorItem* item)
{
    PetItemView* view = item ? Board->GetPetItemView(*item) : nullptr;
    // SetAwake is called only on a change, first on the old view and then on the new one, so two
    // are not awake at once.
    if (view == _awake.Get())
        return;
    if (_awake)
        _awake->SetAwake(false);
    _awake = view;
    if (view)
        view->SetAwake(true);
}

void PetSigns::LightColumns() const
{
    // An empty range: no column is both at least -1 and at most -2. It remains for no stop, or for
    // one that only time clears.
    int first = -1;
    int last = -2;
    if (_stop && _stop->NeedsKey)
        first = last = FindKeyColumn(*_stop);
    else if (_stop && _stop->TakesAllColumns)
    {
        first = 0;
        last = Switcher::PetGrid::MaxWidth - 1;
    }
    else if (_stop && !_stop->NeedsTime)
    {
        // A stop at column 3 that is 2 wide lights 3 and 4.
        first = _stop->Cell.X;
        last = first + _stop->Columns - 1;
    }
    for (int column = 0; column < Switcher::PetGrid::MaxWidth; ++column)
        for (const Engine::Ref<Engine::Object>& signs : {Lights, Columns})
            signs->Children()[static_cast<std::size_t>(column)]->SetActive(column >= first && column <= last);
}

// Takes the first key in row order that belongs to the stop's target. Without one, -2 becomes both
// ends of the range in LightColumns, which lights nothing.
int PetSigns::FindKeyColumn(const Switcher::PetStop& stop) const
{
    const Switcher::CellGrid& grid = Board->Board->Grid();
    for (int y = 0; y < grid.Height(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
            if (const auto* key =
                    dynamic_cast<const Switcher::LockObstacleKeyGridItem*>(grid.Get(x, y)->Item);
                key && key->Parent == stop.Target)
                return Switcher::PetSpaceMirror - x;
    return -2;
}

} // namespace Vorsk::Game
