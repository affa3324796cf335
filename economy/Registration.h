#pragma once

#include <filesystem>

namespace Engine
{
class ContainerBuilder;
}

namespace Vorsk::Shared
{

// Wallet, lives, offers and purchases, which live as long as the game. They expect the levels, their stored
// records, the online client, the groups of events, the clocks, the key-value store, the count of sessions,
// an Engine::IStore, the pets and the live events.
void InstallEconomy(Engine::ContainerBuilder& builder, const std::filesystem::path& content);

} // namespace Vorsk::Shared
