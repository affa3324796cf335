#pragma once

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Shared
{

// What several live events show: their bars, ladders and rewards, in content/events/.
void AddEventViews(Engine::ComponentRegistry& components);

} // namespace Vorsk::Shared
