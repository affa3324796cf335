#include "game/views/BoardComponents.h"

namespace Vorsk::Game
{

void AddPowerUpViews(Engine::ComponentRegistry&) {}

} // namespace Vorsk::Game
