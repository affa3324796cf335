/*
 * Turns the requested gesture into the name of an animation and plays it on the skeleton in a
 * loop.
 */
#include "ui/tutorial/GameHandTutorialAnimator.h"

#include "engine/base/Errors.h"

#include <array>

namespace Vorsk::Shared
{

void GameHandTutorialAnimator::PlayHandAnimation(TutorialHandAnimation tutorialHandAnimation)
{
    // In the order of the enum's values, which are the indices.
    const std::array animations = {&_swipeUpAnimation, &_swipeDownAnimation, &_swipeLeftAnimation,
                                   &_swipeRightAnimation, &_tapAnimation};
    const auto index = static_cast<std::size_t>(tutorialHandAnimation);
    // A negative value becomes a huge index in the cast, so this one comparison covers both ends.
    if (index >= animations.size())
        throw Engine::ArgumentOutOfRangeError("tutorialHandAnimation", "The hand has no such animation.");
    skeletonAnimation->Play(*animations[index], true);
}

} // namespace Vorsk::Shared
