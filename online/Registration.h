#pragma once

namespace Engine
{
class ContainerBuilder;
}

namespace Vorsk::Shared::Online
{

// Everything of the online client that lives as long as the game. It expects to find there OnlineSettings,
// Engine::PlatformSignIn, the platform's IApplication, ISecretStore and Network, the clocks, worker and
// key-value store, IUpdateGamePopup and what Analytics.h asks for.
void InstallOnline(Engine::ContainerBuilder& builder);

} // namespace Vorsk::Shared::Online
