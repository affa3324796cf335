/*
 * Creates the cheat menu hidden on the level's canvas and toggles it by a press in a corner. Start
 * makes and fills the menu once; Tick then looks at the pointer in each frame.
 */
#include "developer/cheats/SwitcherCheats.h"

#include "developer/cheats/SwitcherCheatUIMenu.h"
#include "engine/stage/Stage.h"
#include "game/hud/GameScreenView.h"
#include "levels/ILevelProgressionManager.h"

namespace Vorsk::Developer
{

namespace
{

constexpr float cornerSize = 200;

} // namespace

SwitcherCheats::SwitcherCheats(Game::ISwitcherCheatHandle& cheatHandle, Engine::Assets& assets,
                               Engine::Stage& stage, Game::GameScreenView& canvas,
                               const Shared::ILevelProgressionManager& progressionManager)
    : _cheatHandle(cheatHandle)
    , _assets(assets)
    , _stage(stage)
    , _canvas(canvas)
    , _progressionManager(progressionManager)
{
}

void SwitcherCheats::Start()
{
    Engine::Object& menu =
        _stage.Instantiate(_assets.Get<Engine::Template>("developer/Cheats"), _canvas.Owner());
    menu.SetActive(false);
    _cheatUIMenu = menu.Get<SwitcherCheatUIMenu>();
    // Connects the buttons while the menu is still hidden, so they are ready when it first opens.
    _cheatUIMenu->StartSetup(_cheatHandle);
    _cheatUIMenu->SetLevelNumber(_progressionManager.CurrentLevel());
}

void SwitcherCheats::Tick()
{
    const Engine::Touch* pointer = _stage.Input.Find(0);
    // Only the beginning of a press counts, so holding the finger down doesn't toggle the menu in
    // every frame. Before Start there is no menu, and presses do nothing.
    if (_cheatUIMenu && pointer && pointer->Phase == Engine::TouchPhase::Began &&
        IsInUpperRightCorner(pointer->Position.x, pointer->Position.y))
        _cheatUIMenu->Toggle();
}

bool SwitcherCheats::IsInUpperRightCorner(float x, float y) const
{
    const Engine::Vec2f screen = _stage.Screen.Size;
    // On a screen of 1920 by 1080 this holds from x = 1720 and y = 880 upwards, edges included.
    return screen.y - y <= cornerSize && screen.x - x <= cornerSize;
}

} // namespace Vorsk::Developer
