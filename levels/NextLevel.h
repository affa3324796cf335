#pragma once

#include "engine/base/Task.h"
#include "switcher/board/LevelData.h"

#include <optional>

namespace Engine
{
class Scope;
}

namespace Vorsk::Shared
{

// The level that the player plays next. Nothing when all are won, or when it can't be played, which is an
// error in the log.
Engine::Task<std::optional<Switcher::LevelData>> ReadNextLevelAsync(Engine::Scope& app);

} // namespace Vorsk::Shared
