#pragma once

namespace Engine
{
class ContainerBuilder;
}

namespace Vorsk::Shared
{

// Somebody who has just begun, hears the game and leaves no trace, for screens that ask who plays.
void InstallGalleryPlayer(Engine::ContainerBuilder& builder);

} // namespace Vorsk::Shared
