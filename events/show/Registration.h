/*
 * Offers one function that registers the views of the show.
 */
#pragma once

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Shared
{

void AddShowViews(Engine::ComponentRegistry& components);

} // namespace Vorsk::Shared
