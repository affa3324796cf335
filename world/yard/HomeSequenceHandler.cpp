/*
 * Runs the yard's cutscenes as coroutines: timeline directors play the unlocked house and the
 * lured pet, and one clip player shows the poster and the transitions. OnCreate ties named events
 * of that clip player to the interface callbacks, so a clip decides the moment at which the
 * interface changes. The poster scene shares _missingPosterProfile with those events. Clips that
 * go through AwaitTurnAsync queue behind whatever the clip player is showing; the poster scenes
 * start without waiting.
 */
#include "world/yard/HomeSequenceHandler.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/base/Errors.h"
#include "world/yard/TimelineSounds.h"

#include <algorithm>

namespace Vorsk::World
{

using Shared::Online::PetType;

namespace
{

// Of the house that unpacks itself, once for each team.
constexpr const char* teamTracks[] = {"TransformActivationTrack", "HouseAnimationTrack",
                                      "PetAnimationTrack",        "SkeletonAnimationTrack",
                                      "BannerActivationTrack",    "BannerAnimationTrack"};

} // namespace

void HomeSequenceHandler::OnCreate()
{
    // Drops the bool that comes with each event and keeps the connection in the component, so the
    // handlers last beyond this method.
    const auto on = [this](const char* event, std::function<void()> handler) {
        _connections.push_back(
            _worldAnimator->On(event, [handler = std::move(handler)](bool) { handler(); }));
    };
    // The profile is read when the event fires, not here, so the toaster is given whoever
    // ShowPosterAsync stored last.
    on("ShowAvatarToaster", [this] { _callbacks.ToggleAvatarToaster(_missingPosterProfile, true); });
    on("EoCTransitionHideUI", [this] { _callbacks.ToggleUI(false); });
    on("EoCTransitionRecolorUI", [this] { _callbacks.ToggleEndOfContentVisuals(); });
    on("HomeTransitionUI", [this] { _callbacks.ToggleHomeVisuals(); });
    on("EoCTransitionBringBackUI", [this] { _callbacks.ToggleUI(true); });
}

const Engine::Asset<Engine::Timeline>& HomeSequenceHandler::Find(const std::string& name) const
{
    const auto found =
        std::ranges::find_if(_timelines, [&name](const auto& each) { return each->Name == name; });
    if (found == _timelines.end())
        throw Engine::InvalidOperationError("The yard has no \"" + name + "\".");
    return *found;
}

Engine::Task<> HomeSequenceHandler::PlayAsync(Engine::TimelinePlayer& director,
                                              Engine::Asset<Engine::Timeline> timeline)
{
    // Lives in the coroutine's frame, so the sounds stay connected until the wait for the timeline
    // is over.
    const Engine::Connection sounds = PlaySounds(director, *_audio);
    co_await director.PlayAndWaitAsync(std::move(timeline));
}

Engine::Task<> HomeSequenceHandler::UnlockHouseAsync(PetType type, std::string name)
{
    constexpr int shakeMilliseconds = 1050; // until the house has landed
    Engine::TimelinePlayer& director = *homeTimelineDirector;
    director.Stop();
    director.Timeline = Find("PetHouseUnlockedTimeline");
    const bool isDog = type == PetType::Dog || type == PetType::NotChosen;
    // Both sets are written each time, so nothing depends on what an earlier scene muted. For a
    // dog, "CatPetAnimationTrack" is muted and "DogPetAnimationTrack" is not. Making each track a
    // std::string is what lets the prefix be added with +.
    for (const std::string track : teamTracks)
    {
        director.SetMuted("Cat" + track, isDog);
        director.SetMuted("Dog" + track, !isDog);
    }
    (isDog ? _dogBannerName : _catBannerName)->Content = std::move(name);
    _haptics->MediumBuildupVibrationOverTime(shakeMilliseconds);
    co_await PlayAsync(director, director.Timeline);
    director.Stop();
}

Engine::Task<> HomeSequenceHandler::LureAsync(PetType type)
{
    // Not a coroutine itself: Find runs during the call, so a missing timeline throws there and
    // not from the awaited task.
    return type == PetType::Cat ? PlayAsync(*_catTimelineDirector, Find("PlayerPetLuredTimeline"))
                                : PlayAsync(*_dogTimelineDirector, Find("PlayerDogLuredTimeline"));
}

Engine::Task<> HomeSequenceHandler::ShowPosterAsync(Shared::Online::UserProfile profile)
{
    _audio->PlayEvent(Audio::AudioEvents::CutsceneMissingPetPoster);
    // Stored before the clip starts, since a ShowAvatarToaster event during the clip reads it.
    _missingPosterProfile = profile;
    _callbacks.ToggleUI(false);
    _missingPoster->SetActive(true);
    // A profile without a pet falls back to a default one, so the poster can still be filled in.
    const Shared::Online::PlayerPet pet = profile.pet.value_or(Shared::Online::PlayerPet{});
    const bool isCat = pet.type == PetType::Cat;
    _posterCat->Owner().SetActive(isCat);
    _posterDog->Owner().SetActive(!isCat);
    (isCat ? _posterCat : _posterDog)->SetColorAndPattern(pet.colorId, pet.patternId);
    _posterName->Content = pet.name.value_or("");
    co_await _worldAnimator->PlayAndWaitAsync(_missingPosterShowClip);
    co_await Clock().DelayAsync(Engine::FrameClock::Seconds(0.75f)); // to read it
    _callbacks.ToggleAvatarToaster(profile, false);
}

Engine::Task<> HomeSequenceHandler::HidePosterAsync()
{
    co_await _worldAnimator->PlayAndWaitAsync(_missingPosterHideClip);
    _missingPoster->SetActive(false);
    _callbacks.ToggleUI(true);
}

// A scene that another one cuts off would leave the yard half changed.
Engine::Task<> HomeSequenceHandler::AwaitTurnAsync()
{
    while (_worldAnimator->IsPlaying())
        co_await Clock().NextFrame();
}

Engine::Task<> HomeSequenceHandler::PlayClipAsync(Engine::Asset<Engine::Clip> clip)
{
    co_await AwaitTurnAsync();
    co_await _worldAnimator->PlayAndWaitAsync(std::move(clip));
}

Engine::Task<> HomeSequenceHandler::PlayThankYouAsync(bool inTransition)
{
    co_await AwaitTurnAsync();
    // Hidden before the way in and shown after the way out, so the interface stays away in
    // between. The wait above keeps it from vanishing while another scene is still playing.
    if (inTransition)
        _callbacks.ToggleUI(false);
    co_await _worldAnimator->PlayAndWaitAsync(inTransition ? thankYouCardTransitionIn
                                                           : thankYouCardTransitionOut);
    if (!inTransition)
        _callbacks.ToggleUI(true);
}

Engine::Task<> HomeSequenceHandler::ShowPlatformsAsync(bool show, bool animate)
{
    platformsAnimator->Owner().SetActive(show);
    if (show && animate)
        co_await platformsAnimator->PlayAndWaitAsync();
}

} // namespace Vorsk::World
