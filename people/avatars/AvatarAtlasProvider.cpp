#include "people/avatars/AvatarAtlasProvider.h"

#include "core/Debug.h"
#include "engine/base/Files.h"

#include <algorithm>
#include <chrono>
#include <exception>
#include <optional>
#include <utility>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

namespace
{

std::shared_ptr<Engine::Texture> MakeAtlas()
{
    return std::make_shared<Engine::Texture>(AvatarAtlasProvider::AtlasSize, AvatarAtlasProvider::AtlasSize);
}

// None when there is no picture, or a damaged one.
std::shared_ptr<Engine::Texture> ReadAtlas(const std::filesystem::path& path)
{
    try
    {
        const std::optional<std::string> bytes = Engine::ReadFile(path);
        auto atlas = bytes ? Engine::Texture::FromPng(*bytes) : nullptr;
        const bool isWhole = atlas && atlas->Width() == AvatarAtlasProvider::AtlasSize &&
                             atlas->Height() == AvatarAtlasProvider::AtlasSize;
        return isWhole ? atlas : nullptr;
    }
    catch (const std::exception&)
    {
        Debug::LogWarning("The picture of avatars can't be read: " +
                          Engine::Describe(std::current_exception()));
        return nullptr;
    }
}

} // namespace

AvatarAtlasProvider::AvatarAtlasProvider(IPureJsonDataStore<AvatarAtlas>& indexStore, Engine::Worker& worker,
                                         Engine::FrameClock& clock)
    : _indexStore(indexStore)
    , _worker(worker)
    , _clock(clock)
    , _path(Engine::UserDataFolder() / "avatar_atlas.png")
{
}

Engine::Task<> AvatarAtlasProvider::LoadAsync()
{
    if (std::exchange(_isLoaded, true))
        co_return;
    Metadata = _indexStore.Load();
    const auto saved = std::make_shared<std::shared_ptr<Engine::Texture>>();
    co_await _worker.RunAsync([saved, path = _path] { *saved = ReadAtlas(path); });
    Atlas = *saved ? *saved : MakeAtlas();
    if (!*saved)
        DeleteAtlas();
}

int AvatarAtlasProvider::NextIndex(std::int64_t userId)
{
    if (Metadata.entries.size() < MaxAtlasAvatars)
    {
        Metadata.entries.push_back(userId);
        return static_cast<int>(Metadata.entries.size()) - 1;
    }
    const int next = Metadata.nextIndex;
    const int slot = next >= 0 && next < MaxAtlasAvatars ? next : 0;
    Metadata.entries[static_cast<std::size_t>(slot)] = userId;
    Metadata.nextIndex = slot + 1;
    return slot;
}

void AvatarAtlasProvider::SaveAtlas()
{
    if (!std::exchange(_isWritePending, true))
        _tasks.Start(WriteAsync());
}

Engine::Task<> AvatarAtlasProvider::WriteAsync()
{
    co_await _clock.DelayAsync(256ms);
    _isWritePending = false; // what changes from here on is written anew
    const auto copy = MakeAtlas();
    std::ranges::copy(Atlas->Pixels(), copy->Change().begin());
    const AvatarAtlas index = Metadata;
    try
    {
        co_await _worker.RunAsync([path = _path, copy] { Engine::WriteFileSafely(path, copy->ToPng()); });
        _tasks.Start(_indexStore.Save(index));
    }
    catch (const std::exception&)
    {
        Debug::LogError("The picture of avatars can't be stored: " +
                        Engine::Describe(std::current_exception()));
    }
}

void AvatarAtlasProvider::DeleteAtlas()
{
    Metadata = {};
    _tasks.Start(_indexStore.Save(Metadata));
}

} // namespace Vorsk::Shared
