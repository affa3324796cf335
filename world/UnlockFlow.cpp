#include "world/UnlockFlow.h"

#include "economy/ICurrencyInventory.h"
#include "engine/stage/Stage.h"
#include "levels/FeatureUnlockManager.h"
#include "people/IFriendManager.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/missions/WorldMissionController.h"
#include "world/screens/MetaNavigationController.h"
#include "world/social/SocialLessons.h"
#include "world/unlocks/HomeLessons.h"

#include <chrono>
#include <utility>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::Consumable;
using Shared::FeatureId;

Engine::Task<> UnlockFlow::PlayAsync()
{
    co_await ExplainGiftsAsync(); // not on the visit that introduces friends
    co_await IntroduceFirstFriendAsync();
    if (_with.Lessons.IsDue(FeatureId::DailyMissions))
    {
        co_await _with.Navigation.NavigateTo(MetaScreenId::Missions);
        _tasks.Start(ExplainMissionsAsync());
    }
    co_await AwaitReturnAsync();
}

Engine::Task<> UnlockFlow::AwaitReturnAsync()
{
    const auto isBack = [this]
    { return _with.Navigation.CurrentScreenId() == MetaScreenId::Home && !_with.Navigation.IsUnderWay(); };
    if (isBack())
        co_return;
    const auto open = _with.Input.EnableInput(Shared::StateLock::WorldEntry);
    co_await _with.Stage.Clock.WaitUntilAsync(isBack);
}

Engine::Task<> UnlockFlow::ExplainMissionsAsync()
{
    co_await _with.MissionsPage.ExplainAsync();
    _with.Lessons.Finish(FeatureId::DailyMissions);
}

// Who has no friend yet, as far as the server tells it soon, hears of it on a later visit. Who has several at
// once has met them on another phone, unless he has played here without a connection until now.
Engine::Task<> UnlockFlow::IntroduceFirstFriendAsync()
{
    Shared::PlayerTutorialData& lessons = _with.Record.Data();
    if (lessons.hasSeenNeighbor1Tutorial || !_with.Features.HasUnlocked(FeatureId::Neighbor1, false))
        co_return;
    co_await Engine::WhenAny(_tasks, {_with.Friends.RefreshFriends(), _with.Stage.Clock.DelayAsync(1s)});
    if (_with.Friends.Friends().empty() && !std::exchange(lessons.awaitsFirstFriend, true))
        _with.Record.Save();
    if (_with.Friends.Friends().size() > 1 && !lessons.awaitsFirstFriend)
    {
        lessons.hasSeenNeighbor1Tutorial = lessons.hasSeenSocialGiftTutorial = true;
        co_return _with.Record.Save();
    }
    if (!co_await _with.FriendsPage.ShowUnlockFeatureModal())
        co_return;
    co_await _with.Stage.Clock.DelayAsync(150ms);
    _with.FriendsPage.UnlockFirstFriendStep1();
    co_await _with.Navigation.NavigateTo(MetaScreenId::Social);
    co_await _with.FriendsPage.UnlockFirstFriendStep2();
    lessons.hasSeenNeighbor1Tutorial = true;
    _with.Record.Save();
}

Engine::Task<> UnlockFlow::ExplainGiftsAsync()
{
    Shared::PlayerTutorialData& lessons = _with.Record.Data();
    if (lessons.hasSeenSocialGiftTutorial || !lessons.hasSeenNeighbor1Tutorial ||
        _with.Inventory.Amount(Consumable::SocialCoin) < 1 || _with.Friends.Friends().size() < 2)
        co_return;
    co_await _with.Navigation.NavigateTo(MetaScreenId::Social);
    co_await _with.FriendsPage.UnlockSocialCoin();
    lessons.hasSeenSocialGiftTutorial = true;
    _with.Record.Save();
}

} // namespace Vorsk::World
