#pragma once

#include "engine/base/Task.h"
#include "switcher/board/LevelData.h"

#include <cstdint>
#include <filesystem>
#include <optional>

namespace Engine
{
class Worker;
}

namespace Vorsk::Shared
{

class LevelRuntimeManager;

// Reads the levels of the game. It keeps the last one, since home, the way into a level and the level itself
// ask for the same.
class LevelDataLoader
{
public:
    LevelDataLoader(const LevelRuntimeManager& levels, Engine::Worker& worker)
        : _levels(levels)
        , _worker(worker)
    {
    }

    // Nothing when the level's file is missing.
    std::optional<Switcher::LevelData> LoadFromProgression(std::int32_t level) const;
    // Holds up no frame.
    Engine::Task<std::optional<Switcher::LevelData>> LoadFromProgressionAsync(std::int32_t level) const;

private:
    struct Read
    {
        std::filesystem::path File;
        std::optional<Switcher::LevelData> Level;
    };

    std::filesystem::path FileOf(std::int32_t level) const;

    const LevelRuntimeManager& _levels;
    Engine::Worker& _worker;
    mutable Read _last;
};

} // namespace Vorsk::Shared
