#pragma once

namespace Engine
{
class ContainerBuilder;
}

namespace Vorsk::Shared
{

// The live events, apart from their screens. They expect the people and what those expect.
void InstallWorldEvents(Engine::ContainerBuilder& builder);

} // namespace Vorsk::Shared
