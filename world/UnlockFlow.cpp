#include "world/UnlockFlow.h"

#include "economy/ICurrencyInventory.h"
#include "engine/stage/Stage.h"
#include "events/EventIdExtensions.h"
#include "levels/FeatureUnlockManager.h"
#include "people/IFriendManager.h"
#include "world/missions/WorldMissionController.h"
#include "world/plugins/WorldPluginManager.h"
#include "world/screens/MetaNavigationController.h"
#include "world/social/SocialLessons.h"

#include <chrono>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::Consumable;
using Shared::FeatureId;
using Shared::Online::EventId;

UnlockFlow::UnlockFlow(const Parties& parties)
    : _with(parties)
{
    Shared::LoadOrReset(_with.Lessons);
}

Engine::Task<> UnlockFlow::PlayAsync()
{
    co_await IntroduceFirstFriendAsync();
    co_await ExplainGiftsAsync();
    if (_with.Features.UnlocksAtCurrentLevel(FeatureId::DailyMissions))
    {
        co_await _with.Navigation.NavigateTo(MetaScreenId::Missions);
        _with.Missions.TriggerInfoPopup();
    }
    if (_with.Features.UnlocksAtCurrentLevel(FeatureId::AgilityRaceEvent))
        OpenRace();
}

void UnlockFlow::OpenRace()
{
    for (const EventId race : Shared::Races)
        if (_with.Plugins.ContainsPlugin(race))
            return _tasks.Start(_with.Plugins.GetPlugin(race).OpenModal());
}

// Who has no friend yet, as far as the server tells it soon, hears of it on a later visit.
Engine::Task<> UnlockFlow::IntroduceFirstFriendAsync()
{
    Shared::PlayerTutorialData& lessons = _with.Lessons.Data();
    if (lessons.hasSeenNeighbor1Tutorial || !_with.Features.HasUnlocked(FeatureId::Neighbor1, false))
        co_return;
    co_await Engine::WhenAny(_tasks, {_with.Friends.RefreshFriends(), _with.Stage.Clock.DelayAsync(1s)});
    if (!co_await _with.FriendsPage.ShowUnlockFeatureModal())
        co_return;
    lessons.hasSeenNeighbor1Tutorial = true;
    _with.Lessons.Save();
    co_await _with.Stage.Clock.DelayAsync(150ms);
    _with.FriendsPage.UnlockFirstFriendStep1();
    co_await _with.Navigation.NavigateTo(MetaScreenId::Social);
    co_await _with.FriendsPage.UnlockFirstFriendStep2();
}

Engine::Task<> UnlockFlow::ExplainGiftsAsync()
{
    Shared::PlayerTutorialData& lessons = _with.Lessons.Data();
    if (lessons.hasSeenSocialGiftTutorial || !lessons.hasSeenNeighbor1Tutorial ||
        _with.Inventory.Amount(Consumable::SocialCoin) < 1 || _with.Friends.Friends().size() < 2)
        co_return;
    lessons.hasSeenSocialGiftTutorial = true;
    _with.Lessons.Save();
    co_await _with.Navigation.NavigateTo(MetaScreenId::Social);
    co_await _with.FriendsPage.UnlockSocialCoin();
}

} // namespace Vorsk::World
