/*
 * Builds the picture of a board from a simulation and passes touches on to it. InitializeAsync
 * clears the old board, fits the layout to the screen, creates the cells with their bases and
 * overlays, then the items over several frames, and last the masks. The later steps take places
 * and sizes from the layout, so PlaceBoard has to come before them. Views links each item with its
 * view, and for a block of several cells also its parts.
 */
#include "game/views/SwitcherGridView.h"

#include "economy/WorldToGameContext.h"
#include "engine/stage/Camera.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/EventSystem.h"
#include "game/views/GridCellView.h"
#include "game/views/GridItemViewFactory.h"
#include "game/views/SharedViewContainer.h"
#include "game/views/SwitcherViewFactory.h"
#include "game/views/VfxFactory.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/MultiGridItem.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <algorithm>
#include <span>

namespace Vorsk::Game
{

namespace
{

using Switcher::GridCoordinate;
using Switcher::GridItem;
using Switcher::GridItemType;
using Switcher::MultiGridItem;

// Item views are created in portions of this many rows, with a frame between them, so that a full
// board does not hold up a single frame.
constexpr int rowsAFrame = 3;

bool IsPartOfOther(const GridItem& item)
{
    const auto* block = dynamic_cast<const MultiGridItem*>(&item);
    // A block can be its own parent. That one is not part of another and gets the view.
    return block && block->IsChild() && block->Parent != block;
}

// Of the part of the screen that a board may fill.
float AspectForBoard(const Engine::Camera& camera)
{
    // A screen wider than this counts as just as wide, so more width no longer changes the size of
    // the board.
    return std::min(camera.Aspect(), WidestBoardAspect);
}

bool IsVoid(const Switcher::CellGrid& grid, int x, int y)
{
    // x and y must lie on the board, as the cell is not tested for null.
    return grid.Get(x, y)->IsVoid();
}

// They fall through holes, too.
bool IsOnWayOfItems(const Switcher::CellGrid& grid, int x, int y)
{
    const auto hasCell = [&](int row, int last)
    {
        while (row <= last && IsVoid(grid, x, row))
            ++row;
        return row <= last;
    };
    // Open if the column has a real cell from its first row up to y and another from y to its last
    // row. With cells in rows 0 and 3, the holes in rows 1 and 2 are open. With cells only in rows
    // 2 and 3, row 1 stays closed, since nothing can come through it.
    return hasCell(0, y) && hasCell(y, grid.Height() - 1);
}

} // namespace

const Switcher::CellGrid& SwitcherGridView::Grid() const
{
    return _simulation->Grid();
}

Engine::Task<> SwitcherGridView::InitializeAsync(Switcher::SwitcherSimulation& simulation,
                                                 const SharedViewContainer& container,
                                                 const GridItemViewFactory& factory)
{
    // Takes away the views of an earlier board before the new simulation is set.
    Clear();
    _simulation = &simulation;
    _container = &container;
    _factory = &factory;
    // Must be known before PlaceBoard, because the layout depends on it.
    _isZandor = simulation.PetBoard() != nullptr;
    _interface = Stage().Root().FindInTree<Engine::EventSystem>();
    PlaceBoard();
    container.VfxFactory.CellSize = _layout.CellSize;
    Owner().Get<SwitcherViewFactory>().CurrentCousins = container.WorldContext.CousinsAvailable;
    CreateGridCellViews();
    co_await CreateGridItemViewsAsync();
    BuildMasks();
    // Comes last, when the views of the items exist and have had their PostInitialize.
    simulation.PostViewInit();
}

void SwitcherGridView::Clear()
{
    // The links go before the objects they lead to are destroyed.
    Views.Clear();
    _cellViews.clear();
    CellsTransform->DestroyChildren();
    ItemsTransform->DestroyChildren();
}

void SwitcherGridView::PlaceBoard()
{
    const BoardFrame frame{Stage().Screen.Size, Camera->Aspect(),  Camera->Size,
                           MaxGridWidth,        HorizontalPadding, SpacingPercentageOfWidth};
    _layout = BoardLayout::Fit(frame, Grid().Width(), Grid().Height(), _isZandor);
    SwitcherTransform->LocalPosition = _layout.BoardPosition;
    SwitcherTransform->LocalRotation = _layout.BoardRotation;
    // Read only after position and rotation are set, so that the pose contains both.
    _layout.StartPose = SwitcherTransform->World();
    _cameraSize = Camera->Size;
    // Noted together with the camera size, as FitScreen works with the ratio of this aspect to the
    // new one.
    _fittedAspect = AspectForBoard(*Camera);
    _resized = Stage().Screen.Resized.Connect([this] { FitScreen(); });
}

// In the middle of a level nothing on the board changes its place. The camera steps back instead, or comes
// nearer, also while it looks at something else.
void SwitcherGridView::FitScreen()
{
    const float aspect = AspectForBoard(*Camera);
    // Keeps the visible width: from aspect 0.5 to 0.4 the size grows by 1.25, and 1.25 x 0.4 is
    // 0.5 again. A factor, unlike a new value, also keeps a zoom that the camera has at the
    // moment.
    Camera->Size *= _fittedAspect / aspect;
    _cameraSize *= _fittedAspect / aspect;
    _fittedAspect = aspect;
}

void SwitcherGridView::CreateGridCellViews()
{
    const auto& factory = Owner().Get<SwitcherViewFactory>();
    // There is an entry for each cell, also for the void ones, whose entries stay empty. So the
    // index of a coordinate fits without a search.
    _cellViews.resize(static_cast<std::size_t>(Grid().CellCount()));
    for (int y = Grid().Height() - 1; y >= 0; --y)
        for (int x = 0; x < Grid().Width(); ++x)
        {
            if (IsVoid(Grid(), x, y))
                continue;
            const GridCoordinate coordinate(x, y);
            GridCellView& view = factory.CreateGridCellView(*CellsTransform);
            Engine::Object& cell = view.Owner();
            cell.LocalPosition = _layout.GetLocalPosition(coordinate);
            cell.LocalScale = {_layout.CellSize, _layout.CellSize, 1};
            view.Border->Adjust(Grid(), x, y);
            // Stored before the base and the overlay are created, because FindCellLayer looks this
            // view up to hang them into it.
            _cellViews[static_cast<std::size_t>(coordinate.GetIndex(Grid().Width()))] = view;

            for (GridItem* element : {Grid().Get(x, y)->Base, Grid().Get(x, y)->Overlay})
                if (element)
                    CreateGridItemView(coordinate, *element, false);
        }
}

Engine::Task<> SwitcherGridView::CreateGridItemViewsAsync()
{
    for (int y = Grid().Height() - 1; y >= 0; --y)
    {
        // Parts of a larger block are left out. They share the view of their parent, which
        // CreateGridItemView enters for them.
        for (int x = 0; x < Grid().Width(); ++x)
            if (GridItem* item = Grid().Get(x, y)->Item;
                item && !IsVoid(Grid(), x, y) && !IsPartOfOther(*item))
                CreateGridItemView({x, y}, *item, false);
        // Rows run downwards from the highest index, so a board of 9 rows waits after rows 8, 5
        // and 2.
        if (y % rowsAFrame == rowsAFrame - 1)
            co_await Clock().NextFrame();
    }
    // A separate pass, so that a view can count on the others being there.
    for (GridItemView* view : Views.GetAllItemsOf())
        view->PostInitialize();
}

GridItemView* SwitcherGridView::CreateGridItemView(GridCoordinate coordinate, GridItem& item, bool fromSim)
{
    // Null means that the item is not tied to a cell and goes straight into ItemsTransform.
    Engine::Object* cellLayer = FindCellLayer(item, coordinate);
    GridItemView* view =
        _factory->CreateGridItemView(item, *_container, fromSim, cellLayer ? *cellLayer : *ItemsTransform);
    // An item for which the factory gives no view is not entered in Views either.
    if (!view)
        return nullptr;
    Engine::Object& object = view->Owner();
    // A view in a layer of a cell already has the place and scale of that cell. Set here again,
    // they would count twice.
    if (!cellLayer)
    {
        object.LocalPosition = _layout.GetLocalPosition(coordinate);
        object.LocalScale = {_layout.CellSize, _layout.CellSize, 1};
    }
    if (_isZandor) // so that its picture stays upright
        object.LocalRotation.z += 180;

    Views.Add(item, *view);
    // Every cell of a block leads to the same view, so a lookup by any part finds it. The item
    // itself is skipped, as it was added above.
    if (const auto* block = dynamic_cast<const MultiGridItem*>(&item))
        for (const GridCoordinate cell : block->Children)
            if (const GridItem* part = Grid().GetItem(cell); part && part != &item)
                Views.Add(*part, *view);
    return view;
}

// Gives null for a coordinate outside the board and for a void cell, so callers have to test the
// result.
GridCellView* SwitcherGridView::GetGridCellView(GridCoordinate coordinate) const
{
    return Grid().IsInsideGrid(coordinate)
               ? _cellViews[static_cast<std::size_t>(coordinate.GetIndex(Grid().Width()))].Get()
               : nullptr;
}

Engine::Object* SwitcherGridView::FindCellLayer(const GridItem& item, GridCoordinate coordinate) const
{
    const GridCellView* cell = GetGridCellView(coordinate);
    if (!cell)
        return nullptr;
    // An overlay that can follow is not bound to its cell. Unless it counts as a base too, it gets
    // no layer and lies among the items.
    if (item.HasItemAttribute(GridItemType::Overlay) && !item.CanFollow())
        return cell->OverlayTransform.Get();
    return item.HasItemAttribute(GridItemType::Base) ? cell->BaseTransform.Get() : nullptr;
}

void SwitcherGridView::BuildMasks() const
{
    // The ground is open only at real cells. The mask of the items is open at holes between cells
    // as well, so that items stay visible while they fall through.
    CutOut(*GroundMask, [](const Switcher::CellGrid& grid, int x, int y) { return !IsVoid(grid, x, y); });
    CutOut(*Mask, IsOnWayOfItems);
}

// A picture with a pixel for each cell.
void SwitcherGridView::CutOut(Engine::SpriteMask& mask,
                              bool (*isOpen)(const Switcher::CellGrid&, int x, int y)) const
{
    const int width = Grid().Width();
    const int height = Grid().Height();
    // Without blending between pixels the edges of the cells stay sharp.
    auto texture = std::make_shared<Engine::Texture>(width, height, Engine::Filter::Nearest);
    const std::span<Engine::Pixel> pixels = texture->Change();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            pixels[static_cast<std::size_t>(x + width * y)] =
                isOpen(Grid(), x, y) ? Engine::Pixel{255, 255, 255, 255} : Engine::Pixel{};

    const Engine::Vec2f size{static_cast<float>(width), static_cast<float>(height)};
    mask.Picture = std::make_shared<Engine::Sprite>(
        Engine::Sprite{.Name = "board", .Texture = texture, .Size = size, .PixelsPerUnit = 1});
    const float pitch = _layout.Pitch();
    Engine::Object& object = mask.Owner();
    // The spacing lies between cells but not after the last one, so n cells cover n times the
    // pitch less one spacing. With 9 columns, a pitch of 1 and a spacing of 0.1 that is 8.9,
    // shared out evenly over the 9 pixels.
    object.LocalScale = {pitch - _layout.Spacing / size.x, pitch - _layout.Spacing / size.y, 1};
    // Cells are counted from their middles, so the centre of 9 columns is at 4 and that of 8 at
    // 3.5. The depth of the mask is kept.
    const Engine::Vec3f middle = _layout.GetLocalPosition(Engine::Vec2f{(size.x - 1) / 2, (size.y - 1) / 2});
    object.LocalPosition = {middle.x, middle.y, object.LocalPosition.z};
}

Engine::Vec3f SwitcherGridView::TransformSwitcherToWorld(Engine::Vec3f local) const
{
    return SwitcherTransform->World().Point(local);
}

Engine::Vec3f SwitcherGridView::TransformWorldToSwitcher(Engine::Vec3f world) const
{
    // The exact way back from TransformSwitcherToWorld, also for a turned board.
    return SwitcherTransform->World().Inverse().Point(world);
}

Engine::Vec3f SwitcherGridView::TransformSwitcherCoordToWorld(Engine::Vec2f cell) const
{
    return TransformSwitcherToWorld(_layout.GetLocalPosition(cell));
}

Engine::Vec3f SwitcherGridView::MiddleInWorld() const
{
    return TransformSwitcherCoordToWorld(
        Engine::Vec2f{static_cast<float>(Grid().Width() - 1), static_cast<float>(Grid().Height() - 1)} *
        0.5f);
}

void SwitcherGridView::TellOfShuffle() const
{
    ShuffleNotice->SetActive(false); // so that a second one starts anew
    ShuffleNotice->SetActive(true);
}

GridCoordinate SwitcherGridView::ScreenToGridPos(Engine::Vec2f screen) const
{
    return _layout.WorldToGridCoordinate(Camera->ToWorld(screen));
}

GridCoordinate SwitcherGridView::FetchMousePosition() const
{
    return ScreenToGridPos(Stage().Input.MousePosition());
}

void SwitcherGridView::OnInput()
{
    // Before InitializeAsync there is no level that could take a touch.
    if (!_simulation)
        return;
    for (Engine::Touch touch : Stage().Input.Touches())
    {
        if (touch.Phase == Engine::TouchPhase::Stationary)
            continue;
        // "Tap to go on" means the buttons too.
        const bool isCovered =
            !_simulation->Tutorial().ShouldEatInput() && _interface && _interface->IsOver(touch.Finger);
        // A touch that starts on the interface is not passed on. One that started on the board is
        // still followed when it slides over the interface.
        if (isCovered && touch.Phase == Engine::TouchPhase::Began)
            continue;
        const Engine::Vec3f position = Camera->ToWorld(touch.Position);
        const auto take = [&] { Touches.Take(touch, {position.x, position.y}, _layout); };
        // Passed on in two steps, a move to the last place and then a cancel, so that Touches does
        // not see a normal end here.
        if (isCovered && touch.Phase == Engine::TouchPhase::Ended)
        {
            // A quick one may end on the interface, but clicks nothing there.
            touch.Phase = Engine::TouchPhase::Moved;
            take();
            touch.Phase = Engine::TouchPhase::Canceled;
        }
        take();
    }
}

void SwitcherGridView::DirectionHintSwitcher()
{
    _simulation->Start(SweepRowsAsync()); // it ends with the level
}

Engine::Task<> SwitcherGridView::SweepRowsAsync()
{
    for (int y = Grid().Height() - 1; y >= 0; --y)
    {
        for (int x = 0; x < Grid().Width(); ++x)
            if (!Grid().Get(x, y)->NotTargetable())
                _container->VfxFactory.CreateAndForget(
                    ParticleView::DirectionHighlight,
                    _layout.GetWorldPosition(Switcher::GridCoordinate(x, y)), *ItemsTransform);
        // Goes by real time, so the sweep keeps its pace whatever the clock of the game does. A
        // board of 9 rows takes 0.9 seconds.
        co_await Stage().RealClock.DelayAsync(std::chrono::milliseconds(100));
    }
}

} // namespace Vorsk::Game
