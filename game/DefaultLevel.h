#pragma once

namespace Vorsk::Switcher
{
struct LevelData;
}

namespace Vorsk::Game
{

// What is played where a level's file is missing or damaged.
Switcher::LevelData DefaultLevelData();

} // namespace Vorsk::Game
