/*
 * Declares the stage component that plays the yard's scenes and hands them back as tasks. Its
 * public scene methods wrap private coroutines in Run. Players, texts, clips and timelines are
 * public fields, listed at the end for Boost.Describe; the audio and haptics services arrive
 * through Construct and the interface actions through SetupCallbacks. Both have to come before the
 * first scene, because the scenes use them without a check.
 */
#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/motion/Clip.h"
#include "engine/stage/motion/Timeline.h"
#include "online/PlayerRecords.h"
#include "people/pets/PetColorPattern.h"

#include <boost/describe/class.hpp>

#include <functional>
#include <string>
#include <vector>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Core
{
class VorskHaptics;
}

namespace Vorsk::World
{

// Plays the scenes of the yard: the house that unpacks itself, the pet that is lured away, the poster of a
// missing pet, the ways into the show and the party and back.
class HomeSequenceHandler : public Engine::Component
{
public:
    // Its tracks come in two sets, for a cat and for a dog, of which one is muted before it plays.
    Engine::Ref<Engine::TimelinePlayer> homeTimelineDirector;
    Engine::Ref<Engine::TimelinePlayer> _catTimelineDirector;
    Engine::Ref<Engine::TimelinePlayer> _dogTimelineDirector;
    std::vector<Engine::Asset<Engine::Timeline>> _timelines; // found by their names
    // Plays the poster and the transitions alike, so its IsPlaying tells AwaitTurn whether one of
    // them is still under way. Its events also drive the callbacks.
    Engine::Ref<Engine::ClipPlayer> _worldAnimator;
    // One of the two is active on the poster, chosen by the type of the missing pet; a type other
    // than Cat shows the dog.
    Engine::Ref<Shared::PetColorPattern> _posterCat;
    Engine::Ref<Shared::PetColorPattern> _posterDog;
    Engine::Ref<Engine::Text> _posterName;
    Engine::Ref<Engine::Text> _catBannerName;
    Engine::Ref<Engine::Text> _dogBannerName;
    Engine::Ref<Engine::Object> _missingPoster;
    Engine::Asset<Engine::Clip> _missingPosterShowClip;
    Engine::Asset<Engine::Clip> _missingPosterHideClip;
    Engine::Asset<Engine::Clip> _endOfContentTransition;
    Engine::Asset<Engine::Clip> fromEocToHomeTransition;
    Engine::Asset<Engine::Clip> thankYouCardTransitionIn;
    Engine::Asset<Engine::Clip> thankYouCardTransitionOut;
    // Apart from _worldAnimator, so AwaitTurn doesn't wait for the platforms.
    Engine::Ref<Engine::ClipPlayer> platformsAnimator;

    // What the interface does meanwhile. The controller of the home screen knows how.
    struct Callbacks
    {
        // False hides the interface and true brings it back. An empty std::function throws
        // std::bad_function_call when called, so all four have to be set.
        std::function<void(bool toggle)> ToggleUI;
        // Called with true by an event, using the stored profile, and with false by
        // ShowPosterAsync at its end.
        std::function<void(const Shared::Online::UserProfile& saveTarget, bool toggle)> ToggleAvatarToaster;
        std::function<void()> ToggleEndOfContentVisuals;
        std::function<void()> ToggleHomeVisuals;
    };
    void SetupCallbacks(Callbacks callbacks) { _callbacks = std::move(callbacks); }

    // For a pet that was just made.
    Engine::Task<> PlayPetHouseUnlocked(const Shared::Online::PlayerPet& pet)
    {
        // A pet without a name gets an empty banner.
        return Run(UnlockHouseAsync(pet.type, pet.name.value_or("")));
    }
    Engine::Task<> PlayerPetLured(Shared::Online::PetType type) { return Run(LureAsync(type)); }
    bool IsLuringPlayerPet() const
    {
        return _catTimelineDirector->IsPlaying() || _dogTimelineDirector->IsPlaying();
    }
    // The poster stays until it is hidden.
    Engine::Task<> PlayMissingPosterSequence(Shared::Online::UserProfile profile)
    {
        return Run(ShowPosterAsync(std::move(profile)));
    }
    Engine::Task<> HideMissingPosterSequence() { return Run(HidePosterAsync()); }
    // Waits for its turn first, unlike the two poster scenes.
    Engine::Task<> PlayEndOfContentTransition() { return Run(PlayClipAsync(_endOfContentTransition)); }
    Engine::Task<> PlayFromEocToHomeTransition() { return Run(PlayClipAsync(fromEocToHomeTransition)); }
    // To the party, or back.
    Engine::Task<> PlayThankYouCardTransition(bool inTransition)
    {
        return Run(PlayThankYouAsync(inTransition));
    }
    // Until the yard has changed.
    Engine::Task<> AwaitTurn() { return Run(AwaitTurnAsync()); }
    // The places of the visitors.
    Engine::Task<> ShowPlatforms(bool show, bool animate) { return Run(ShowPlatformsAsync(show, animate)); }

    void Construct(Audio::IAudioService& audio, Core::VorskHaptics& haptics)
    {
        // Only the addresses are kept, so both services must outlive the scenes that use them.
        _audio = &audio;
        _haptics = &haptics;
    }
    void OnCreate() override;

private:
    const Engine::Asset<Engine::Timeline>& Find(const std::string& name) const;
    Engine::Task<> PlayAsync(Engine::TimelinePlayer& director, Engine::Asset<Engine::Timeline> timeline);
    Engine::Task<> UnlockHouseAsync(Shared::Online::PetType type, std::string name);
    Engine::Task<> LureAsync(Shared::Online::PetType type);
    Engine::Task<> ShowPosterAsync(Shared::Online::UserProfile profile);
    Engine::Task<> HidePosterAsync();
    Engine::Task<> AwaitTurnAsync();
    Engine::Task<> PlayClipAsync(Engine::Asset<Engine::Clip> clip);
    Engine::Task<> PlayThankYouAsync(bool inTransition);
    Engine::Task<> ShowPlatformsAsync(bool show, bool animate);

    Audio::IAudioService* _audio = nullptr;
    Core::VorskHaptics* _haptics = nullptr;
    Callbacks _callbacks;
    // A copy, because the event that reads it comes after the call that brought it.
    Shared::Online::UserProfile _missingPosterProfile;
    std::vector<Engine::Connection> _connections;
};
// Only the public fields are named here; a new one stays unknown to Boost.Describe until it is
// added.
BOOST_DESCRIBE_STRUCT(HomeSequenceHandler, (),
                      (homeTimelineDirector, _catTimelineDirector, _dogTimelineDirector, _timelines,
                       _worldAnimator, _posterCat, _posterDog, _posterName, _catBannerName, _dogBannerName,
                       _missingPoster, _missingPosterShowClip, _missingPosterHideClip,
                       _endOfContentTransition, fromEocToHomeTransition, thankYouCardTransitionIn,
                       thankYouCardTransitionOut, platformsAnimator))

} // namespace Vorsk::World
