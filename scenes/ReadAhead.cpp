#include "scenes/ReadAhead.h"

#include "engine/base/Guard.h"
#include "engine/stage/Template.h"

#include <iterator>
#include <system_error>

namespace Vorsk::Shared
{

namespace
{

struct Part
{
    const char* Name;
    bool IsScene = false; // of the parts before it
};
// Each fills a frame.
constexpr Part parts[] = {{"home/Yard"},           {"home/YardWithScenes"}, {"home/HomePage"},
                          {"friends/FriendsPage"}, {"friends/RevengePage"}, {"friends/Screen"},
                          {"home/Screens"},        {"home/EffectPlayer"},   {"home/World", true},
                          {"game/hud/GameScreen"}, {"game/PetBoard"},       {"game/tutorial/Tutorial"},
                          {"game/Game", true}};

constexpr int smallInFrame = 4;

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
{
    for (const std::string& pet : NamesIn(content / "game/pets"))
        _small.emplace_back(typeid(Engine::Template), "game/pets/" + pet);
    for (const std::string& sound : NamesIn(content / "sounds"))
        _small.emplace_back(typeid(Engine::SoundClip), sound);
}

void ReadAhead::Tick()
{
    if (_partsRead < std::size(parts))
        return ReadPart();
    for (int count = 0; count < smallInFrame && !_small.empty(); ++count)
    {
        const auto [type, path] = std::move(_small.back());
        _small.pop_back();
        Engine::Guard(
            [&]
            {
                _kept.push_back(_assets.Find(type, path));
                if (type == typeid(Engine::SoundClip))
                    _packed.push_back(std::static_pointer_cast<const Engine::SoundClip>(_kept.back()));
            });
    }
    if (_packed.empty() || !_unpacking.IsEmpty()) // one at a time: others need the worker too
        return;
    _unpacking.Start(_worker.RunAsync([sound = std::move(_packed.back())] { sound->Packed->Samples(); }));
    _packed.pop_back();
}

void ReadAhead::ReadPart()
{
    const Part& part = parts[_partsRead++];
    auto read = _assets.Load<Engine::Template>(part.Name);
    if (!part.IsScene)
        return _parts.push_back(std::move(read));
    _kept.push_back(std::move(read));
    _parts.clear();
}

} // namespace Vorsk::Shared
