#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "online/PlayerRecords.h"

#include <functional>
#include <vector>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Shared
{
class FastForward;
class IFeatureUnlockManager;
class IFriendManager;
class IUserProfileManager;
class LazyPrefabLoader;
class ThankYouCardView;
class WorldInputToggler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeSequenceHandler;
class OnlineCheck;
class WorldUIController;

// Takes the player to the party of those whose pets he has fed, and asks them for their friendship.
class ThankYouCardController
{
public:
    ThankYouCardController(Shared::LazyPrefabLoader& popups, HomeSequenceHandler& scenes,
                           Shared::WorldInputToggler& input, Shared::FastForward& fastForward,
                           const WorldUIController& views, Audio::IAudioService& audio,
                           Shared::IFriendManager& friends, const Shared::IUserProfileManager& profiles,
                           const Shared::IFeatureUnlockManager& features, const OnlineCheck& online)
        : _popups(popups)
        , _scenes(scenes)
        , _input(input)
        , _fastForward(fastForward)
        , _views(views)
        , _audio(audio)
        , _friends(friends)
        , _profiles(profiles)
        , _features(features)
        , _online(online)
    {
    }

    // So that the party begins without a wait.
    Engine::Task<> Preload();
    // Ends when the player is home again; at once when nobody comes. What changes at home meanwhile, he
    // doesn't see.
    Engine::Task<> StartThankYouCardSequence(std::vector<Shared::Online::UserProfile> savedPetsUsers,
                                             std::function<void()> changeHome);

private:
    Engine::Task<> TravelAsync(bool isThere);
    Engine::Task<> RequestAsync(Shared::ThankYouCardView& card, Shared::Online::UserProfile player);

    Shared::LazyPrefabLoader& _popups;
    HomeSequenceHandler& _scenes;
    Shared::WorldInputToggler& _input;
    Shared::FastForward& _fastForward;
    const WorldUIController& _views;
    Audio::IAudioService& _audio;
    Shared::IFriendManager& _friends;
    const Shared::IUserProfileManager& _profiles;
    const Shared::IFeatureUnlockManager& _features;
    const OnlineCheck& _online;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
