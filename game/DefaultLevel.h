#pragma once

namespace Vorsk::Switcher
{
struct LevelData;
}

namespace Vorsk::Game
{

struct DefaultLevelSettings;

Switcher::LevelData DefaultLevelData(const DefaultLevelSettings& settings);

} // namespace Vorsk::Game
