#pragma once

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Shared
{

// What shows how guests are fed, and how full the yard is.
void AddNurtureViews(Engine::ComponentRegistry& components);

} // namespace Vorsk::Shared
