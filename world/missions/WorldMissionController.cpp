#include "world/missions/WorldMissionController.h"

#include "economy/ICurrencyInventory.h"
#include "economy/Rewards.h"
#include "events/CollectionManager.h"
#include "events/WorldMissionManager.h"
#include "events/missions/WorldMissionView.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/plugins/WorldRewardDelivery.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/NavBarView.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::Reward;

void WorldMissionController::Start()
{
    _page.Start(*_with.View.window, *_with.View.lockedPrefab, [this] { OpenPage(); });
}

void WorldMissionController::OpenPage()
{
    _with.Missions.Open();
    Shared::WorldMissionView& view = _with.View;
    _connections.push_back(
        view.ClaimAllPressed.Connect([this] { Claim(_with.Missions.ClaimableMissions()); }));
    _connections.push_back(view.ClaimPressed.Connect(
        [this](std::size_t index)
        {
            if (std::ranges::count(_with.Missions.ClaimableMissions(), index) > 0)
                Claim({index});
        }));
    _connections.push_back(view.WeeklyRewardPressed.Connect(
        [&view](std::size_t index)
        {
            view.ShowWeeklyRewardChestContent(
                Shared::WorldMissionStructure::WeeklyRewardMissions()[index].Chest, index);
        }));
    view.SetupCurrentMissions();
    if (_with.Missions.ClaimableMissions().empty())
        return;
    _with.NavBar.missionPositiveBubble->SetActive(true);
    _with.NavBar.missionAlertBubble->SetActive(false);
}

void WorldMissionController::SetupMissions()
{
    if (!_page.IsOpen())
        return;
    _with.NavBar.missionPositiveBubble->SetActive(false);
    _with.NavBar.missionAlertBubble->SetActive(false);
    _with.View.SetupCurrentMissions();
    _with.View.AnimateUpMissions();
    _with.Missions.UpdateLastSeenValues();
}

Engine::Task<> WorldMissionController::ExplainAsync()
{
    return _with.View.missionInfoPopup->ShowUntilHiddenAsync();
}

void WorldMissionController::Claim(const std::vector<std::size_t>& missions)
{
    if (missions.empty())
        return;
    std::vector<Reward> rewards;
    for (const std::size_t index : missions)
    {
        rewards.push_back(_with.Missions.FetchAllMissions()[index].Data.GoalReward);
        _with.Missions.SetMissionToClaimed(index);
    }
    // Saves the claims too.
    const std::vector<Reward> chests =
        _with.Missions.AppendWeeklyCollection(static_cast<std::int32_t>(missions.size()));
    Shared::Deposit(_with.Inventory, rewards, "daily_mission");
    Shared::Deposit(_with.Inventory, chests, "daily_mission_weekly_reward");
    if (_with.Missions.ClaimableMissions().size() < 2)
        _with.View.HideClaimButton();
    if (!chests.empty())
        _with.Collection.Rewards().insert_or_assign(Shared::Online::EventId::DailyMissions, chests);
    _tasks.Start(ShowClaimAsync(missions, !chests.empty()));
}

Engine::Task<> WorldMissionController::ShowClaimAsync(std::vector<std::size_t> missions, bool bringsChest)
{
    std::vector<Engine::Task<>> shows;
    for (const std::size_t index : missions)
        shows.push_back(ShowMissionAsync(index, missions.size() > 1));
    co_await Engine::WhenAll(std::move(shows));
    _with.View.SetupWeeklyData();
    if (bringsChest)
        co_await _with.RewardDelivery.DeliverRewards({});
}

// The reward flies home, then the point to the week. Several pause beside their own rows, or one would cover
// the others.
Engine::Task<> WorldMissionController::ShowMissionAsync(std::size_t index, bool isOneOfSeveral)
{
    const Reward won = _with.Missions.FetchAllMissions()[index].Data.GoalReward;
    const Shared::WorldMissionView& view = _with.View;
    Shared::MissionView& row = view.GetMissionView(index);
    const auto fly =
        [&](Engine::Object& icon, Engine::Rect& target, const Engine::Object& middle, float pause)
    {
        const Engine::Vec3f start = row.spawnPoint->WorldPosition();
        Engine::Vec3f rest = middle.WorldPosition();
        if (isOneOfSeveral)
            rest.y = start.y;
        return _with.Effects.RewardSequenceDailyMissionSingleItem(static_cast<int>(index), icon, target, rest,
                                                                  start, pause);
    };
    row.HideClaimOverlay();
    std::vector<Engine::Task<>> flights;
    flights.push_back(fly(row.rewardItemView->Owner(), _with.NavBar.GetButtonIconRect(MetaScreenId::Home),
                          *view.rewardTarget, 0.5f));
    row.FlipRewardToComplete();
    co_await row.Clock().DelayAsync(500ms);
    flights.push_back(fly(*row.doneImage, *view.doneIcon, *view.iconTarget, 0));
    row.FlipRewardToFullyDone();
    co_await Engine::WhenAll(std::move(flights));
    _with.TopArea.AddCoinsOf(won.CurrencyAmounts);
}

} // namespace Vorsk::World
