/*
 * Plays the opening and closing stories of a pet level on one shared timeline player, lending it
 * the level's own camera, pet and pet board. Initialise fits the scenery to the screen and then
 * sets the opening scene; OnGameStart plays it and shows the board, while the story's own event
 * hands the pet back. OnGameEnd borrows the pet again, along with its board, for the closing
 * story. Whatever is borrowed has to be given back, so Leave stops the player and returns it all,
 * even from the middle of a story.
 */
#include "game/themes/PetGameTheme.h"

#include "core/Debug.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "engine/stage/motion/Skeleton.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/PlayerPetItemView.h"
#include "game/views/SwitcherGridView.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Game
{

namespace
{

using Engine::Keep;
using Shared::Online::PetType;

constexpr float introCameraSize = 2;
constexpr float belowScreen = -10;

} // namespace

void PetGameTheme::OnCreate()
{
    _petLeft = _playableDirector->On("PetOutOfFrame", [this] { PetOutOfFrame(); });
}

// A replay gets only the fitted scenery: camera, pet and board stay where they are. Without a
// target the type stays NotChosen, which the stories treat like a dog.
void PetGameTheme::Initialise(SwitcherGridView& board, const ThemedLevel& level)
{
    _board = &board;
    if (level.Target && level.Target->pet)
        _petType = level.Target->pet->type;
    _maxMoves = level.Config.Moves;
    _pet = _petBoard->GetPlayerPetView()->Owner();
    AdaptToResolution();
    if (level.IsReplay)
        return;
    SetupIntroTransforms();
    GameTheme::Initialise(board, level);
}

void PetGameTheme::AdaptToResolution()
{
    const Engine::Vec2f screen = Stage().Screen.Size;
    const float aspect = std::min(screen.x / screen.y, WidestBoardAspect);
    // Screens at least as wide as the widest board keep 1; one with three quarters of that aspect
    // gives 0.75. Both lines below multiply what is there, so a second call would shrink the
    // scenery again.
    const float size = aspect / WidestBoardAspect;
    _resolutionHandle->LocalScale = _resolutionHandle->LocalScale * size;
    _resolutionHandle->LocalPosition = _resolutionHandle->LocalPosition * size;
    if (Landmark)
        FitLandmark(aspect);
}

void PetGameTheme::FitLandmark(float aspect) const
{
    constexpr float barHeight = 0.26f; // in widths of the interface
    const Engine::Camera& camera = *_board->Camera;
    // Height in the world at which the bar ends. With an aspect of 0.5 and a camera size of 5 it
    // lies 5 * (1 - 0.26) = 3.7 above the camera. SetupIntroTransforms moves the camera and
    // changes its size, so the fitting has to come first.
    const float bar = camera.Owner().WorldPosition().y + camera.Size * (1 - 2 * aspect * barHeight);
    const float foot = Landmark->WorldPosition().y;
    const float height = Landmark->World().Direction({0, LandmarkHeight, 0}).y;
    Landmark->LocalScale = Landmark->LocalScale * std::clamp((bar - foot) / height, 0.0f, 1.0f);
}

// The camera and the pet are where the story begins, and the match-3 board waits out of sight.
void PetGameTheme::SetupIntroTransforms()
{
    Engine::Camera& camera = *_board->Camera;
    const Engine::Vec3f scenery = _resolutionHandle->LocalScale;
    Engine::Object& holder = *_cameraMoveTransform->Children().front();
    // Undoes the scale of the scenery for the camera: 0.8 there becomes 1.25 here.
    holder.LocalScale = {1 / scenery.x, 1 / scenery.y, 1 / scenery.z};
    _borrowedCamera.Take(camera.Owner(), holder, Keep::Local);
    camera.Size = introCameraSize;
    _cameraMoveTransform->LocalPosition = CameraStart;

    _borrowedPet.Take(*_pet, *_petMoveTransform, Keep::World);
    _pet->LocalPosition = {};
    _pet->SetActive(PetIsThere);
    _petBoard->GetPlayerPetView()->ToggleShadow(PetIsThere);
    _board->Owner().LocalPosition.y = belowScreen;
    if (Nearest)
        Nearest->SetActive(true);
}

void PetGameTheme::SetupBindings()
{
    Engine::TimelinePlayer& player = *_playableDirector;
    const bool isCat = _petType == PetType::Cat;
    for (const Engine::TimelineTrack& track : player.Timeline->Tracks)
        if (track.Name == SwitcherId)
            player.Bind(track.Name, _board->Owner());
        else if (track.Name == CameraMoveId)
            player.Bind(track.Name, *_cameraMoveTransform);
        else if (track.Name == CameraAnimationId)
            player.Bind(track.Name, _board->Camera->Owner());
        else if (track.Name == PetMoveId)
            player.Bind(track.Name, *_petMoveTransform);
        else if (track.Name == PetAnimationId)
            player.Bind(track.Name, *_pet);
        else if (track.Name == PetGridId)
            player.Bind(track.Name, *_petGridMoveTransform);
        else if (track.Name == PetCatSkeletonAnimationId || track.Name == PetDogSkeletonAnimationId)
        {
            player.Bind(track.Name, _pet->GetInTree<Engine::Skeleton>().Owner());
            // Both skeleton tracks drive the same skeleton, so the one for the other kind of pet
            // is muted.
            player.SetMuted(track.Name, isCat != (track.Name == PetCatSkeletonAnimationId));
        }
}

Engine::Task<> PetGameTheme::PlayAsync(Engine::Asset<Engine::Timeline> story)
{
    Engine::TimelinePlayer& player = *_playableDirector;
    player.Owner().SetActive(true);
    // Has to be set before SetupBindings, which walks its tracks; IsIntro compares it too.
    player.Timeline = story;
    SetupBindings();
    _pet->SetActive(true);
    co_await player.PlayAndWaitAsync(std::move(story));
    player.Owner().SetActive(false);
}

Engine::Task<> PetGameTheme::OnGameStart()
{
    co_await PlayAsync(_introAsset);
    ShowBoard();
}

void PetGameTheme::ShowBoard()
{
    _borrowedCamera.GiveBack();
    _board->Camera->Size = _board->CameraSize();
    _board->Owner().LocalPosition = {};
}

void PetGameTheme::PetOutOfFrame()
{
    PlayerPetItemView& view = *_petBoard->GetPlayerPetView();
    _borrowedPet.GiveBack();
    view.Reset();
    view.ToggleShadow(true);
    if (Nearest)
        Engine::ScaleYTo(*Nearest, 0, 0.3f);
}

bool PetGameTheme::IsIntro() const
{
    // Both stories share the player, so playing alone doesn't tell which one it is.
    return _playableDirector->IsPlaying() && _playableDirector->Timeline == _introAsset;
}

void PetGameTheme::Skip()
{
    // The pet is brought to its board here, so this doesn't depend on the jump to the end.
    if (IsIntro())
        PetOutOfFrame();
    _playableDirector->SetTime(_playableDirector->Duration());
    Debug::LogWarning("Skipped");
}

void PetGameTheme::OnUpdate()
{
    if (IsIntro() && Stage().Input.WentDown())
        Skip();
}

Engine::Task<> PetGameTheme::OnGameEnd()
{
    _audioService->PlayEvent(_petType == PetType::Cat ? Audio::AudioEvents::PetGameOutroCat
                                                      : Audio::AudioEvents::PetGameOutroDog);
    SetupOutroTransforms();
    co_await PlayAsync(_outroAsset);
    // Only the pet board goes back now; the pet stays borrowed, and hidden, until Leave.
    _pet->SetActive(false);
    _borrowedPetBoard.GiveBack();
}

void PetGameTheme::SetupOutroTransforms()
{
    _borrowedPet.Take(*_pet, *_petMoveTransform, Keep::World);
    _borrowedPetBoard.Take(*_petBoard->PetTransform, *_petGridMoveTransform, Keep::World);
}

void PetGameTheme::Leave()
{
    _playableDirector->Stop();
    _borrowedPet.GiveBack();
    _borrowedPetBoard.GiveBack();
    ShowBoard();
}

} // namespace Vorsk::Game
