#pragma once

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Shared
{

// Counters, countdowns, rewards and pictures that change with the game: content/kit/.
void AddViews(Engine::ComponentRegistry& components);

} // namespace Vorsk::Shared
