#include "world/WorldScreenController.h"

#include "analytics/events/Meta.h"
#include "economy/GameToWorldContext.h"
#include "economy/shop/IRewardShow.h"
#include "economy/shop/ShopController.h"
#include "engine/base/Guard.h"
#include "engine/base/WaitAtMost.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Stage.h"
#include "levels/start/LevelContextConfigurator.h"
#include "levels/start/OutOfLivesPopupController.h"
#include "levels/start/PlayPopupController.h"
#include "levels/start/PlayPopupView.h"
#include "people/IUserProfileManager.h"
#include "people/SupportCompensation.h"
#include "ui/popups/OpenPopups.h"
#include "ui/popups/StatusPopupView.h"
#include "ui/screen/UIUtils.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/LevelAwards.h"
#include "world/RoadIntoLevel.h"
#include "world/cards/SocialProfileController.h"
#include "world/missions/WorldMissionController.h"
#include "world/plugins/EventIconController.h"
#include "world/screens/AlertScreenView.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/unlocks/ForeshadowLadderController.h"
#include "world/yard/HomeScreenView.h"
#include "world/yard/NextLevelButton.h"
#include "world/yard/YardPets.h"

#include <chrono>
#include <utility>

namespace Vorsk::World
{

using Shared::GameToWorldContext;

namespace
{

constexpr auto patience = std::chrono::milliseconds(1500); // with a server that is silent about a gift

} // namespace

void WorldScreenController::Start(const GameToWorldContext& level)
{
    Shared::LevelContextConfigurator::ResetSavedConfig(_with.PlayPopup.Context());
    Engine::Guard([&] { _with.Awards.InitBars(level.CompletedLevel); });
    Engine::Guard([this] { _with.TopArea.Show(_with.Profiles.PlayerUserProfile()); });
    Engine::Guard([this] { _with.MissionsPage.Start(); });
    Engine::Guard([this] { _with.TopArea.ShowBeforeHandOut(); });
    _connections.push_back(_with.TopArea.OnAvatarClicked.Connect(
        [this]
        {
            _with.Tracking.UiInteraction("AvatarIcon", "Clicked");
            _with.Cards.Show(_with.Profiles.PlayerUserProfile());
        }));
    _connections.push_back(_with.News.OnAlertClicked.Connect(
        [this](const Shared::Online::UserProfile& player)
        {
            _with.Tracking.UiInteraction("AlertIcon", "Clicked");
            _with.Cards.Show(player);
        }));
    _connections.push_back(_with.Pets.OnProfileClicked.Connect(
        [this](const Shared::Online::UserProfile& player) { _with.Cards.Show(player); }));
    _connections.push_back(
        _with.Navigation.OnNavigationStarted.Connect([this](MetaScreenId id) { HandleNavigation(id); }));
    _tasks.Start(_with.HomeScreen.Show(false));
    _connections.push_back(
        _with.HomeScreen.PlayButtonClicked.Connect([this] { _with.Road.PlayButtonClicked(); }));
    // Endless lives may end while the popup is open.
    _connections.push_back(_with.PlayPopup.PlayPopup().OutOfLivesTrigger.Connect(
        [this] { _tasks.Start(_with.OutOfLives.Start()); }));
    _connections.push_back(
        _with.Shop.OnPurchaseFlowSuccess.Connect([this](const std::vector<Shared::ConsumableAmount>& bought)
                                                 { _tasks.Start(BringHomeAsync(bought)); }));
}

void WorldScreenController::HandleNavigation(MetaScreenId id)
{
    // A second finger may be as fast as the one that has opened them.
    _with.EventIcons.CloseRewardLadder();
    _with.FeatureLadder.Close();
    if (id == MetaScreenId::Shop)
        _with.Shop.Start(false, false);
    else if (id == MetaScreenId::Missions)
        _with.MissionsPage.SetupMissions();
}

Engine::Task<> WorldScreenController::ShowCompensationAsync()
{
    // The inbox may come later than home.
    while (!_with.Compensation.IsWaiting() || _with.Input.IsAnythingLocked() || !_with.HomeScreen.IsFree())
        co_await _with.Stage.Clock.NextFrame();
    auto claim = _with.Compensation.ClaimAsync();
    {
        // Who left for a level before the server has answered would never hear of it.
        const auto lock = _with.Input.DisableInput(Shared::StateLock::Reward);
        co_await Engine::WaitAtMost(_with.Stage.Clock, patience, [&] { return claim.IsDone(); });
    }
    std::vector<Shared::ConsumableAmount> gift = co_await std::move(claim);
    if (gift.empty())
        co_return;
    // At once when it is free, or an early touch on the play button would come first.
    while (!_with.HomeScreen.IsFree())
        co_await _with.Stage.Clock.NextFrame();
    co_await _with.SupportMessage.Show();
    co_await BringHomeAsync(std::move(gift));
}

Engine::Task<> WorldScreenController::BringHomeAsync(std::vector<Shared::ConsumableAmount> rewards)
{
    // News of another purchase wait for a player who can answer.
    const auto lock = _with.Input.DisableInput(Shared::StateLock::Reward);
    co_await _with.Navigation.NavigateTo(MetaScreenId::Home);
    _with.NextLevel.RefreshMultiplier();
    co_await _with.Stage.Clock.NextFrame(); // an offer closes with its purchase
    // Who has bought what he needs for the next level goes on at once.
    if (Shared::IsAnyPopupShown(_with.Stage.Root()))
        co_return _with.TopArea.AddCoinsOf(rewards);
    const Engine::Screen& screen = _with.Stage.Screen;
    std::vector<Engine::Vec3f> places = Shared::GetRewardSpawnPoints(
        Engine::Canvas::FromScreen(screen, screen.Size), static_cast<int>(rewards.size()));
    co_await _with.RewardShow.RewardSequence(std::move(rewards), std::move(places));
}

} // namespace Vorsk::World
