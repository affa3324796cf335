/*
 * Adds the view classes of the creatures and of some blockers and boxes to the registry of
 * components, in one call for the program's setup.
 */
#include "engine/stage/ComponentType.h"
#include "engine/stage/Object.h"
#include "engine/stage/Template.h"
#include "game/views/CuckooGridItemView.h"
#include "game/views/FireworkGridItemView.h"
#include "game/views/GrassSpawnerGridItemView.h"
#include "game/views/InsectGridItemView.h"
#include "game/views/LockObstacleKeyGridItemView.h"
#include "game/views/MoleSwitcherGridItemView.h"
#include "game/views/MusicBoxGridItemView.h"
#include "game/views/PetBoxItemView.h"
#include "game/views/Registration.h"
#include "game/views/SnakeGridItemView.h"
#include "game/views/SodaGridItemView.h"

namespace Vorsk::Game
{

// The classes stand in alphabetical order. Each is named as a template argument and must be
// declared by then, so a new view needs its header above as well as its line here.
void AddCreatureViews(Engine::ComponentRegistry& components)
{
    components.Add<ButterflyGridItemView>();
    components.Add<CuckooGridItemView>();
    components.Add<FireworkGridItemView>();
    components.Add<GrassSpawnerGridItemView>();
    components.Add<LadybugGridItemView>();
    components.Add<LockObstacleKeyGridItemView>();
    components.Add<MoleSwitcherGridItemView>();
    components.Add<MusicBoxGridItemView>();
    components.Add<PetBoxItemView>();
    components.Add<SnakeGridItemView>();
    components.Add<SodaGridItemView>();
}

} // namespace Vorsk::Game
