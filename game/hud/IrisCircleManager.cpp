/*
 * Moves camera, board and iris together when a pet level fails, and back again. CloseAsync stores
 * where board and camera stand, lets the board sink, and brings the camera to the pet while the
 * iris clip plays. OpenAsync returns to the stored places and hides the iris. An active iris is
 * the sign that there is something to open.
 */
#include "game/hud/IrisCircleManager.h"

#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/stage/motion/Clip.h"
#include "game/hud/GameScreenView.h"
#include "game/views/PetSimulation.h"
#include "game/views/SwitcherGridView.h"
#include "people/pets/PetAnimator.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <chrono>
#include <cmath>
#include <utility>

namespace Vorsk::Game
{

using namespace std::chrono_literals;
using Shared::PetAnimationTrigger;

namespace
{

constexpr float moveSeconds = 0.5f;
constexpr float boardSinks = 5;
constexpr float sizeAtPet = 2; // half the height that the camera sees
constexpr Engine::Vec2f besidePet{0.1f, 0.15f};

} // namespace

Shared::PetAnimator* IrisCircleManager::FindPet() const
{
    Engine::Object* petBoard = _gridView->Owner().FindPath("../PetBoard");
    return petBoard ? petBoard->FindInTree<Shared::PetAnimator>() : nullptr;
}

bool IrisCircleManager::IsPetHeld() const
{
    auto* simulation = FindPetSimulation(_gridView->Simulation());
    return simulation && simulation->GetPlayerPetManager().GetStuckTrigger();
}

// The screen may change its shape on the way.
void IrisCircleManager::MoveCameraTo(Engine::Vec2f place, std::function<float()> size) const
{
    Engine::Camera& camera = *_gridView->Camera;
    Engine::MoveWorldXTo(camera.Owner(), place.x, moveSeconds);
    Engine::MoveWorldYTo(camera.Owner(), place.y, moveSeconds);
    // The start size is taken once, but the goal is asked for at each step. Halfway from 6 to 2
    // the size is 4; should the goal change to 3 by then, it is 4.5.
    Engine::Tweens::Of(camera).Add(camera, moveSeconds,
                                   [&camera, start = camera.Size, size = std::move(size)](float progress)
                                   { camera.Size = std::lerp(start, size(), progress); });
}

Engine::Task<> IrisCircleManager::CloseAsync(bool lure)
{
    Shared::PetAnimator* pet = FindPet();
    // Without a pet nothing has been moved or hidden yet, so there is nothing to undo.
    if (!pet)
        co_return;
    _hud->ToggleTopBarMask(false);
    Engine::Object& board = *_gridView->SwitcherTransform;
    // Stored before the moves begin, since OpenAsync goes back to exactly these places. A second
    // close before an open would store the sunken board.
    _cachedSwitcherPosition = board.WorldPosition();
    _cachedCameraPosition = _gridView->Camera->Owner().WorldPosition();
    Engine::MoveWorldYTo(board, _cachedSwitcherPosition.y - boardSinks, moveSeconds)
        .Ease(Engine::Ease::InQuad);
    if (!IsPetHeld())
        pet->SetTrigger(PetAnimationTrigger::Sad);

    const Engine::Vec3f place = pet->Owner().WorldPosition();
    // The middle lies a little above the pet and to one side: for a pet at x = 1 it is 0.9 in a
    // lure and 1.1 otherwise.
    const Engine::Vec2f middle{place.x + (lure ? -besidePet.x : besidePet.x), place.y + besidePet.y};
    // Made at the first close and kept; later ones move it and switch it on again.
    if (!_iris)
        _iris = Stage().Instantiate(_assets->Get<Engine::Template>(Iris.Path), *_gridView->Owner().Parent());
    _iris->SetWorldPosition({middle.x, middle.y, 0});
    _iris->SetActive(true);
    _iris->Get<Engine::ClipPlayer>().Play("IrisCircleAnimation");
    MoveCameraTo(middle, [] { return sizeAtPet; });
    co_await Clock().DelayAsync(2000ms);
}

Engine::Task<> IrisCircleManager::OpenAsync(bool stillFailed)
{
    if (!_iris || !_iris->IsActive())
        co_return;
    // The size is passed as a call, so the camera ends at what the grid view wants then, not at
    // what it wanted before the close.
    MoveCameraTo({_cachedCameraPosition.x, _cachedCameraPosition.y},
                 [this] { return _gridView->CameraSize(); });
    Engine::MoveWorldTo(*_gridView->SwitcherTransform, _cachedSwitcherPosition, moveSeconds);
    _iris->Get<Engine::ClipPlayer>().Play("ReverseIrisCircleAnimation");
    if (Shared::PetAnimator* pet = FindPet(); pet && !stillFailed && !IsPetHeld())
        pet->BeGladOnce();
    co_await Clock().DelayAsync(400ms);
    _iris->SetActive(false);
    _hud->ToggleTopBarMask(true);
}

} // namespace Vorsk::Game
