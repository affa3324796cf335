#pragma once

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Game
{

// What lies over the board: content/game/hud/.
void AddHud(Engine::ComponentRegistry& components);

} // namespace Vorsk::Game
