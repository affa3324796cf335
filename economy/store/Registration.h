#pragma once

#include <filesystem>

namespace Engine
{
class ContainerBuilder;
}

namespace Vorsk::Shared
{

// What products and rewards hold, offers and purchases, which live as long as the game. They expect the
// economy, the count of sessions and an Engine::IStore.
void InstallStore(Engine::ContainerBuilder& builder, const std::filesystem::path& content);

} // namespace Vorsk::Shared
