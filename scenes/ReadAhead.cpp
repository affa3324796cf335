#include "scenes/ReadAhead.h"

#include "engine/base/Files.h"
#include "engine/base/Guard.h"
#include "engine/base/Sound.h"
#include "engine/stage/Template.h"

#include <chrono>
#include <iterator>
#include <system_error>
#include <tuple>
#include <utility>

namespace Vorsk::Shared
{

namespace
{

struct Part
{
    const char* Name;
    bool IsWhole = false; // made of the parts before it, if there are any
};
// Each fills a frame.
constexpr Part parts[] = {{"people/avatars/AvatarUI", true},
                          {"home/Yard"},
                          {"home/YardWithScenes"},
                          {"home/HomePage"},
                          {"friends/FriendsPage"},
                          {"friends/RevengePage"},
                          {"friends/Screen"},
                          {"home/Screens"},
                          {"home/EffectPlayer"},
                          {"home/World", true},
                          {"game/hud/GameScreen"},
                          {"game/PetBoard"},
                          {"game/tutorial/Tutorial"},
                          {"game/Game", true}};

constexpr int soundsInFrame = 4;

std::vector<std::string> NamesIn(const std::filesystem::path& folder)
{
    std::vector<std::string> names;
    std::error_code missing;
    for (const auto& file : std::filesystem::directory_iterator(folder, missing))
        names.push_back(file.path().stem());
    return names;
}

void ReadNext(std::vector<std::filesystem::path>& paths)
{
    const std::filesystem::path path = std::move(paths.back());
    paths.pop_back();
    if (!std::filesystem::is_directory(path))
    {
        Engine::ReadFile(path);
        return;
    }
    for (const auto& entry : std::filesystem::directory_iterator(path))
        // Threads of their own read these, or a level needs one of them.
        if (const std::string name = entry.path().filename();
            name != "pictures" && name != "fonts" && name != "levels")
            paths.push_back(entry);
}

// For so long that no save has to wait.
void ReadSome(std::vector<std::filesystem::path>& paths)
{
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(10);
    while (!paths.empty() && std::chrono::steady_clock::now() < end)
        Engine::Guard([&] { ReadNext(paths); });
}

} // namespace

ReadAhead::ReadAhead(Engine::Assets& assets, Engine::Worker& worker, const std::filesystem::path& content)
    : _assets(assets)
    , _worker(worker)
    , _sounds(NamesIn(content / "sounds"))
    , _pets(NamesIn(content / "game/pets"))
{
    _tasks.Start(ReadFilesAsync(content));
}

// What the system has read once is there at once when a frame opens it, however slow the disk is.
Engine::Task<> ReadAhead::ReadFilesAsync(std::filesystem::path content)
{
    const auto paths = std::make_shared<std::vector<std::filesystem::path>>(1, std::move(content));
    while (!paths->empty())
        co_await _worker.RunAsync([=] { ReadSome(*paths); });
    _areFilesRead = true;
}

void ReadAhead::Tick()
{
    if (!_areFilesRead)
        return;
    if (_partsRead < std::size(parts))
        return ReadPart();
    for (int count = 0; count < soundsInFrame && !_sounds.empty(); ++count)
        ReadSound();
    if (!_sounds.empty() || _pets.empty())
        return;
    _kept.push_back(_assets.Load<Engine::Template>("game/pets/" + _pets.back()));
    _pets.pop_back();
}

void ReadAhead::ReadSound()
{
    const auto sound = _assets.Load<Engine::SoundClip>(_sounds.back());
    _sounds.pop_back();
    _kept.push_back(sound);
    if (sound->Packed)
        std::ignore = _worker.RunAsync([sound] { sound->Packed->Samples(); });
}

void ReadAhead::ReadPart()
{
    const Part& part = parts[_partsRead++];
    auto read = _assets.Load<Engine::Template>(part.Name);
    if (!part.IsWhole)
        return _parts.push_back(std::move(read));
    _kept.push_back(std::move(read));
    _parts.clear();
}

} // namespace Vorsk::Shared
