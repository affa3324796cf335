#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"

#include <boost/describe/class.hpp>

#include <deque>
#include <string>

namespace Engine
{
class Skeleton;
}

namespace Vorsk::Switcher
{
class ParkActorPetItem;
}

namespace Vorsk::Game
{

enum class ParkActorStates
{
    Idle,
    Appear,
    Disappear,
    Move,
    Throw,
    Turn,
    LoadCoco,
    RetractCoco
};

// Plays what the actor does strictly one after the other: much of it happens in the same tick. In between the
// actor idles.
class ParkActorAnimator : public Engine::Component
{
public:
    Engine::Ref<Engine::Skeleton> View;

    void Initialize(const Switcher::ParkActorPetItem& item);
    void QueueAnimation(ParkActorStates state, bool isLeft);
    // In place of all that waits.
    Engine::Task<> PlayLastAsync(ParkActorStates state, bool isLeft);

private:
    struct Wish
    {
        ParkActorStates State;
        bool IsLeft;
    };

    Engine::Task<> PlayQueueAsync();
    std::string NameOf(Wish wish) const;

    const Switcher::ParkActorPetItem* _item = nullptr;
    std::deque<Wish> _queuedAnimations; // the first one plays
};
BOOST_DESCRIBE_STRUCT(ParkActorAnimator, (), (View))

} // namespace Vorsk::Game
