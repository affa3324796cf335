#pragma once

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Shared
{

// Arrow, panel and hand: content/kit/.
void AddTutorial(Engine::ComponentRegistry& components);

} // namespace Vorsk::Shared
