#include "scenes/ReadAhead.h"

#include "engine/base/Sound.h"
#include "engine/stage/Template.h"
#include "scenes/FilesAhead.h"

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

} // namespace

ReadAhead::ReadAhead(Engine::Assets& assets, Engine::Worker& worker, const std::filesystem::path& content)
    : _assets(assets)
    , _worker(worker)
    , _sounds(NamesIn(content / "sounds"))
    , _pets(NamesIn(content / "game/pets"))
{
    _tasks.Start(ReadFilesAsync(content));
}

// No frame has the time to wait for a slow disk.
Engine::Task<> ReadAhead::ReadFilesAsync(std::filesystem::path content)
{
    co_await _worker.RunAsync([] {}); // until the first frame, whose picture needs the disk for itself
    const FilesAhead files(std::move(content),
                           {"clips", "timelines", "home", "friends", "people", "audio", "missions", "events",
                            "plugins", "settings", "ui", "sounds", "game", "skeletons"});
    const std::shared_future<void> reading = files.Reading();
    using std::chrono::milliseconds;
    do // no save has to wait longer
        co_await _worker.RunAsync([=] { reading.wait_for(milliseconds(10)); });
    while (reading.wait_for(milliseconds(0)) != std::future_status::ready);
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
