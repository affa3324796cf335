#pragma once

namespace Engine
{
class ContainerBuilder;
}

namespace Vorsk::Shared
{

// Wallet and lives, which live as long as the game. They expect the levels, their stored records, the online
// client, the groups of events, the clocks, the key-value store, the pets and the live events.
void InstallEconomy(Engine::ContainerBuilder& builder);

} // namespace Vorsk::Shared
