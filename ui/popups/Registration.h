#pragma once

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Shared
{

// The popup itself, and those that many screens share: content/kit/. They ask their scope for a
// LocalizationUtil, the haptics and the IVersionUpdateService.
void AddSharedPopups(Engine::ComponentRegistry& components);

} // namespace Vorsk::Shared
