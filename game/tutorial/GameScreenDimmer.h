#pragma once

#include "engine/base/Event.h"
#include "engine/base/Vector.h"
#include "engine/stage/Ref.h"
#include "switcher/board/GridCoordinate.h"

#include <vector>

namespace Vorsk::Shared
{
class AboveDimmer;
}

namespace Vorsk::Switcher
{
class CellGrid;
}

namespace Vorsk::Game
{

class GameDimmerTile;
class SwitcherGridView;
class TutorialSettings;

// Shows the board above the dimmed screen, and darkens all of its cells but some.
class GameScreenDimmer
{
public:
    GameScreenDimmer(const TutorialSettings& settings, SwitcherGridView& gridView,
                     Shared::AboveDimmer& aboveDimmer)
        : _settings(settings)
        , _gridView(gridView)
        , _aboveDimmer(aboveDimmer)
    {
    }

    // The board can be played meanwhile.
    void StartDimmer();
    void CloseDimmer();

    void SetupTileDimmingExcludedCoord(const Switcher::CellGrid& grid,
                                       const std::vector<Switcher::GridCoordinate>& excludeCoords);
    // Only these cells, and at once.
    void SetupTileDimming(const std::vector<Switcher::GridCoordinate>& coords);
    void RemoveAllTileDimming();

private:
    void FitScreen();
    GameDimmerTile& AddTile(Switcher::GridCoordinate coordinate);

    const TutorialSettings& _settings;
    SwitcherGridView& _gridView;
    Shared::AboveDimmer& _aboveDimmer;
    std::vector<Engine::Ref<GameDimmerTile>> _activeDimmerTiles;
    Engine::Connection _resized;
};

} // namespace Vorsk::Game
