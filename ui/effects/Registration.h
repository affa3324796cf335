/*
 * Declares the one call that registers the components for canvas effects.
 */
#pragma once

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Shared
{

void AddCanvasEffects(Engine::ComponentRegistry& components);

} // namespace Vorsk::Shared
