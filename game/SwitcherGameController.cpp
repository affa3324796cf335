#include "game/SwitcherGameController.h"

#include "core/Random.h"
#include "economy/WorldToGameContext.h"
#include "engine/stage/Guard.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "game/petviews/PetBoardView.h"
#include "game/views/EffectPreWarm.h"
#include "game/views/GridItemViewFactory.h"
#include "game/views/LineBlastGridItemView.h"
#include "game/views/PieceGridItemView.h"
#include "game/views/RippleController.h"
#include "game/views/ScreenShake.h"
#include "game/views/SharedViewContainer.h"
#include "game/views/SwitcherGameSettings.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/SwitcherInGameBoosterView.h"
#include "game/views/VfxFactory.h"
#include "game/views/ViewJobs.h"
#include "switcher/petboard/ZandorLevel.h"
#include "switcher/simulation/SwitcherLevel.h"

#include <chrono>
#include <utility>

namespace Vorsk::Game
{

namespace
{

using Switcher::GridCoordinate;
using Switcher::GridItem;

constexpr float frontDepth = -0.1f;
constexpr float powerUpHintLight = 1.5f;
constexpr std::chrono::milliseconds partyPause{50}; // from one piece that dresses up to the next

// A hinted item, and the one that the player pulls over another.
bool IsInFront(const GridItem& item)
{
    return item.IsHinting || item.IsStateSet(Switcher::GridItemState::FirstMovedItem);
}

} // namespace

SwitcherGameController::SwitcherGameController(Engine::Stage& stage, GridItemViewFactory& itemViewFactory,
                                               const SharedViewContainer& container, PetBoardView& petBoard)
    : _stage(stage)
    , _itemViewFactory(itemViewFactory)
    , _container(container)
    , _view(container.GridView)
    , _petBoard(petBoard)
    , _settings(container.Settings)
    , _matchEffects(_view, container.VfxFactory, container.RippleController)
    , _fixedTimeTick(_frameTime, static_cast<float>(_settings.Simulation.simulationHz),
                     _settings.MaxFrameTime, _settings.MaxUpdatesPerFrame, *this)
{
    _connections.push_back(stage.Ticked.Connect([this] { Update(); }));
    _connections.push_back(_view.Touches.CellDown.Connect(
        [this](CellInteractionEvent touch)
        {
            if (GridItemView* touched = FindView(touch.Coordinate))
                touched->OnTap();
        }));
    _connections.push_back(_view.Touches.CellClicked.Connect([this](CellInteractionEvent touch)
                                                             { OnCellClicked(touch.Coordinate); }));
    _connections.push_back(
        _view.Touches.CellDragged.Connect([this](CellInteractionEvent drag) { OnCellDragged(drag); }));
}

SwitcherGameController::~SwitcherGameController() = default;

Switcher::SwitcherSimulation& SwitcherGameController::Simulation() const
{
    return _level->GetSimulation();
}

Switcher::IGoalsHandler& SwitcherGameController::GoalsHandler() const
{
    return Simulation().GetGoalsHandler();
}

Switcher::UserInput& SwitcherGameController::Input() const
{
    return _level->Input;
}

// --- A level

std::unique_ptr<Switcher::Level> SwitcherGameController::MakeLevel(Switcher::LevelData data) const
{
    const Switcher::LevelOptions options{.Seed = _container.Random.Next()};
    if (data.Config->ZandorMode)
        return std::make_unique<Switcher::ZandorLevel>(
            std::move(data), _settings.Simulation, _settings.Pets, _stage.Clock,
            Switcher::ZandorLevelOptions{options, _container.WorldContext.EndOfContent});
    return std::make_unique<Switcher::SwitcherLevel>(std::move(data), _settings.Simulation, _stage.Clock,
                                                     options);
}

Engine::Task<> SwitcherGameController::StartAsync(Switcher::LevelData levelData)
{
    _isActive = false;
    _view.Clear();
    _petBoard.Clear();
    _levelConnections.clear();
    _sounds.reset();
    _petBridge.reset();
    _level = MakeLevel(std::move(levelData));

    const std::vector<Switcher::GridItemTypeColor> items = Simulation().GetUniqueItemsUsed();
    PreWarmEffects(_container.VfxFactory, _settings.ReadyEffects, items);
    co_await _itemViewFactory.LoadAssetsAsync(items, Simulation().PetBoard() != nullptr);
    co_await _view.InitializeAsync(Simulation(), _container, _itemViewFactory);
    if (auto* pets = dynamic_cast<Switcher::ZandorSimulation*>(Simulation().PetBoard()))
    {
        co_await _petBoard.InitializeAsync(*pets, _container);
        _petBridge.emplace(*pets, _petBoard);
    }
    AddSimulationEventListeners();
    _sounds.emplace(Simulation(), _container.Audio, _container.Haptics);
}

void SwitcherGameController::MakeSwitcherActive()
{
    _isActive = true;
    _fixedTimeTick.Start();
    _level->PostStart();
}

Engine::Task<> SwitcherGameController::TriggerPiecesTransformationAsync()
{
    const Switcher::CellGrid& grid = Simulation().Grid();
    std::vector<Engine::Task<>> changes;
    for (int y = 0; y <= grid.Height(); ++y) // with those that are about to enter
        for (int x = 0; x < grid.Width(); ++x)
        {
            const Switcher::GridCell* cell = grid.GetFullGrid(x, y);
            auto* piece = cell ? dynamic_cast<PieceGridItemView*>(FindView(cell->Item)) : nullptr;
            if (!piece || !_container.WorldContext.CousinsAvailable.contains(cell->Item->Color))
                continue;
            auto change = piece->ChangeToCousinAsync();
            if (change.IsDone()) // out of sight
                continue;
            changes.push_back(std::move(change));
            co_await _stage.Clock.DelayAsync(partyPause);
        }
    co_await Engine::WhenAll(std::move(changes));
}

void SwitcherGameController::SwapStateTooFullStop()
{
    Simulation().Input().InputLocked = true;
    Simulation().Matcher().IsDisabled = true;
}

template <class... Args, class Handler>
void SwitcherGameController::Listen(const Engine::Event<Args...>& event, Handler handler)
{
    // No picture may stop the tick that it is told of.
    _levelConnections.push_back(
        event.Connect([handler](Args... args) { Engine::Guard([&] { handler(args...); }); }));
}

void SwitcherGameController::AddSimulationEventListeners()
{
    Switcher::SwitcherSimulation& simulation = Simulation();
    Listen(simulation.ItemGenerated,
           [this](GridCoordinate at, GridItem& item) { _view.CreateGridItemView(at, item, true); });
    Listen(simulation.ItemCreated,
           [this](GridCoordinate at, GridItem& item)
           {
               if (item.IsPowerUp())
                   Simulation().Statistics().BoosterCreated(item.Type);
               _view.CreateGridItemView(at, item, false);
           });
    Listen(simulation.ItemLanded, [this](GridItem& item, Engine::Vec2f)
           { _view.Start(LandItemAsync(_view, item, _settings.Simulation.cellLandingDuration)); });
    Listen(simulation.ItemRemoveStarted,
           [this](GridItem& item, bool keepView) { _view.Views.QueueForRemoval(item, keepView); });
    Listen(simulation.ItemRemovedInstant, [this](GridItem& item) { _view.Views.InstantRemovalItems(item); });
    Listen(simulation.MatchProcessed, [this](const Switcher::Match& match) { _matchEffects.Show(match); });
    Listen(simulation.ItemSwapStarted, [this](GridItem&, GridItem*) { _matchEffects.BeginCascade(); });
    Listen(simulation.CommittedShuffle,
           [this]
           {
               _container.VfxFactory.CreateAndForget(ParticleView::ShuffleWave, _view.MiddleInWorld(),
                                                     *_view.ItemsTransform);
           });
    Listen(simulation.ItemMoveTo,
           [this](GridItem& item, GridCoordinate target, int milliseconds)
           {
               if (GridItemView* view = FindView(&item))
               {
                   view->DisableUpdate = true;
                   view->Owner().LocalPosition.z = frontDepth;
                   Engine::MoveTo(view->Owner(), _view.Layout().GetLocalPosition(target),
                                  static_cast<float>(milliseconds) / 1000)
                       .Ease(Engine::Ease::InOutSine)
                       .OnComplete([view] { view->DisableUpdate = false; });
               }
           });
    const auto removeElement = [this](Switcher::GridCell&, GridItem& element)
    {
        if (!element.CanFollow()) // these fly away by themselves
            _view.Views.QueueForRemoval(element, false);
    };
    Listen(simulation.BaseRemoveStarted, removeElement);
    Listen(simulation.OverlayRemoveStarted, removeElement);
    Listen(simulation.InGameBoosterStarted, [this](Switcher::InGameBoosterTypes booster, GridCoordinate cell)
           { _container.InGameBoosters.InGameBoosterActivated(_container, booster, cell); });
    Listen(simulation.SpecialItemTriggered,
           [this](GridItem& item)
           {
               if (item.Type == Switcher::GridItemType::LineblastHorizontal ||
                   item.Type == Switcher::GridItemType::LineblastVertical)
                   _view.Views.UpdateLineblastCache(item);
               else if (item.Type == Switcher::GridItemType::Bomb)
                   _container.ScreenShake.Shake();
           });
}

// --- A frame

void SwitcherGameController::Update()
{
    _frameTime.Advance(_stage.RealClock.Delta());
    if (!_isActive)
        return;
    _fixedTimeTick.Update(_stage.Clock.TimeScale);
    _container.RippleController.Update(_stage.Clock.DeltaSeconds());
}

void SwitcherGameController::Tick(Switcher::FixedTime)
{
    _level->Tick();
    _view.Views.RemovePending();
}

void SwitcherGameController::UpdateInterpolated(float alpha)
{
    const Switcher::CellGrid& grid = Simulation().Grid();
    for (int y = 0; y < grid.Height(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
        {
            const Switcher::GridCell& cell = *grid.Get(x, y);
            if (cell.Item && !cell.Item->IsStatic())
                PlaceItem(*cell.Item, alpha);
            if (cell.Overlay && (!cell.Overlay->IsStatic() || cell.Overlay->CanFollow()))
                PlaceItem(*cell.Overlay, alpha);
        }
    for (const GridItem* item : Simulation().SpecialItems().GetActiveLineblasts())
        if (const auto* view = dynamic_cast<LineBlastGridItemView*>(_view.Views.TryGetBlastView(*item)))
            view->PlaceBlasts(alpha);
    if (_petBridge)
        _petBridge->UpdateInterpolated(alpha);
    UpdateHints();
}

void SwitcherGameController::PlaceItem(GridItem& item, float alpha)
{
    GridItemView* view = FindView(&item);
    if (!view || view->DisableUpdate)
        return;
    Engine::Vec3f& place = view->Owner().LocalPosition;
    place = _view.Layout().GetLocalPosition(item.Position * alpha + item.PreviousPosition * (1 - alpha));
    place.z = IsInFront(item) ? frontDepth : 0;
    if (!view->LandingJobActive)
        view->ViewTransform->LocalScale = item.ViewScale;
    if (auto* piece = dynamic_cast<PieceGridItemView*>(view))
        piece->UpdateFallingVisuals();
}

void SwitcherGameController::UpdateHints()
{
    Switcher::HintHandler& hints = Simulation().Hints();
    const bool isOver = hints.ResetAfterFetch();
    const float light = hints.CurrentHighlightValue();
    for (const GridItem* item : hints.FetchTargetedItems())
        if (const GridItemView* view = FindView(item); view && view->Foreground)
            view->Foreground->Multiplier = isOver ? 1 : light * (item->IsPowerUp() ? powerUpHintLight : 1);
}

GridItemView* SwitcherGameController::FindView(const GridItem* item) const
{
    return item ? _view.Views.GetGridItemView(*item) : nullptr;
}

GridItemView* SwitcherGameController::FindView(GridCoordinate coordinate) const
{
    return _level ? FindView(Simulation().Grid().GetItem(coordinate)) : nullptr;
}

// --- The player

void SwitcherGameController::OnCellClicked(GridCoordinate coordinate)
{
    if (GridItemView* view = FindView(coordinate))
        view->OnTapUp();
    if (_isActive)
        _level->Input.Tap(coordinate);
}

void SwitcherGameController::OnCellDragged(CellInteractionEvent drag)
{
    // The player sees a turned board.
    const Switcher::GridDirection direction =
        _view.IsZandor() ? Switcher::GetOppositeDirection(drag.Direction) : drag.Direction;
    const GridCoordinate target = drag.Coordinate.GetAdjacent(direction);
    if (_isActive && Simulation().Grid().IsInsideGrid(target))
        _level->Input.Swipe(drag.Coordinate, target);
}

} // namespace Vorsk::Game
