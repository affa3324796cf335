#pragma once

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Shared
{

// What shows how guests are fed: home/NurtureBowl.
void AddNurtureViews(Engine::ComponentRegistry& components);

} // namespace Vorsk::Shared
