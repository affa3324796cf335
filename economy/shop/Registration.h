#pragma once

#include <filesystem>

namespace Engine
{
class ComponentRegistry;
class ContainerBuilder;
class Object;
} // namespace Engine

namespace Vorsk::Shared
{

// What the templates in content/shop/ have besides the interface kit.
void AddShop(Engine::ComponentRegistry& components);

// Shop and cards, which live as long as the game. Their popups are below `popups`. They expect the economy,
// the lookups and a LocalizationUtil.
void InstallShop(Engine::ContainerBuilder& builder, const std::filesystem::path& content,
                 Engine::Object& popups);

} // namespace Vorsk::Shared
