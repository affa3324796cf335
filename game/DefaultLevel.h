#pragma once

namespace Vorsk::Switcher
{
struct LevelData;
}

namespace Vorsk::Game
{

struct DefaultLevelSettings;

// Stands in for a level that can't be read. It is hard to lose, or a damaged file would hold the player up.
Switcher::LevelData DefaultLevelData(const DefaultLevelSettings& settings);

} // namespace Vorsk::Game
