/*
 * Ties the home screen's views and controllers together behind one object. Whoever builds it
 * passes the parts in as references, calls Start once, and may call ShowCompensation, which puts
 * its coroutine into _tasks and returns without waiting for it. The other work is private and goes
 * through the same stored parts.
 */
#pragma once

#include "economy/Consumables.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"

#include <vector>

namespace Engine
{
class Stage;
}

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared
{
struct GameToWorldContext;
class IRewardShow;
class IUserProfileManager;
class OutOfLivesPopupController;
class PlayPopupController;
class ShopController;
class StatusPopupView;
class SupportCompensation;
class WorldInputToggler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class AlertScreenView;
class EventIconController;
class ForeshadowLadderController;
class HomeScreenView;
class LevelAwards;
class MetaNavigationController;
// The fixed underlying type makes the enum complete here, so HandleNavigation can take it by
// value. It must match the type in the full definition.
enum class MetaScreenId : std::int32_t;
class MetaTopAreaController;
class NextLevelButton;
class RoadIntoLevel;
class SocialProfileController;
class WorldMissionController;
class YardPets;

// Answers what the player touches at home.
class WorldScreenController
{
public:
    // References only, so copying it copies no part, and whoever fills it must keep the parts
    // alive for as long as the controller.
    struct Parties
    {
        NextLevelButton& NextLevel;
        HomeScreenView& HomeScreen;
        RoadIntoLevel& Road;
        LevelAwards& Awards;
        Shared::IRewardShow& RewardShow;
        Shared::SupportCompensation& Compensation;
        Shared::StatusPopupView& SupportMessage;
        Engine::Stage& Stage;
        Shared::WorldInputToggler& Input;
        MetaTopAreaController& TopArea;
        MetaNavigationController& Navigation;
        WorldMissionController& MissionsPage;
        EventIconController& EventIcons;
        ForeshadowLadderController& FeatureLadder;
        AlertScreenView& News;
        YardPets& Pets;
        SocialProfileController& Cards;
        Shared::PlayPopupController& PlayPopup;
        Shared::OutOfLivesPopupController& OutOfLives;
        Shared::ShopController& Shop;
        const Shared::IUserProfileManager& Profiles;
        Dorvik::Events::Meta& Tracking;
    };

    explicit WorldScreenController(const Parties& parties)
        : _with(parties)
    {
    }

    // Once, with the level from which the player comes.
    void Start(const Shared::GameToWorldContext& level);

    // What the customer support gives, one gift a visit.
    void ShowCompensation() { _tasks.Start(ShowCompensationAsync()); }

private:
    void HandleNavigation(MetaScreenId id);
    Engine::Task<> ShowCompensationAsync();
    // Wherever he has got it, it flies at home.
    Engine::Task<> BringHomeAsync(std::vector<Shared::ConsumableAmount> rewards);

    // Declared before the connections and tasks, so it is destroyed after them.
    const Parties _with;
    std::vector<Engine::Connection> _connections;
    // Declared last, so it is destroyed first, while _connections and _with still exist for its
    // coroutines.
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
