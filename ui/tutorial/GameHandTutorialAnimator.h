/*
 * A hand that can be put anywhere in the world and told which gesture to show. The gesture is
 * chosen by enum, while the animation's name for each comes from a described field, so another
 * skeleton needs other data but no other code.
 */
#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Skeleton.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <string>

namespace Vorsk::Shared
{

// PlayHandAnimation uses these values as indices into its table, so the two must change together.
enum class TutorialHandAnimation : std::int32_t
{
    Up = 0,
    Down = 1,
    Left = 2,
    Right = 3,
    Tap = 4
};

// Shows again and again how to swipe or tap.
class GameHandTutorialAnimator : public Engine::Component
{
public:
    Engine::Ref<Engine::Skeleton> skeletonAnimation;
    std::string _swipeUpAnimation;
    std::string _swipeDownAnimation;
    std::string _swipeLeftAnimation;
    std::string _swipeRightAnimation;
    std::string _tapAnimation;

    void SetPosition(Engine::Vec3f position) { Owner().SetWorldPosition(position); }
    void PlayHandAnimation(TutorialHandAnimation tutorialHandAnimation);
};
BOOST_DESCRIBE_STRUCT(GameHandTutorialAnimator, (),
                      (skeletonAnimation, _swipeUpAnimation, _swipeDownAnimation, _swipeLeftAnimation,
                       _swipeRightAnimation, _tapAnimation))

} // namespace Vorsk::Shared
