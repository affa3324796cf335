#pragma once

#include "core/VorskHaptics.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Timeline.h"
#include "online/PlayerRecords.h"
#include "people/pets/PetAnimator.h"

#include <boost/describe/class.hpp>

#include <functional>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

// How a pet comes back to its yard, and how a guest leaves it.
class PetSequencer : public Engine::Component
{
public:
    Engine::Ref<Engine::TimelinePlayer> Director;
    std::vector<Engine::Asset<Engine::Timeline>> Timelines; // found by their names
    Engine::Ref<PetAnimator> Animator;
    std::string CatSavedName = "PetSavedHomescreenTimeline";
    std::string DogSavedName = "DogSavedHomescreenTimeline";
    std::string CatLeaveName = "GuestPetLeaveTimeline";
    std::string DogLeaveName = "GuestDogLeaveTimeline";

    Engine::Task<> PlaySavedSequence(Online::PetType type) { return Run(ComeAsync(type)); }
    // Calls back, when there is something to call, as the pet turns to go.
    Engine::Task<> PlayLeaveSequence(Online::PetType type, std::function<void()> callback)
    {
        return Run(LeaveAsync(type, std::move(callback)));
    }
    void StopDirector() { Director->Stop(); }

    void Construct(Core::VorskHaptics& haptics) { _haptics = &haptics; }

private:
    Engine::Task<> ComeAsync(Online::PetType type);
    Engine::Task<> LeaveAsync(Online::PetType type, std::function<void()> callback);
    // Answers how long it takes.
    float Play(const std::string& timeline);

    Core::VorskHaptics* _haptics = nullptr;
};
BOOST_DESCRIBE_STRUCT(PetSequencer, (),
                      (Director, Timelines, Animator, CatSavedName, DogSavedName, CatLeaveName, DogLeaveName))

} // namespace Vorsk::Shared
