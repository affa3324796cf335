/*
 * Shows a banner once, from text to disappearance. PlayAsync sets the words and runs PassAsync,
 * which switches the object on, plays the clip in, holds and plays it out, about 1.65 seconds in
 * all. The whoosh and the haptic tick don't follow these delays: the clip raises
 * SwipeSoundTrigger, which OnCreate subscribes to.
 */
#include "game/hud/GameSwipeView.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"

#include <chrono>
#include <utility>

namespace Vorsk::Game
{

void GameSwipeView::OnCreate()
{
    _swept = anim->On("SwipeSoundTrigger", [this](bool) { SwipeSoundTrigger(); });
}

void GameSwipeView::SetupDifficulty(const Shared::UISwapLookup& lookup, Switcher::LevelDifficulty difficulty,
                                    bool isPet, bool endOfContentOverride)
{
    for (const auto& image : swapImg)
        lookup.SetupImage(*image, difficulty, isPet || endOfContentOverride);
}

void GameSwipeView::SetPetView(Engine::Object& pet)
{
    // The pet shown before is destroyed first, so a second call doesn't leave two in the holder.
    if (_petView)
        _petView->Destroy();
    _petView = pet;
    pet.SetParent(petPlaceHolder->Owner(), Engine::Keep::Local);
    pet.Get<Engine::Rect>().Stretch();

    // The words stand beside it.
    constexpr float middle = 110;
    constexpr float width = 700;
    swipeText->Owner().LocalPosition.x = middle;
    swipeText->Owner().Get<Engine::Rect>().SetWidth(width);
}

Engine::Task<> GameSwipeView::PlayAsync(std::string text)
{
    swipeText->Content = std::move(text);
    co_await Run(PassAsync());
}

Engine::Task<> GameSwipeView::PassAsync()
{
    _audioService->PlayEvent(Audio::AudioEvents::BannerShow);
    Owner().SetActive(true);
    anim->Play("Swipe_IN");
    // Play isn't awaited, so these 1500 ms include the length of Swipe_IN.
    co_await Clock().DelayAsync(std::chrono::milliseconds(1500));
    anim->Play("Swipe_OUT");
    co_await Clock().DelayAsync(std::chrono::milliseconds(150));
    Owner().SetActive(false);
}

void GameSwipeView::SwipeSoundTrigger()
{
    _haptics->LightHaptic();
    _audioService->PlayEvent(Audio::AudioEvents::BannerWhoosh);
}

} // namespace Vorsk::Game
