#pragma once

#include "core/Random.h"
#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Skeleton.h"
#include "switcher/board/LevelData.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <memory>

namespace Vorsk::Shared
{

enum class PetAnimationTrigger : std::int32_t
{
    None = 0,
    Idle = 1,
    Walk = 2,
    Run = 3,
    WalkJump = 4,
    Scared = 5,
    Dizzy = 6,
    Sad = 7,
    Happy = 8,
    MetaIdle1 = 9,
    MetaIdle2 = 10,
    MetaIdle3 = 11,
    ThreatScare = 12,
    Cheer = 13,
    Flee = 14,
    MetaIdleBreaker1 = 15,
    MetaIdleBreaker2 = 16,
    MetaIdleBreaker3 = 17,
    MetaIdleBreaker4 = 18,
    MetaIdleBreaker5 = 19,
    MetaIdleBreaker6 = 20,
    MetaIdleBreaker7 = 21,
    InMoleHole = 22,
    Freezing = 23,
    Eat = 24
};
BOOST_DESCRIBE_ENUM(PetAnimationTrigger, None, Idle, Walk, Run, WalkJump, Scared, Dizzy, Sad, Happy,
                    MetaIdle1, MetaIdle2, MetaIdle3, ThreatScare, Cheer, Flee, MetaIdleBreaker1,
                    MetaIdleBreaker2, MetaIdleBreaker3, MetaIdleBreaker4, MetaIdleBreaker5, MetaIdleBreaker6,
                    MetaIdleBreaker7, InMoleHole, Freezing, Eat)

// What a pet does. Cats and dogs have the same animations.
class PetAnimator : public Engine::Component
{
public:
    Engine::Ref<Engine::Skeleton> Figure;

    // Pets that are lured rest happily, those to be saved anxiously.
    void Initialise(Switcher::ZandorModeType zandorModeType);
    // The breakers of the idle don't come alone.
    void SetTrigger(PetAnimationTrigger trigger);
    // One after the other, until something else is played.
    void TriggerRandomMetaIdle();
    // Jumps for joy, then idles on.
    void BeGladOnce();
    void SetSpeed(float speed) { Figure->TimeScale = speed; }
    // Stands still in what it does, or in the idle.
    void SetPose(PetAnimationTrigger trigger);

    void Construct(Core::RandomSource& random) { _random = &random; }

private:
    std::shared_ptr<Engine::TrackEntry> Play(const char* animation, bool loops);
    void GoOnIdling(const Engine::TrackEntry& after);

    Core::RandomSource* _random = nullptr;
    const char* _activeIdle = "HappyIdle";
    bool _idlesAtRandom = false;
    Engine::Connection _idled;
};
BOOST_DESCRIBE_STRUCT(PetAnimator, (), (Figure))

} // namespace Vorsk::Shared
