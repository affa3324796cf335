/*
 * Registers the component types of the board's views with the engine in a single call: the grid
 * view and its factory, cells, borders and items, and the effects and labels around them.
 */
#include "engine/stage/Camera.h"
#include "engine/stage/Object.h"
#include "engine/stage/Template.h"
#include "game/views/AboveInterface.h"
#include "game/views/BoardLabels.h"
#include "game/views/BoosterStreakAnim.h"
#include "game/views/FlipBookAnimator.h"
#include "game/views/GridCellView.h"
#include "game/views/PieceGridItemView.h"
#include "game/views/Registration.h"
#include "game/views/ScreenShake.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/SwitcherViewFactory.h"
#include "game/views/VorskParticle.h"

namespace Vorsk::Game
{

void AddBoard(Engine::ComponentRegistry& components)
{
    components.Add<SwitcherGridView>();
    components.Add<SwitcherViewFactory>();
    components.Add<AboveInterface>();
    // Gets the SwitcherGridView from its own object on each late update, so the two belong on the
    // same one.
    components.Add<BoardLabels>();
    components.Add<BoosterStreakAnim>();
    components.Add<GridCellView>();
    components.Add<GridCellElementView>();
    components.Add<GridBorderView>();
    components.Add<GridItemView>();
    components.Add<PieceGridItemView>();
    components.Add<FlipBookAnimator>();
    components.Add<ScreenShake>();
    components.Add<VorskParticle>();
}

} // namespace Vorsk::Game
