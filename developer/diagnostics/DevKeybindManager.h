#pragma once

#include "engine/base/EntryPoints.h"

namespace Engine
{
class Stage;
}

namespace Vorsk::Developer
{

// The comma slows the game down and the full stop speeds it up, unless they are typed.
class DevKeybindManager final : public Engine::ITickable
{
public:
    static constexpr float MinTimeScale = 0;
    static constexpr float MaxTimeScale = 1.8f;
    static constexpr float TimeScaleStep = 0.2f;

    explicit DevKeybindManager(Engine::Stage& stage)
        : _stage(stage)
    {
    }

    void Tick() override;

private:
    Engine::Stage& _stage;
};

} // namespace Vorsk::Developer
