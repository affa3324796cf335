/*
 * Works out which level comes next and loads it without blocking, turning a missing file or a
 * standard exception into a log entry and an empty result.
 */
#include "levels/NextLevel.h"

#include "core/Debug.h"
#include "engine/base/Container.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/LevelDataLoader.h"

#include <string>

namespace Vorsk::Shared
{

Engine::Task<std::optional<Switcher::LevelData>> ReadNextLevelAsync(Engine::Scope& app)
{
    const auto& progression = app.Get<ILevelProgressionManager>();
    if (!progression.HasNextLevel())
        co_return std::nullopt;
    try
    {
        // Belongs inside the try: an empty pool makes this -1, for which the loader's name lookup
        // throws.
        const std::int32_t level = progression.CalculateCurrentLevel();
        if (auto data = co_await app.Get<LevelDataLoader>().LoadFromProgressionAsync(level))
            co_return data;
        Debug::LogError("There is no file for level " + std::to_string(level));
    }
    catch (const std::exception&)
    {
        Debug::LogException(std::current_exception());
    }
    co_return std::nullopt;
}

} // namespace Vorsk::Shared
