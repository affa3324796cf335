#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/stage/Assets.h"

#include <vector>

namespace Engine
{
class Template;
}

namespace Vorsk::World
{

// Home is large. It is read before it is needed, a part with each frame, and kept: so no way home stutters.
class HomeReader final : public Engine::ITickable
{
public:
    explicit HomeReader(Engine::Assets& assets)
        : _assets(assets)
    {
    }

    void Tick() override;

private:
    Engine::Assets& _assets;
    std::vector<Engine::Asset<Engine::Template>> _parts; // until the whole is there
    Engine::Asset<Engine::Template> _home;
};

} // namespace Vorsk::World
