#pragma once

namespace Engine
{
class ContainerBuilder;
}

namespace Vorsk::Shared
{

// The senders to the outside services, which live as long as the game. They expect the analytics, the online
// client, an IAttributionSdk, an IAppAnalyticsSdk and the crash-report service that the start has made.
void InstallOutsideServices(Engine::ContainerBuilder& builder);

} // namespace Vorsk::Shared
