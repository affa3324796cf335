/*
 * Plays a pet's animations by trigger, rests it in a steady idle or a random chain of idles, and
 * can hold it still in a pose. Whatever starts an animation goes through Play, which puts the
 * speed back to 1, so a figure held by SetPose moves again with the next one. The random chain
 * lives on the Completed event of the entry being played, whose connection is kept in _idled.
 * _idlesAtRandom remembers which kind of rest was last asked for, so that BeGladOnce can return to
 * it.
 */
#include "people/pets/PetAnimator.h"

#include "engine/base/Errors.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

namespace
{

struct Animation
{
    PetAnimationTrigger Trigger;
    const char* Name;
    bool Loops;
};

// Triggers that need just one animation. The name can differ from the trigger: Cheer plays
// "Celebrate" and InMoleHole plays "MoleHole".
constexpr Animation animations[] = {
    {PetAnimationTrigger::Walk, "Walk", true},
    {PetAnimationTrigger::Run, "Run", true},
    {PetAnimationTrigger::Scared, "Scared", true},
    {PetAnimationTrigger::Dizzy, "Dizzy", true},
    {PetAnimationTrigger::Sad, "Sad", true},
    {PetAnimationTrigger::Happy, "Happy", true},
    {PetAnimationTrigger::MetaIdle1, "MetaIdle1", true},
    {PetAnimationTrigger::MetaIdle2, "MetaIdle2", true},
    {PetAnimationTrigger::MetaIdle3, "MetaIdle3", true},
    {PetAnimationTrigger::Cheer, "Celebrate", false},
    {PetAnimationTrigger::Flee, "Flee", false},
    {PetAnimationTrigger::InMoleHole, "MoleHole", true},
    {PetAnimationTrigger::Freezing, "Freezing", true},
    {PetAnimationTrigger::Eat, "Eat", true},
};

// Candidates only: TriggerRandomMetaIdle drops the names that the figure's skeleton doesn't have.
constexpr const char* metaIdles[] = {"Happy",
                                     "MetaIdle1",
                                     "MetaIdle2",
                                     "MetaIdle3",
                                     "MetaIdleBreaker1",
                                     "MetaIdleBreaker2",
                                     "MetaIdleBreaker3",
                                     "MetaIdleBreaker6"};

} // namespace

// Only stores the idle and plays nothing, so the choice shows with the next SetTrigger or
// BeGladOnce that falls back on it.
void PetAnimator::Initialise(Switcher::ZandorModeType zandorModeType)
{
    switch (zandorModeType)
    {
    case Switcher::ZandorModeType::Lure:
        _activeIdle = "HappyIdle";
        return;
    case Switcher::ZandorModeType::Save:
        _activeIdle = "AnxiousIdle";
        return;
    }
    throw Engine::ArgumentOutOfRangeError("zandorModeType", "There is no such kind of level.");
}

std::shared_ptr<Engine::TrackEntry> PetAnimator::Play(const char* animation, bool loops)
{
    SetSpeed(1);
    return Figure->Play(animation, loops);
}

void PetAnimator::SetTrigger(PetAnimationTrigger trigger)
{
    if (trigger == PetAnimationTrigger::None)
        return;
    // Ends the random kind of rest, so a later BeGladOnce queues _activeIdle. None has returned
    // before this and leaves the chain going.
    _idlesAtRandom = false;
    switch (trigger)
    {
    case PetAnimationTrigger::Idle:
        Play(_activeIdle, true);
        return;
    // Neither part loops here, unlike Run and Walk in the table.
    case PetAnimationTrigger::WalkJump:
        Play("Run", false);
        Figure->Queue("Walk", false, 0.5f);
        return;
    case PetAnimationTrigger::ThreatScare:
        Play("Scared", false);
        Figure->Queue(_activeIdle, true, -1.5f);
        return;
    default:
        break;
    }
    const auto animation = std::ranges::find(animations, trigger, &Animation::Trigger);
    if (animation == std::end(animations))
        throw Engine::ArgumentOutOfRangeError("trigger", "Nothing can be played for it.");
    Play(animation->Name, animation->Loops);
}

void PetAnimator::TriggerRandomMetaIdle()
{
    std::vector<const char*> idles;
    for (const char* idle : metaIdles)
        if (std::ranges::find(Figure->Data->Animations, idle, &Engine::SkeletonAnimation::Name) !=
            Figure->Data->Animations.end())
            idles.push_back(idle);
    // With no candidate left, the current animation and _idlesAtRandom stay as they are.
    if (idles.empty())
        return;
    const int choice = Core::PickIndex(*_random, static_cast<int>(idles.size()));
    _idlesAtRandom = true;
    // Played once and not looped, because its completion is what picks the next one. Nothing
    // excludes the idle just played, so the same one can come twice in a row.
    GoOnIdling(*Play(idles[static_cast<std::size_t>(choice)], false));
}

// _idled holds one connection at a time: the one for this entry takes the place of the one before.
void PetAnimator::GoOnIdling(const Engine::TrackEntry& after)
{
    _idled = after.Completed.Connect([this] { TriggerRandomMetaIdle(); });
}

void PetAnimator::BeGladOnce()
{
    const auto joy = Play("Happy", false);
    if (_idlesAtRandom)
        GoOnIdling(*joy);
    else
        Figure->Queue(_activeIdle, true);
}

// Only Idle starts an animation, and that is "HappyIdle" whatever Initialise chose. Any other
// trigger holds the animation that is already on, moved to 0.1 on its time.
void PetAnimator::SetPose(PetAnimationTrigger trigger)
{
    if (trigger == PetAnimationTrigger::Idle)
        Play("HappyIdle", true);
    if (const auto entry = Figure->Current())
        entry->Time = 0.1f;
    // Has to come after Play, which would set the speed back to 1 and let the idle run.
    SetSpeed(0);
}

} // namespace Vorsk::Shared
