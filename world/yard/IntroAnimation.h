#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Timeline.h"
#include "ui/screen/LazyPrefab.h"

#include <boost/describe/class.hpp>

#include <cstdint>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Shared
{
class LoadingScreen;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

// How the parcel with the house came into the yard: home/Intro.
class IntroAnimation : public Engine::Component
{
public:
    Engine::Ref<Engine::TimelinePlayer> director;
};
BOOST_DESCRIBE_STRUCT(IntroAnimation, (), (director))

// Shows it to new players in place of the world.
class IntroAnimationController : public Engine::Component
{
public:
    // The last level before which it is shown.
    static constexpr std::int32_t IntroAnimationLevel = 2;

    Engine::Ref<Shared::LazyPrefab> introAnimationLazyPrefab;
    Engine::Ref<Engine::Object> world; // with its camera, since the intro has one
    Engine::Ref<Engine::Canvas> realCanvas;
    Engine::Ref<Engine::Object> balloons; // rise from the intro into the world

    // The loading screen goes when there is something to see. Whatever fails, the world is back in the end.
    Engine::Task<bool> PlayIntroAnimation(Shared::LoadingScreen& loadingScreen)
    {
        return Run(PlayAsync(loadingScreen));
    }

    void Construct(Audio::IAudioService& audio) { _audio = &audio; }

private:
    Engine::Task<bool> PlayAsync(Shared::LoadingScreen& loadingScreen);

    Audio::IAudioService* _audio = nullptr;
};
BOOST_DESCRIBE_STRUCT(IntroAnimationController, (), (introAnimationLazyPrefab, world, realCanvas, balloons))

} // namespace Vorsk::World
