#pragma once

#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Ref.h"

namespace Vorsk::Shared
{
class EndOfContentManager;
class EventBarView;
class EventPopups;
class GrandShow;
class LazyPrefabLoader;
class OnlineEventManager;
class WorldEventManager;
class WorldInputToggler;
struct UIGradientLookup;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class EndOfContentBarView;
class EventBars;
class EventIconController;
class HomeScreenController;
class HomeView;
class LuredPet;
class MetaNavigationController;
class NextLevelButton;

// Home becomes the ground of the show after the last level, and with new levels the yard again.
class ShowGround
{
public:
    struct Parties
    {
        Shared::GrandShow& Show;
        Shared::EndOfContentManager& EndOfContent;
        const Shared::OnlineEventManager& OnlineEvents;
        const Shared::WorldEventManager& Events;
        HomeScreenController& Home;
        NextLevelButton& NextLevel;
        HomeView& Yard;
        LuredPet& OwnPet;
        EndOfContentBarView& Steps;
        EventIconController& EventIcons;
        EventBars& Bars;
        MetaNavigationController& Navigation;
        Shared::EventPopups& EventPopups;
        Shared::LazyPrefabLoader& Popups;
        const Shared::UIGradientLookup& Gradients;
        Shared::WorldInputToggler& Input;
    };

    explicit ShowGround(const Parties& parties)
        : _with(parties)
    {
    }

    // Among those of the other events, for who is in the show.
    void PutUpIcon(Shared::EventBarView& icon);
    // On the icon: how long it takes, or when it opens, and the player's place.
    void ShowRound();
    // As the leaderboard tells it.
    void ShowPlace();

    // The player has won the last level.
    Engine::Task<> EnterAsync(Shared::EventBarView& icon);
    // A round is over. Everybody goes home, and when there are new levels, so does the player.
    Engine::Task<> ClearAsync();
    // The same for levels that have come while he was away. The server may have dropped the show with them.
    void LeaveForNewLevels();
    // His place in the last round, if it has won a prize that he hasn't seen yet.
    Engine::Task<> CelebrateAsync();

private:
    void ShowPlace(std::int32_t place);
    Engine::Task<> AwaitOpeningAsync();
    Engine::Task<> LeaveAsync();

    const Parties _with;
    Engine::Ref<Shared::EventBarView> _icon;
    Engine::TaskScope _opening;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
