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

// The level that the player plays next. Nothing, and an error in the log, when there is none or none that can
// be played.
Engine::Task<std::optional<Switcher::LevelData>> ReadNextLevelAsync(Engine::Scope& app);

} // namespace Vorsk::Shared
