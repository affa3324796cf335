#pragma once

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Game
{

// What the templates of the pet board can use.
void AddPetViews(Engine::ComponentRegistry& components);

} // namespace Vorsk::Game
