#pragma once

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Shared
{

// Players as others see them: kit/AvatarFrame and what shows it.
void AddPlayerCards(Engine::ComponentRegistry& components);

} // namespace Vorsk::Shared
