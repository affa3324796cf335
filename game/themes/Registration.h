#pragma once

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Game
{

// The scenes in which levels play: content/game/themes/.
void AddThemes(Engine::ComponentRegistry& components);

} // namespace Vorsk::Game
