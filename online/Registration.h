#pragma once

namespace Engine
{
class ContainerBuilder;
}

namespace Vorsk::Shared::Online
{

// Everything of the online client that lives as long as the game. It expects to find there its stored
// records, OnlineSettings, Engine::PlatformSignIn, the platform's IApplication, ISecretStore and Network, the
// clocks, worker and key-value store, IUpdateGamePopup, the groups of events and an ISessionIdProvider.
void InstallOnline(Engine::ContainerBuilder& builder);

} // namespace Vorsk::Shared::Online
