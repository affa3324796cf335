#pragma once

#include <cstddef>
#include <filesystem>
#include <vector>

namespace Vorsk::Developer
{

// What the bots go through, from scene to scene.
struct LevelSequence
{
    std::vector<std::filesystem::path> LevelSequenceData; // level files
    std::size_t SequenceIndex = 0;                        // the one that is played
    bool RunningSmokeTestsSafeLevel = false;              // begins with the level below
    int RunningSmokeTestsLevelOverride = 3;
};

} // namespace Vorsk::Developer
