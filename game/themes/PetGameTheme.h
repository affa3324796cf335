#pragma once

#include "game/themes/Borrowed.h"
#include "game/themes/GameTheme.h"
#include "online/PlayerRecords.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Game
{

class PetBoardView;

// The scene of a rescue or lure level. Before play it shows the pet and its trouble from near, and after a
// win how the pet goes home; in between the trouble grows as the moves run out.
//
// Both stories are timelines. The tracks with the names below move the level's own boards, camera and pet;
// all others move the scenery.
class PetGameTheme : public GameTheme
{
public:
    static constexpr char SwitcherId[] = "SwitcherTrack";
    static constexpr char CameraMoveId[] = "CameraMoveTrack";
    static constexpr char CameraAnimationId[] = "CameraAnimationTrack";
    static constexpr char PetMoveId[] = "PetMoveTrack";
    static constexpr char PetAnimationId[] = "PetAnimationTrack";
    static constexpr char PetGridId[] = "PetGridTrack";
    static constexpr char PetCatSkeletonAnimationId[] = "PetCatSkeletonAnimationTrack";
    static constexpr char PetDogSkeletonAnimationId[] = "PetDogSkeletonAnimationTrack";

    static constexpr int StartDangerMove = 3; // so many moves are made before the trouble grows

    Engine::Asset<Engine::Timeline> _introAsset; // calls "PetOutOfFrame" when the pet is to be on its board
    Engine::Asset<Engine::Timeline> _outroAsset;
    Engine::Ref<Engine::TimelinePlayer> _playableDirector;
    Engine::Ref<Engine::Object> _resolutionHandle;    // the scenery, smaller on long screens
    Engine::Ref<Engine::Object> _petMoveTransform;    // carries the pet
    Engine::Ref<Engine::Object> _cameraMoveTransform; // carries the camera, on its first child
    Engine::Ref<Engine::Object> _petGridMoveTransform;
    Engine::Ref<Engine::Object> Nearest; // stands where the board comes, and sinks into the ground before
    Engine::Ref<Engine::Object>
        Landmark;             // rises behind the pet's way, if there is one; its origin is the foot
    float LandmarkHeight = 0; // smaller where the bar with the moves would cover it
    Engine::Vec3f CameraStart;
    bool PetIsThere = false; // before the story begins

    void Construct(PetBoardView& petBoard, Audio::IAudioService& audio)
    {
        _petBoard = &petBoard;
        _audioService = &audio;
    }

    void Initialise(SwitcherGridView& board, const ThemedLevel& level) override;
    Engine::Task<> OnGameStart() override;
    Engine::Task<> OnGameEnd() override;
    void Skip() override;
    void Leave() override;

    void OnCreate() override;
    void OnUpdate() override;

protected:
    virtual void SetupOutroTransforms();
    int MaxMoves() const { return _maxMoves; }
    SwitcherGridView& Board() const { return *_board; }

private:
    void AdaptToResolution();
    void FitLandmark(float aspect) const;
    void SetupIntroTransforms();
    void SetupBindings();
    Engine::Task<> PlayAsync(Engine::Asset<Engine::Timeline> story);
    bool IsIntro() const;
    void PetOutOfFrame();
    void ShowBoard();

    PetBoardView* _petBoard = nullptr;
    Audio::IAudioService* _audioService = nullptr;
    SwitcherGridView* _board = nullptr;
    Engine::Ref<Engine::Object> _pet;
    Borrowed _borrowedPet;
    Borrowed _borrowedCamera;
    Borrowed _borrowedPetBoard;
    Shared::Online::PetType _petType = Shared::Online::PetType::NotChosen;
    int _maxMoves = 0;
    Engine::Connection _petLeft;
};
BOOST_DESCRIBE_STRUCT(PetGameTheme, (GameTheme),
                      (_introAsset, _outroAsset, _playableDirector, _resolutionHandle, _petMoveTransform,
                       _cameraMoveTransform, _petGridMoveTransform, Nearest, Landmark, LandmarkHeight,
                       CameraStart, PetIsThere))

} // namespace Vorsk::Game
