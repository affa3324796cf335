/*
 * Counts the pieces of certain colours that leave the board and shows how many went at once.
 * FollowLevel starts afresh for a level and connects to its simulation. CollectPieces then gathers
 * the places of removed pieces by picture, and at the next tick SpawnAllCollectedPopups turns each
 * picture's places into one popup with a number.
 */
#include "game/CousinCurrencyHandle.h"

#include "economy/WorldToGameContext.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Stage.h"
#include "game/SwitcherGameController.h"
#include "game/hud/GameScreenView.h"
#include "game/hud/SwitcherScorePop.h"
#include "game/views/GridItemView.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Game
{

void CousinCurrencyHandle::FollowLevel()
{
    Disabled = false;
    _currentCollected = 0;
    _queuedElements.clear();
    Switcher::SwitcherSimulation& simulation = _board.Simulation();
    // Replaces the connections of the level before, so its events no longer count.
    _connections = {ConnectView(simulation.ItemRemoveStarted,
                                [this](Switcher::GridItem& item, bool) { CollectPieces(item); }),
                    simulation.LevelCompletedPost.Connect([this] { Disabled = true; }),
                    // What goes in the same moment counts as one.
                    _gridView.Stage().Ticked.Connect([this] { SpawnAllCollectedPopups(); })};
}

void CousinCurrencyHandle::CollectPieces(const Switcher::GridItem& item)
{
    if (item.Type != Switcher::GridItemType::Piece || !_context.CousinsAvailable.contains(item.Color))
        return;
    // The place is noted now, since the view may be gone by the tick. Pieces with the same picture
    // share one list and so one popup.
    if (const GridItemView* view = _gridView.Views.GetGridItemView(item))
        _queuedElements[view->Foreground->Picture].push_back(view->Owner().WorldPosition());
}

void CousinCurrencyHandle::SpawnAllCollectedPopups()
{
    // After the level is completed nothing more is counted or shown, and FollowLevel drops what is
    // still queued.
    if (Disabled)
        return;
    // Empties the queue before the popups are made, so that no piece is counted twice.
    for (const auto& [picture, positions] : std::exchange(_queuedElements, {}))
    {
        const int count = static_cast<int>(positions.size());
        _currentCollected += count;
        // From the world to the screen and on to the canvas, where the popup lives.
        const Engine::Vec2f place = Engine::Canvas::FromScreen(
            _gridView.Stage().Screen, _gridView.Camera->ToScreen(FindMiddle(positions)));
        _gridView.Stage()
            .Instantiate(_assets.Get<Engine::Template>("game/hud/ScorePop"), _hud.Owner(),
                         {place.x, place.y, 0})
            .Get<SwitcherScorePop>()
            .Setup(picture, count, {});
    }
}

Engine::Vec3f CousinCurrencyHandle::FindMiddle(const std::vector<Engine::Vec3f>& positions)
{
    // The middle of the outer bounds, not the average: x values of 0, 1 and 5 give 2.5, not 2.
    // There must be at least one position, which holds because a list is only made when one is
    // added.
    const auto [left, right] = std::ranges::minmax(positions, {}, &Engine::Vec3f::x);
    const auto [bottom, top] = std::ranges::minmax(positions, {}, &Engine::Vec3f::y);
    return {(left.x + right.x) / 2, (bottom.y + top.y) / 2, 0};
}

} // namespace Vorsk::Game
