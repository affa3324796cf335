#include "engine/stage/ComponentType.h"
#include "engine/stage/Object.h"
#include "engine/stage/Template.h"
#include "game/views/BoardComponents.h"
#include "game/views/ButterflyGridItemView.h"
#include "game/views/CuckooGridItemView.h"
#include "game/views/MusicBoxGridItemView.h"
#include "game/views/SnakeGridItemView.h"

namespace Vorsk::Game
{

void AddCreatureViews(Engine::ComponentRegistry& components)
{
    components.Add<ButterflyGridItemView>();
    components.Add<CuckooGridItemView>();
    components.Add<MusicBoxGridItemView>();
    components.Add<SnakeGridItemView>();
}

} // namespace Vorsk::Game
