#pragma once

#include "economy/Consumables.h"
#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/motion/Clip.h"
#include "events/races/RaceSwipeView.h"
#include "game/session/IRaceSave.h"
#include "ui/views/RewardItemView.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Shared
{
class ICurrencyInventory;
class IOnlineEventManager;
class IPlayPopupBottomAttachment;
class IUserProfileManager;
class PlayPopupView;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

// Spends a booster in place of the player's race when he gives up a level: events/RaceSave.
class InGameSocialBoosterSave : public Engine::Component, public IRaceSave
{
public:
    Engine::Ref<Engine::Text> boosterAmount;
    Engine::Ref<Shared::RewardItemView> rewardItem;
    Engine::Ref<Engine::ClipPlayer> selfAnim; // calls BoosterRemoved
    Engine::Ref<Engine::Object> socialSwipe;
    Engine::Ref<Shared::RaceSwipeView> raceSwipeView;
    Engine::Ref<Engine::Object> bottomAttachment; // for the banner of the play popup

    // He has won something in it, owns a booster for it, and there is a banner to show it on.
    bool CanSaveRace(Shared::Online::EventId id) const override;
    Engine::Task<> SaveRaceAsync(Shared::Online::EventId id) override;
    // Only the hurdle race has one.
    static Shared::Consumable FetchSocialBooster(Shared::Online::EventId eventId);

    void Construct(Shared::ICurrencyInventory& inventory, const Shared::IOnlineEventManager& events,
                   Shared::PlayPopupView& playPopup, const Shared::IUserProfileManager& profiles,
                   Core::IKeyValueStore& preferences, Audio::IAudioService& audio)
    {
        _inventory = &inventory;
        _events = &events;
        _playPopup = &playPopup;
        _profiles = &profiles;
        _preferences = &preferences;
        _audio = &audio;
    }
    void OnCreate() override;

private:
    Engine::Task<> ShowAsync(Shared::IPlayPopupBottomAttachment& banner);
    void ShowAmount();

    Shared::ICurrencyInventory* _inventory = nullptr;
    const Shared::IOnlineEventManager* _events = nullptr;
    Shared::PlayPopupView* _playPopup = nullptr;
    const Shared::IUserProfileManager* _profiles = nullptr;
    Core::IKeyValueStore* _preferences = nullptr;
    Audio::IAudioService* _audio = nullptr;
    Engine::Connection _removed;
};
BOOST_DESCRIBE_STRUCT(InGameSocialBoosterSave, (),
                      (boosterAmount, rewardItem, selfAnim, socialSwipe, raceSwipeView, bottomAttachment))

} // namespace Vorsk::Game
