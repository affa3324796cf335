#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/TaskScope.h"
#include "engine/base/Worker.h"
#include "engine/stage/Assets.h"

#include <cstddef>
#include <filesystem>
#include <memory>
#include <string>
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
    Engine::Task<> ReadFilesAsync(std::filesystem::path content);
    void ReadPart();
    void ReadSound();

    Engine::Assets& _assets;
    Engine::Worker& _worker;
    bool _areFilesRead = false;
    std::size_t _partsRead = 0;
    std::vector<std::string> _sounds; // that are still to be read
    std::vector<std::string> _pets;
    std::vector<std::shared_ptr<const void>> _parts; // until the whole is there
    std::vector<std::shared_ptr<const void>> _kept;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
