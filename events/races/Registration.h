#pragma once

namespace Engine
{
class ComponentRegistry;
} // namespace Engine

namespace Vorsk::Shared
{

// How far the players of a race have come: the leaderboards, and what stands below the play popup.
void AddRaces(Engine::ComponentRegistry& components);

} // namespace Vorsk::Shared
