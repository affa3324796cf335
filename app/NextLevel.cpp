#include "app/NextLevel.h"

#include "core/Debug.h"
#include "economy/ILevelProgressionManager.h"
#include "economy/LevelDataLoader.h"
#include "engine/base/Container.h"

#include <string>

namespace Vorsk::Shared
{

std::optional<Switcher::LevelData> ReadNextLevel(Engine::Scope& app)
{
    try
    {
        const std::int32_t level = app.Get<ILevelProgressionManager>().CalculateCurrentLevel();
        if (auto data = app.Get<LevelDataLoader>().LoadFromProgression(level))
            return data;
        Debug::LogError("There is no file for level " + std::to_string(level));
    }
    catch (const std::exception&)
    {
        Debug::LogException(std::current_exception());
    }
    return {};
}

} // namespace Vorsk::Shared
