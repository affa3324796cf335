/*
 * Draws the board through UiForwardCamera into a texture that the AboveDimmer shows, and lays
 * dimmer tiles over cells. StartDimmer and CloseDimmer switch the camera and its image on and off.
 * The tiles don't depend on that: both setups append to _activeDimmerTiles, and
 * RemoveAllTileDimming destroys what has gathered there. So a caller who wants a fresh set of
 * tiles has to remove the old ones first.
 */
#include "game/tutorial/GameScreenDimmer.h"

#include "engine/stage/Stage.h"
#include "engine/stage/Texture.h"
#include "game/tutorial/GameDimmerTile.h"
#include "game/tutorial/TutorialSettings.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/CellGrid.h"
#include "ui/popups/AboveDimmer.h"

#include <algorithm>
#include <memory>
#include <utility>

namespace Vorsk::Game
{

using Switcher::GridCoordinate;
using Switcher::GridDirection;

namespace
{

constexpr float dimDuration = 0.35f;

} // namespace

void GameScreenDimmer::StartDimmer()
{
    Engine::Camera& camera = *_settings.UiForwardCamera;
    // Fitted once by hand, so that the camera has its target, size and place before it and the
    // image are switched on. The connection repeats this on later resizes.
    FitScreen();
    _resized = camera.Stage().Screen.Resized.Connect([this] { FitScreen(); });
    camera.Owner().SetActive(true);
    _aboveDimmer.fullSwitcher->SetEnabled(true);
    _aboveDimmer.normalImage->TakesTouches = false;
}

// Sees what the board's camera sees.
void GameScreenDimmer::FitScreen()
{
    Engine::Camera& camera = *_settings.UiForwardCamera;
    const Engine::Camera& board = *_gridView.Camera;
    const Engine::Vec2f size = camera.Stage().Screen.Size;
    // A target that already has the screen's size is kept, so closing and starting again makes no
    // new texture.
    if (!camera.Target || camera.PixelSize() != size)
        camera.Target = std::make_shared<Engine::Texture>(int(size.x), int(size.y));
    // Size and place are copied, not followed. If the board's camera changes later, this one
    // differs from it until the next fit.
    camera.Size = board.Size;
    camera.Owner().SetWorldPosition(board.Owner().WorldPosition());
    _aboveDimmer.fullSwitcher->Texture = camera.Target;
}

void GameScreenDimmer::CloseDimmer()
{
    // Otherwise a resize would go on refitting a closed dimmer.
    _resized.Disconnect();
    _settings.UiForwardCamera->Owner().SetActive(false);
    _aboveDimmer.fullSwitcher->SetEnabled(false);
    _aboveDimmer.normalImage->TakesTouches = true;
}

GameDimmerTile& GameScreenDimmer::AddTile(GridCoordinate coordinate)
{
    Engine::Object& board = *_gridView.ItemsTransform; // upside down below a pet board
    Engine::Object& tile = _gridView.Stage().Instantiate(_settings.DimmerTile, board,
                                                         _gridView.TransformSwitcherCoordToWorld(coordinate),
                                                         board.WorldRotation());
    const float size = _gridView.Layout().CellSize;
    tile.LocalScale = {size, size, 1};
    return *_activeDimmerTiles.emplace_back(tile.Get<GameDimmerTile>());
}

void GameScreenDimmer::SetupTileDimmingExcludedCoord(const Switcher::CellGrid& grid,
                                                     const std::vector<GridCoordinate>& excludeCoords)
{
    const auto isExcluded = [&](GridCoordinate cell) { return std::ranges::count(excludeCoords, cell) > 0; };
    for (int y = 0; y < grid.Height(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
        {
            const GridCoordinate cell{x, y};
            // Cells that are missing or can't be targeted get no tile, even when they are listed
            // as excluded.
            if (const Switcher::GridCell* place = grid.Get(cell); !place || place->NotTargetable())
                continue;
            GameDimmerTile& tile = AddTile(cell);
            // What lies between two bright cells needs no frame.
            const bool isBright = isExcluded(cell);
            // A bright cell keeps a corner only where both neighbours beside it are dark; a dark
            // cell loses all four. With (3,4) and (4,4) excluded, the first loses its two right
            // corners and the second its two left ones, so one frame surrounds the pair.
            const auto hide = [&](GridCoordinate neighbour, GridDirection one, GridDirection other)
            {
                if (isBright && !isExcluded(neighbour))
                    return;
                tile.DisableCorner(one);
                tile.DisableCorner(other);
            };
            hide(cell.Up(), GridDirection::UpRight, GridDirection::UpLeft);
            hide(cell.Down(), GridDirection::DownLeft, GridDirection::DownRight);
            hide(cell.Right(), GridDirection::UpRight, GridDirection::DownRight);
            hide(cell.Left(), GridDirection::UpLeft, GridDirection::DownLeft);
            if (isBright)
                tile.HideCentre();
        }
    for (const auto& tile : _activeDimmerTiles)
        if (tile)
            tile->Dim(dimDuration);
}

// Neither hides corners nor calls Dim, so the tiles stay as the template has them. A coordinate
// given twice gets two tiles.
void GameScreenDimmer::SetupTileDimming(const std::vector<GridCoordinate>& coords)
{
    for (const GridCoordinate cell : coords)
        AddTile(cell);
}

void GameScreenDimmer::RemoveAllTileDimming()
{
    // The list is emptied before the tiles go, so a second call finds nothing to destroy.
    for (const auto& tile : std::exchange(_activeDimmerTiles, {}))
        if (tile)
            tile->Owner().Destroy();
}

} // namespace Vorsk::Game
