#pragma once

namespace Engine
{
class ContainerBuilder;
}

namespace Vorsk::Dorvik::Events
{

// All groups of events. They expect an IEventProducer.
void InstallEvents(Engine::ContainerBuilder& builder);

} // namespace Vorsk::Dorvik::Events
