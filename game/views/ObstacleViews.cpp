#include "game/views/BoardComponents.h"

namespace Vorsk::Game
{

void AddObstacleViews(Engine::ComponentRegistry&) {}

} // namespace Vorsk::Game
