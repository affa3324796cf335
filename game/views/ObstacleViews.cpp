/*
 * Registers the obstacle views with the component registry, one entry for each class.
 */
#include "engine/stage/ComponentType.h"
#include "engine/stage/Object.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/Text.h"
#include "game/views/BottleSpawnerItemView.h"
#include "game/views/CloudGridItemView.h"
#include "game/views/CurtainGridItemView.h"
#include "game/views/HealthGridItemView.h"
#include "game/views/Registration.h"
#include "game/views/SandGridItemView.h"
#include "game/views/ThrownGridItemView.h"

namespace Vorsk::Game
{

// A new obstacle view needs its own line here, unless another function adds it. The classes stand
// in alphabetical order, and no entry makes use of another one.
void AddObstacleViews(Engine::ComponentRegistry& components)
{
    components.Add<AppleGridItemView>();
    components.Add<BottleSpawnerItemView>();
    components.Add<BoxGridItemView>();
    components.Add<CloudGridItemView>();
    components.Add<CurtainGridItemView>();
    components.Add<HealthGridItemView>();
    components.Add<SandGridItemView>();
    components.Add<StoneGridItemView>();
    components.Add<WalnutGridItemView>();
}

} // namespace Vorsk::Game
