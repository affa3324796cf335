#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/Sound.h"
#include "engine/base/TaskScope.h"
#include "engine/base/Worker.h"
#include "engine/stage/Assets.h"

#include <cstddef>
#include <filesystem>
#include <memory>
#include <string>
#include <typeindex>
#include <utility>
#include <vector>

namespace Vorsk::Shared
{

// What scenes are built from and sound like is read before it is needed, a little with each frame, and kept:
// so no change of scene stutters, and no blast that is heard for the first time.
class ReadAhead final : public Engine::ITickable
{
public:
    ReadAhead(Engine::Assets& assets, Engine::Worker& worker, const std::filesystem::path& content);

    void Tick() override;

private:
    void ReadPart();

    Engine::Assets& _assets;
    Engine::Worker& _worker;
    std::size_t _partsRead = 0;
    std::vector<std::pair<std::type_index, std::string>> _small; // that are still to be read
    std::vector<std::shared_ptr<const void>> _parts;             // until their scene is there
    std::vector<std::shared_ptr<const void>> _kept;
    std::vector<Engine::Asset<Engine::SoundClip>> _packed; // sounds
    Engine::TaskScope _unpacking;
};

} // namespace Vorsk::Shared
