/*
 * Turns a level number into parsed level data by way of a file path. A path equal to the cached
 * one costs no read, and any other replaces the cache. The blocking and the worker route share
 * that single entry.
 */
#include "levels/LevelDataLoader.h"

#include "engine/base/Files.h"
#include "engine/base/Worker.h"
#include "levels/LevelRuntimeManager.h"

#include <memory>
#include <utility>

namespace Vorsk::Shared
{

namespace
{

std::optional<Switcher::LevelData> ReadFile(const std::filesystem::path& file)
{
    const auto text = Engine::ReadFile(file);
    return text ? std::optional(Switcher::ReadLevel(Engine::DecodeText(*text))) : std::nullopt;
}

} // namespace

std::filesystem::path LevelDataLoader::FileOf(std::int32_t level) const
{
    // Folder and extension of the listed name are dropped: "a/b.asset" becomes "b.json", directly
    // in the levels folder.
    const std::string name = std::filesystem::path(_levels.GetLevelName(level)).stem().string() + ".json";
    return _levels.Folder() / name;
}

std::optional<Switcher::LevelData> LevelDataLoader::LoadFromProgression(std::int32_t level) const
{
    if (std::filesystem::path file = FileOf(level); file != _last.File)
    {
        auto read = ReadFile(file);
        // A missing file is kept as an empty result too, so asking again for the same level
        // doesn't touch the disk.
        _last = {std::move(file), std::move(read)};
    }
    return _last.Level;
}

Engine::Task<std::optional<Switcher::LevelData>>
LevelDataLoader::LoadFromProgressionAsync(std::int32_t level) const
{
    const auto read = std::make_shared<Read>(Read{FileOf(level), {}});
    if (read->File != _last.File)
    {
        // The job works on its own shared Read, so _last isn't touched while the file is being
        // read.
        co_await _worker.RunAsync([read] { read->Level = ReadFile(read->File); });
        _last = std::move(*read);
    }
    co_return _last.Level;
}

} // namespace Vorsk::Shared
