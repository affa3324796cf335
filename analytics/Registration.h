#pragma once

namespace Engine
{
class ContainerBuilder;
}

namespace Vorsk::Shared
{

// Everything that the game reports about itself, for as long as it runs. It expects to find
// AnalyticsSettings, the online client, the platform's IApplication, IDevice, INotificationDevice and
// Network, the clock and the key-value store, and an ISessionDetails by the time that somebody asks for the
// SessionInfoTracker.
void InstallAnalytics(Engine::ContainerBuilder& builder);

} // namespace Vorsk::Shared
