#include "economy/LevelDataLoader.h"

#include "economy/LevelRuntimeManager.h"
#include "engine/base/Files.h"

#include <filesystem>

namespace Vorsk::Shared
{

std::optional<Switcher::LevelData> LevelDataLoader::LoadFromProgression(std::int32_t level) const
{
    const std::string name = std::filesystem::path(_levels.GetLevelName(level)).stem().string() + ".json";
    const auto text = Engine::ReadFile(_levels.Folder() / name);
    if (!text)
        return {};
    return Switcher::ReadLevel(Engine::DecodeText(*text));
}

} // namespace Vorsk::Shared
