#pragma once

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Shared
{

// The missions' page, in content/missions/.
void AddMissions(Engine::ComponentRegistry& components);

} // namespace Vorsk::Shared
