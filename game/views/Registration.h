#pragma once

namespace Engine
{
class ComponentRegistry;
}

// What the templates of a level can use. Each function stands beside the components that it registers.
namespace Vorsk::Game
{

void AddBoard(Engine::ComponentRegistry& components);         // the board, its cells, plain items and pieces
void AddPowerUpViews(Engine::ComponentRegistry& components);  // bombs, rockets and their effects
void AddObstacleViews(Engine::ComponentRegistry& components); // what lies in the way
void AddCreatureViews(Engine::ComponentRegistry& components); // animals, and obstacles larger than a cell

} // namespace Vorsk::Game
