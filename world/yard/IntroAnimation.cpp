/*
 * Plays the intro in place of the world and brings the world back when the coroutine ends, however
 * it ends. The balloons start shortly before the timeline is over, so they are still rising at the
 * change.
 */
#include "world/yard/IntroAnimation.h"

#include "engine/stage/Stage.h"
#include "engine/stage/motion/Particles.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/yard/TimelineSounds.h"

#include <algorithm>

namespace Vorsk::World
{

Engine::Task<bool> IntroAnimationController::PlayAsync(Shared::LoadingScreen& loadingScreen)
{
    constexpr float balloonSeconds = 0.9f; // before the end
    const auto wait = [this](float seconds)
    { return Clock().DelayAsync(Engine::FrameClock::Seconds(seconds)); };

    Engine::Ref<Engine::Object> intro;
    const auto showWorld = [this](bool isShown)
    {
        world->SetActive(isShown);
        realCanvas->Owner().SetActive(isShown);
    };
    // Stands before the world is hidden, so a failed load also brings it back. It captures intro
    // by reference, hence intro is declared first.
    const Shared::DeferredAction comeBack(
        [&]
        {
            if (!world || !realCanvas) // the player closes the game
                return;
            if (intro)
                intro->Destroy();
            showWorld(true);
        });
    showWorld(false);
    auto* scene = co_await introAnimationLazyPrefab->LoadAsync<IntroAnimation>();
    intro = scene->Owner();
    Engine::TimelinePlayer& director = *scene->director;
    const Engine::Connection sounds = PlaySounds(director, *_audio);
    director.Play();
    co_await loadingScreen.FadeOutAsync(0);
    // A timeline of 5 s waits 4.1 s here and 0.9 s with the balloons; one shorter than 0.9 s skips
    // this wait.
    if (const float rest = director.Duration() - balloonSeconds; rest > 0)
        co_await wait(rest);
    balloons->SetActive(true);
    co_await wait(balloonSeconds);
    co_return true;
}

} // namespace Vorsk::World
