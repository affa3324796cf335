/*
 * Plays the timelines of arriving and leaving pets, each opened by a haptic. Play starts a
 * timeline and answers its length, and the coroutines wait that out on the clock. An arrival then
 * passes the pet on to its animator.
 */
#include "people/pets/PetSequencer.h"

#include "engine/base/Errors.h"

#include <algorithm>

namespace Vorsk::Shared
{

using Online::PetType;

// An unknown name throws before the director is touched.
float PetSequencer::Play(const std::string& timeline)
{
    const auto found =
        std::ranges::find_if(Timelines, [&timeline](const Engine::Asset<Engine::Timeline>& each)
                             { return each->Name == timeline; });
    if (found == Timelines.end())
        throw Engine::InvalidOperationError("The pet has no \"" + timeline + "\".");
    Director->Play(*found);
    return (*found)->Seconds;
}

Engine::Task<> PetSequencer::ComeAsync(PetType type)
{
    _haptics->MediumHaptic();
    // Play runs while the argument is worked out, so the timeline has started before the wait
    // begins. The idling waits for its end so that the two don't overlap.
    co_await Clock().DelayAsync(
        Engine::FrameClock::Seconds(Play(type == PetType::Cat ? CatSavedName : DogSavedName)));
    Animator->TriggerRandomMetaIdle();
}

Engine::Task<> PetSequencer::LeaveAsync(PetType type, std::function<void()> callback)
{
    _haptics->LightHaptic();
    const float seconds = Play(type == PetType::Cat ? CatLeaveName : DogLeaveName);
    // The moment of the callback, counted from the start of the timeline. Without a callback the
    // wait is the same.
    co_await Clock().DelayAsync(Engine::FrameClock::Seconds(type == PetType::Cat ? 1.2f : 1.5f));
    if (callback)
        callback();
    co_await Clock().DelayAsync(Engine::FrameClock::Seconds(seconds - 1.5f));
}

} // namespace Vorsk::Shared
