#pragma once

#include "switcher/board/LevelData.h"

#include <utility>

namespace Vorsk::Game
{

// The level that is being played, for everybody in the scene.
class LoadedLevelContainer
{
public:
    const Switcher::LevelData& LevelData() const { return _levelData; }
    void SetLevelData(Switcher::LevelData levelData) { _levelData = std::move(levelData); }

private:
    Switcher::LevelData _levelData;
};

} // namespace Vorsk::Game
