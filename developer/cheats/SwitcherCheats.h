#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/stage/Ref.h"

namespace Engine
{
class Assets;
class Stage;
} // namespace Engine

namespace Vorsk::Game
{
class GameScreenView;
struct ISwitcherCheatHandle;
} // namespace Vorsk::Game

namespace Vorsk::Shared
{
class ILevelProgressionManager;
}

namespace Vorsk::Developer
{

class SwitcherCheatUIMenu;

// A press in the upper right corner of a level opens the cheats, and closes them.
class SwitcherCheats final : public Engine::IStartable, public Engine::ITickable
{
public:
    // The menu lies on the canvas of the level's bars.
    SwitcherCheats(Game::ISwitcherCheatHandle& cheatHandle, Engine::Assets& assets, Engine::Stage& stage,
                   Game::GameScreenView& canvas, const Shared::ILevelProgressionManager& progressionManager);

    void Start() override;
    void Tick() override;

private:
    // In pixels from the lower left corner.
    bool IsInUpperRightCorner(float x, float y) const;

    Game::ISwitcherCheatHandle& _cheatHandle;
    Engine::Assets& _assets;
    Engine::Stage& _stage;
    Game::GameScreenView& _canvas;
    const Shared::ILevelProgressionManager& _progressionManager;
    Engine::Ref<SwitcherCheatUIMenu> _cheatUIMenu;
};

} // namespace Vorsk::Developer
