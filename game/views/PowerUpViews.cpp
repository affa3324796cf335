#include "engine/stage/ComponentType.h"
#include "engine/stage/Object.h"
#include "game/views/BoardComponents.h"
#include "game/views/PowerUpGridItemView.h"

namespace Vorsk::Game
{

void AddPowerUpViews(Engine::ComponentRegistry& components)
{
    components.Add<PowerUpGridItemView>();
}

} // namespace Vorsk::Game
