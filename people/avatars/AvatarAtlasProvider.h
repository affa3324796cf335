#pragma once

#include "core/storage/PureJsonDataStore.h"
#include "engine/base/FrameClock.h"
#include "engine/base/TaskScope.h"
#include "engine/base/Worker.h"
#include "engine/stage/Texture.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <filesystem>
#include <memory>
#include <vector>

namespace Vorsk::Shared
{

// Whose picture lies in which slot of the atlas.
struct AvatarAtlas
{
    std::int32_t nextIndex = 0; // to use again once all slots are taken
    std::vector<std::int64_t> entries;
};
BOOST_DESCRIBE_STRUCT(AvatarAtlas, (), (nextIndex, entries))

// One large picture with room for many avatars, kept between two runs, so that each need be drawn only once:
// take a slot, draw the avatar there, save.
// Nothing in the game uses this.
class AvatarAtlasProvider
{
public:
    static constexpr int AtlasSize = 2048;
    static constexpr int MaxAtlasAvatars = 64;

    // The clock also runs while the game's time stands still.
    AvatarAtlasProvider(IPureJsonDataStore<AvatarAtlas>& indexStore, Engine::Worker& worker,
                        Engine::FrameClock& clock);

    // Reads what the last run has left, once. An index without its picture is worth nothing.
    Engine::Task<> LoadAsync();

    // A slot for this player; when all are taken, the one that was given away longest ago.
    int NextIndex(std::int64_t userId);

    // Soon, with all that changes until then.
    void SaveAtlas();
    // Forgets whose pictures these are.
    void DeleteAtlas();

    // None before it is loaded.
    std::shared_ptr<Engine::Texture> Atlas;
    AvatarAtlas Metadata;

private:
    Engine::Task<> WriteAsync();

    IPureJsonDataStore<AvatarAtlas>& _indexStore;
    Engine::Worker& _worker;
    Engine::FrameClock& _clock;
    std::filesystem::path _path;
    bool _isLoaded = false;
    bool _isWritePending = false;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
