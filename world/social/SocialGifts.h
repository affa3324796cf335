#pragma once

#include "economy/Consumables.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "online/PlayerRecords.h"

#include <cstdint>
#include <deque>
#include <vector>

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
class AlertManager;
class ICurrencyInventory;
class IExtraLifeManager;
class IUserProfileManager;
class PlayPopupController;
class SocialContactView;
class SocialGiftManager;
class SocialScreenView;
class WorldInputToggler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeScreenView;
class MetaNavigationController;
class OnlineCheck;
class SocialScreenController;
class WorldEffectSequencer;
class WorldUIController;

// What friends have left for the player: gifts, and lives.
class SocialGifts final : public Engine::IStartable
{
public:
    struct Parties
    {
        SocialScreenController& Screen;
        Shared::SocialContactView& Contacts;
        Shared::SocialScreenView& Page;
        Shared::SocialGiftManager& Gifts;
        Shared::IExtraLifeManager& ExtraLives;
        const Shared::ICurrencyInventory& Inventory;
        const Shared::IUserProfileManager& Profiles;
        Shared::AlertManager& Alerts;
        MetaNavigationController& Navigation;
        const WorldUIController& Views;
        HomeScreenView& HomeScreen;
        const Shared::PlayPopupController& PlayPopup;
        WorldEffectSequencer& Effects;
        Shared::WorldInputToggler& Input;
        const OnlineCheck& Online;
        Engine::Stage& Stage;
    };

    explicit SocialGifts(const Parties& parties)
        : _with(parties)
    {
    }

    void Start() override;
    // The player waits for one to open, or looks at it.
    bool IsOpening() const { return !_tasks.IsEmpty() || !_showing.IsEmpty(); }

private:
    struct OpenedGift
    {
        Shared::ConsumableAmount Content;
        Shared::Online::UserProfile Sender;
        std::int32_t OwnedBefore; // of the same
    };

    Engine::Task<> ClaimAsync(Shared::Online::UserProfile sender);
    // One after the other, however quickly the player opens them.
    Engine::Task<> SocialBoosterReceivedFlow();
    Engine::Task<> BringBoosterHomeAsync();
    // Flies from the banner to the play button, which then counts more.
    Engine::Task<> RaiseMultiplierAsync();
    void TakeLife(std::int64_t friendId);

    const Parties _with;
    std::vector<Engine::Connection> _connections;
    std::deque<OpenedGift> _opened;
    Engine::TaskScope _showing;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
