#pragma once

#include "switcher/board/LevelData.h"

#include <cstdint>
#include <optional>

namespace Vorsk::Shared
{

class LevelRuntimeManager;

class LevelDataLoader
{
public:
    explicit LevelDataLoader(const LevelRuntimeManager& levels)
        : _levels(levels)
    {
    }

    // Nothing when the level's file is missing.
    std::optional<Switcher::LevelData> LoadFromProgression(std::int32_t level) const;

private:
    const LevelRuntimeManager& _levels;
};

} // namespace Vorsk::Shared
