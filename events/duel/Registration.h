#pragma once

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Shared
{

// What duels show outside of levels.
void AddDuelViews(Engine::ComponentRegistry& components);

} // namespace Vorsk::Shared
