/*
 * Makes the components of the power-ups known to a registry: the views of the items, their
 * explosion effects, the highlighter and the booster view. It is one pass without a state of its
 * own.
 */
#include "engine/stage/ComponentType.h"
#include "engine/stage/Object.h"
#include "game/views/BombGridItemView.h"
#include "game/views/BombTileHighlighter.h"
#include "game/views/ColorBombGridItemView.h"
#include "game/views/GridItemExplosionViews.h"
#include "game/views/LineBlastGridItemView.h"
#include "game/views/LineblastParticle.h"
#include "game/views/MissileGridItemView.h"
#include "game/views/Registration.h"
#include "game/views/SwitcherInGameBoosterView.h"

namespace Vorsk::Game
{

void AddPowerUpViews(Engine::ComponentRegistry& components)
{
    // The calls are in alphabetical order, and none uses the result of another. A further power-up
    // component needs its include above and its own line here.
    components.Add<BombGridItemView>();
    components.Add<BombTileHighlighter>();
    components.Add<ColorBombGridItemView>();
    components.Add<GridItemBlockerExplosionView>();
    components.Add<GridItemExplosionPools>();
    components.Add<GridItemPieceExplosionView>();
    components.Add<GridItemSandExplosionView>();
    components.Add<LineBlastGridItemView>();
    components.Add<LineblastParticle>();
    components.Add<MissileGridItemView>();
    components.Add<SwitcherInGameBoosterView>();
}

} // namespace Vorsk::Game
