#include "game/petviews/ParkActorAnimator.h"

#include "engine/base/Record.h"
#include "engine/stage/motion/Skeleton.h"
#include "switcher/petboard/ParkActorPetItem.h"

#include <boost/describe/enum.hpp>

namespace Vorsk::Game
{

BOOST_DESCRIBE_ENUM(ParkActorStates, Idle, Appear, Disappear, Move, Throw, Turn, LoadCoco, RetractCoco)

void ParkActorAnimator::Initialize(const Switcher::ParkActorPetItem& item)
{
    _item = &item;
    View->Play(
        NameOf({ParkActorStates::Idle, item.Direction == Switcher::ParkActorPetItem::Directions::Left}),
        true);
}

// It holds a nut from the turn in which it takes it out until it has thrown it.
std::string ParkActorAnimator::NameOf(Wish wish) const
{
    constexpr int turnsToNut = 2;
    const bool hasEmptyHands = wish.State == ParkActorStates::Idle && _item->MovesCounter < turnsToNut;
    return std::string(Engine::EnumName(wish.State)) + (hasEmptyHands ? "NoCoco" : "") +
           (wish.IsLeft ? "Left" : "Right");
}

void ParkActorAnimator::QueueAnimation(ParkActorStates state, bool isLeft)
{
    _queuedAnimations.push_back({state, isLeft});
    if (_queuedAnimations.size() == 1)
        Start(PlayQueueAsync());
}

Engine::Task<> ParkActorAnimator::PlayQueueAsync()
{
    bool isLeft = false;
    while (!_queuedAnimations.empty())
    {
        isLeft = _queuedAnimations.front().IsLeft;
        co_await View->PlayAndWaitAsync(NameOf(_queuedAnimations.front()));
        _queuedAnimations.pop_front();
    }
    View->Play(NameOf({ParkActorStates::Idle, isLeft}), true);
}

Engine::Task<> ParkActorAnimator::PlayLastAsync(ParkActorStates state, bool isLeft)
{
    _queuedAnimations.clear();
    return View->PlayAndWaitAsync(NameOf({state, isLeft}));
}

} // namespace Vorsk::Game
