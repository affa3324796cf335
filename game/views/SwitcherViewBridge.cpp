/*
 * Turns the events of a running level into work on its views, and places the moving views between
 * two ticks. The constructor makes all connections; after that, items come, match and go by
 * events, while UpdateInterpolated is called with the share of the tick that has passed. The two
 * paths meet in a view's DisableUpdate flag: while it is set, a tween owns the position and the
 * interpolation leaves the view alone. The handlers hold references to the simulation's
 * surroundings, the container and the coin spawner among them, which must live as long as the
 * connections.
 */
#include "game/views/SwitcherViewBridge.h"

#include "engine/stage/Tween.h"
#include "game/views/CoinSwitcherSpawnHandle.h"
#include "game/views/LineBlastGridItemView.h"
#include "game/views/PieceGridItemView.h"
#include "game/views/SharedViewContainer.h"
#include "game/views/SwitcherGameSettings.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/SwitcherInGameBoosterView.h"
#include "game/views/VfxFactory.h"
#include "game/views/ViewJobs.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <utility>

namespace Vorsk::Game
{

namespace
{

using Switcher::GridCoordinate;
using Switcher::GridItem;

// Depth of a view that must lie over its neighbours, which rest at 0.
constexpr float frontDepth = -0.1f;
constexpr float powerUpHintLight = 1.5f;

// A hinted item, and the one that the player pulls over another.
bool IsInFront(const GridItem& item)
{
    return item.IsHinting || item.IsStateSet(Switcher::GridItemState::FirstMovedItem);
}

} // namespace

template <class... Args, class Handler>
void SwitcherViewBridge::Listen(const Engine::Event<Args...>& event, Handler handler)
{
    // The connection is kept with the bridge; the handlers use its members.
    _connections.push_back(ConnectView(event, std::move(handler)));
}

// _matchEffects is built from _view, so _view must stay declared before it in the class: members
// are set up in that order, whatever the order of this list.
SwitcherViewBridge::SwitcherViewBridge(Switcher::SwitcherSimulation& simulation,
                                       const SharedViewContainer& container,
                                       CoinSwitcherSpawnHandle& coinSpawner)
    : _simulation(simulation)
    , _view(container.GridView)
    , _matchEffects(_view, container.VfxFactory, container.RippleController)
{
    // Items come.
    Listen(simulation.ItemGenerated,
           [this](GridCoordinate at, GridItem& item) { _view.CreateGridItemView(at, item, true); });
    // The same as for a generated item, but with fromSim false.
    Listen(simulation.ItemCreated,
           [this](GridCoordinate at, GridItem& item) { _view.CreateGridItemView(at, item, false); });

    // They move.
    Listen(simulation.ItemLanded,
           [this, duration = container.Settings.Rules.Board.cellLandingDuration](
               GridItem& item, Engine::Vec2f) { _view.Start(LandItemAsync(_view, item, duration)); });
    // The cast comes before the division, which would otherwise drop the fraction: 250
    // milliseconds give 0.25 seconds, not 0.
    Listen(simulation.ItemMoveTo, [this](GridItem& item, GridCoordinate target, int milliseconds)
           { MoveInFront(item, target, static_cast<float>(milliseconds) / 1000); });
    Listen(simulation.CommittedShuffle,
           [this, &effects = container.VfxFactory]
           {
               _view.TellOfShuffle();
               effects.CreateAndForget(ParticleView::ShuffleWave, _view.MiddleInWorld(),
                                       *_view.ItemsTransform);
           });

    // They match and go off.
    Listen(simulation.ItemSwapStarted, [this](GridItem&, GridItem*) { _matchEffects.BeginCascade(); });
    Listen(simulation.MatchProcessed, [this](const Switcher::Match& match) { _matchEffects.Show(match); });
    Listen(simulation.InGameBoosterStarted,
           [&container](Switcher::InGameBoosterTypes booster, GridCoordinate cell)
           { container.BoosterView.InGameBoosterActivated(container, booster, cell); });
    // Other special items need nothing here. Line blasts do, as their views are looked up apart
    // from the rest while they fly, in UpdateInterpolated.
    Listen(simulation.SpecialItemTriggered,
           [this](GridItem& item)
           {
               if (item.Type == Switcher::GridItemType::LineblastHorizontal ||
                   item.Type == Switcher::GridItemType::LineblastVertical)
                   _view.Views.UpdateLineblastCache(item);
           });

    // They go.
    Listen(simulation.ItemRemoveStarted,
           [this, &coinSpawner](GridItem& item, bool keepView)
           {
               // The coin spawner gets the item before its view is queued for removal.
               coinSpawner.SpawnCoinToBeCollected(item);
               _view.Views.QueueForRemoval(item, keepView);
           });
    Listen(simulation.ItemRemovedInstant, [this](GridItem& item) { _view.Views.InstantRemovalItems(item); });
    // Shared by what lies under an item and what lies over it.
    const auto removeElement = [this](const Switcher::GridCell&, GridItem& element)
    {
        if (!element.CanFollow()) // these fly away by themselves
            _view.Views.QueueForRemoval(element, false);
    };
    Listen(simulation.BaseRemoveStarted, removeElement);
    Listen(simulation.OverlayRemoveStarted, removeElement);
}

void SwitcherViewBridge::MoveInFront(const GridItem& item, GridCoordinate target, float seconds) const
{
    GridItemView* view = _view.Views.GetGridItemView(item);
    if (!view)
        return;
    // Set before the tween starts, or PlaceItem would write the interpolated place over it in each
    // update. An item without a view is passed over, and its move is not shown.
    view->DisableUpdate = true;
    view->Owner().LocalPosition.z = frontDepth;
    Engine::MoveTo(view->Owner(), _view.Layout().GetLocalPosition(target), seconds)
        .Ease(Engine::Ease::InOutSine)
        .OnComplete([view] { view->DisableUpdate = false; });
}

// Static items are skipped and stay where they were put. An overlay that can follow is placed even
// when it is static, since it may have to go along with something that moves.
void SwitcherViewBridge::UpdateInterpolated(float alpha)
{
    const Switcher::CellGrid& grid = _simulation.Grid();
    for (int y = 0; y < grid.Height(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
        {
            const Switcher::GridCell& cell = *grid.Get(x, y);
            if (cell.Item && !cell.Item->IsStatic())
                PlaceItem(*cell.Item, alpha);
            if (cell.Overlay && (!cell.Overlay->IsStatic() || cell.Overlay->CanFollow()))
                PlaceItem(*cell.Overlay, alpha);
        }
    // Active line blasts come from their own list, not from the cells. A blast whose view is gone
    // or of another type is skipped.
    for (const GridItem* item : _simulation.SpecialItems().GetActiveLineblasts())
        if (const auto* view = dynamic_cast<LineBlastGridItemView*>(_view.Views.TryGetBlastView(*item)))
            view->PlaceBlasts(alpha);
    UpdateHints();
}

void SwitcherViewBridge::PlaceItem(const GridItem& item, float alpha) const
{
    GridItemView* view = _view.Views.GetGridItemView(item);
    if (!view || view->DisableUpdate)
        return;
    Engine::Vec3f& place = view->Owner().LocalPosition;
    // A blend of the last two ticks: with alpha 0.25, an item that went from 4 to 5 stands at 5 *
    // 0.25 + 4 * 0.75 = 4.25.
    place = _view.Layout().GetLocalPosition(item.Position * alpha + item.PreviousPosition * (1 - alpha));
    // Must follow the line above, which replaces the whole vector, depth included.
    place.z = IsInFront(item) ? frontDepth : 0;
    // A landing job sets the scale itself while it runs; writing it here too would spoil its
    // movement.
    if (!view->LandingJobActive)
        view->ViewTransform->LocalScale = item.ViewScale;
    if (auto* piece = dynamic_cast<PieceGridItemView*>(view))
        piece->UpdateFallingVisuals();
}

void SwitcherViewBridge::UpdateHints() const
{
    Switcher::HintHandler& hints = _simulation.Hints();
    const bool isOver = hints.ResetAfterFetch();
    const float light = hints.CurrentHighlightValue();
    // When the hint is over, the multiplier goes back to 1, so no item keeps its glow. Until then
    // a light of 1.2 gives 1.2 on a piece and 1.2 * 1.5 = 1.8 on a power-up.
    for (const GridItem* item : hints.FetchTargetedItems())
        if (const GridItemView* view = _view.Views.GetGridItemView(*item); view && view->Foreground)
            view->Foreground->Multiplier = isOver ? 1 : light * (item->IsPowerUp() ? powerUpHintLight : 1);
}

} // namespace Vorsk::Game
