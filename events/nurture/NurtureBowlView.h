#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Skeleton.h"
#include "engine/stage/motion/Timeline.h"
#include "online/PlayerRecords.h"
#include "people/pets/PetView.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <string>

namespace Vorsk::Shared
{

// The bowl in the yard, with the guest that eats from it: home/NurtureBowl. One timeline holds all that it
// does: for one to three portions that they come, wait or are eaten, and for none that the bowl comes or
// stands there.
class NurtureBowlView : public Engine::Component
{
public:
    Engine::Ref<Engine::TimelinePlayer> playableDirector;
    Engine::Ref<PetView> dogView;
    Engine::Ref<PetView> catView;
    Engine::Ref<Engine::Skeleton> bowlSkeletonAnimation;

    // Whose pet was touched.
    Engine::Event<std::int64_t, PetView&> OnPetClicked;

    // From one number of portions to the other, once it is played.
    void SetupNurture(const Online::UserProfile& owner, int previousFoodAmount, int foodAmount);
    // If it is his pet that eats.
    void Dress(const Online::UserProfile& owner);
    void SetupBowlVisuals(Online::PetType type);
    // Ends when it has been seen, or the player skips it. Then it goes on by itself.
    Engine::Task<> PlayNurture(Engine::Completion<>* skip);
    Engine::Task<> TriggerBowIntro();
    // Nobody eats.
    void SetZeroState(bool showIntro);
    bool IsZeroState() const { return _portions == 0; }
    void Hide() { Owner().SetActive(false); }

    // The guest at the bowl, also when it has just finished.
    PetView& Guest() const { return _petType == Online::PetType::Dog ? *dogView : *catView; }
    void HideGuest() { Guest().Owner().SetActive(false); }

    void OnCreate() override;

private:
    void Select(int portions, const std::string& clip);
    void ResetLoop();

    std::int64_t _owner = -1;
    Online::PetType _petType = Online::PetType::Cat;
    int _portions = 0;
    // In the clip that plays, between its first and its last signal. Without a way back it is over.
    float _startLoopTime = 0;
    float _endLoopTime = 0;
    Engine::Connection _loopEnds;
    Engine::Connection _petClicked;
};
BOOST_DESCRIBE_STRUCT(NurtureBowlView, (), (playableDirector, dogView, catView, bowlSkeletonAnimation))

} // namespace Vorsk::Shared
