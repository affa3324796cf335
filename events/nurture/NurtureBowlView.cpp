/*
 * Drives the bowl and its guest by muting all but one clip of a single timeline. SetupNurture
 * picks the pet and the clip, Select sets the mutes and reads the loop times from the clip's
 * signals, and PlayNurture starts it. When the timeline reports ResetLoop, the clip either jumps
 * back to its first signal or gives way to the next resting state.
 */
#include "events/nurture/NurtureBowlView.h"

#include "engine/base/Errors.h"
#include "people/UserProfileExtensions.h"
#include "people/pets/PetClick.h"

#include <array>

namespace Vorsk::Shared
{

using Online::PetType;

namespace
{

// Has to match the names of the timeline's root tracks: 2 gives "Nurture 2", and 0 is the bowl
// without food.
std::string RootOf(int portions)
{
    return "Nurture " + std::to_string(portions);
}

} // namespace

void NurtureBowlView::OnCreate()
{
    _loopEnds = playableDirector->On("ResetLoop", [this] { ResetLoop(); });
    SetZeroState(false);
}

void NurtureBowlView::Select(int portions, const std::string& clip)
{
    playableDirector->Stop();
    _portions = portions;
    for (const Engine::TimelineTrack& root : playableDirector->Timeline->Tracks)
    {
        const bool isChosen = root.Name == RootOf(portions);
        playableDirector->SetMuted(root.Name, !isChosen);
        for (const Engine::TimelineTrack& each : root.Tracks)
        {
            const std::string path = root.Name + "/" + each.Name;
            // Clips in the other roots are muted by their names too, but their root is muted
            // anyway.
            playableDirector->SetMuted(path, each.Name != clip);
            if (!isChosen || each.Name != clip)
                continue;
            for (const Engine::TimelineTrack& track : each.Tracks)
                if (track.Kind == Engine::TrackKind::Signal)
                {
                    // First and last signal bound the loop. With a single signal both times are
                    // equal, which ResetLoop takes as a clip that does not repeat. The track needs
                    // at least one part.
                    _startLoopTime = track.Parts.front().Start;
                    _endLoopTime = track.Parts.back().Start;
                }
                else if (track.Name == "Dog" || track.Name == "Cat")
                    playableDirector->SetMuted(path + "/" + track.Name,
                                               (track.Name == "Dog") != (_petType == PetType::Dog));
        }
    }
}

void NurtureBowlView::SetZeroState(bool showIntro)
{
    Select(0, showIntro ? "Bowl Intro" : "Only Bowl");
}

void NurtureBowlView::SetupNurture(const Online::UserProfile& owner, int previousFoodAmount, int foodAmount)
{
    // Eating plays from the fuller bowl. From 3 to 2 picks "Nurture Empty" for 3 portions, from 1
    // to 2 "Nurture Fill" for 2, and from 2 to 2 "Nurture Hold". From 0 to 0 throws.
    const bool isEaten = foodAmount < previousFoodAmount;
    const int portions = isEaten ? previousFoodAmount : foodAmount;
    if (portions < 1 || portions > 3)
        throw Engine::ArgumentOutOfRangeError("foodAmount", "The bowl holds one to three portions.");
    Owner().SetActive(true);
    // Owner and pet type come first: Dress compares the owner, Guest picks the view by type, and
    // Select mutes the other pet's track.
    _owner = owner.id;
    _petType = PetTypeOf(owner);
    dogView->Owner().SetActive(_petType == PetType::Dog);
    catView->Owner().SetActive(_petType != PetType::Dog);
    Dress(owner);
    // Replaces the connection to the previous guest. The id is captured by value, as owner is just
    // a reference.
    _petClicked = Guest().Owner().Get<PetClick>().PetClicked.Connect([this, id = owner.id](PetType)
                                                                     { OnPetClicked.Raise(id, Guest()); });
    SetupBowlVisuals(_petType);
    Select(portions, isEaten                           ? "Nurture Empty"
                     : foodAmount > previousFoodAmount ? "Nurture Fill"
                                                       : "Nurture Hold");
}

void NurtureBowlView::Dress(const Online::UserProfile& owner)
{
    // Lets a caller pass any changed profile; one that is not the current guest's has no effect.
    if (owner.id != _owner)
        return;
    const Online::PlayerPet pet = owner.pet.value_or(Online::PlayerPet{});
    Guest().PetColorPattern().SetColorAndPattern(pet.colorId, pet.patternId);
}

void NurtureBowlView::SetupBowlVisuals(PetType type)
{
    const std::string skin = type == PetType::Dog ? "DogFood" : "CatFood";
    bowlSkeletonAnimation->SetSkins({&skin, 1});
    bowlSkeletonAnimation->Owner().SetActive(true);
}

Engine::Task<> NurtureBowlView::PlayNurture(Engine::Completion<>* skip)
{
    Owner().SetActive(true);
    playableDirector->Play();
    // The time up to the first signal counts as seen. A null skip means waiting it out. Leaving
    // early does not stop the timeline.
    const auto end = Clock().Now() + Engine::FrameClock::Seconds(_startLoopTime);
    while (Clock().Now() < end && !(skip && skip->IsDone()))
        co_await Clock().NextFrame();
}

Engine::Task<> NurtureBowlView::TriggerBowIntro()
{
    Owner().SetActive(true);
    SetZeroState(true);
    playableDirector->Play();
    // Waits for the last signal, whose time SetZeroState has just read from the intro clip.
    co_await Clock().DelayAsync(Engine::FrameClock::Seconds(_endLoopTime));
}

void NurtureBowlView::ResetLoop()
{
    // No way back, so the clip is over. After eating from 3 portions the bowl holds 2; after the
    // last one it is empty.
    if (_endLoopTime <= _startLoopTime)
    {
        if (_portions <= 1)
            SetZeroState(false);
        else
            Select(_portions - 1, "Nurture Hold");
    }
    // Select may have replaced the loop times, so this starts the new clip at its own first
    // signal.
    playableDirector->SetTime(_startLoopTime);
    playableDirector->Play();
}

} // namespace Vorsk::Shared
