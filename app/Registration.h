#pragma once

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Shared
{

// What the templates of the scenes around the levels have besides the interface kit.
void AddScreens(Engine::ComponentRegistry& components);

} // namespace Vorsk::Shared
