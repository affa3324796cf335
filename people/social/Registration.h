#pragma once

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Shared
{

// What shows friends and rivals at home: content/friends/.
void AddSocial(Engine::ComponentRegistry& components);

} // namespace Vorsk::Shared
