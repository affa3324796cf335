#include "engine/stage/ComponentType.h"
#include "engine/stage/Object.h"
#include "game/views/BoardComponents.h"
#include "game/views/BoxGridItemView.h"

namespace Vorsk::Game
{

void AddObstacleViews(Engine::ComponentRegistry& components)
{
    components.Add<BoxGridItemView>();
}

} // namespace Vorsk::Game
