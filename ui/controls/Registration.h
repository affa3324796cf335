#pragma once

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Shared
{

// What the screens of the game are built from: content/kit/.
void AddControls(Engine::ComponentRegistry& components);

} // namespace Vorsk::Shared
