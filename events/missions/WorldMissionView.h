/*
 * Declares the page that holds the mission rows, the weekly slider with its chests and the popups
 * around them. The view shows state and reports presses by index; it reads the missions through a
 * const pointer and leaves the claiming to whoever listens to its events. The usual order is
 * Construct, OnCreate, SetupCurrentMissions, then AnimateUpMissions.
 */
#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Controls.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Clip.h"
#include "events/missions/MissionView.h"
#include "ui/controls/ButtonView.h"
#include "ui/popups/Popup.h"
#include "ui/screen/LazyPrefab.h"
#include "ui/views/ChestContentTab.h"
#include "ui/views/CountdownText.h"

#include <boost/describe/class.hpp>

#include <cstddef>
#include <vector>

namespace Vorsk::Shared
{

class GlobalInputHandler;
class GoalIconFactory;
class LocalizationUtil;

// The page of the missions: the day's three, and the week's chests that they lead to. missions/Missions.
class WorldMissionView : public Engine::Component
{
public:
    // In the order of the manager's missions: the index of a row is also the index that
    // ClaimPressed carries.
    std::vector<Engine::Ref<MissionView>> missionViews;
    Engine::Ref<CountdownText> countdownText;
    Engine::Ref<ButtonView> infoButton;
    Engine::Ref<Popup> missionInfoPopup;
    Engine::Ref<ButtonView> missionInfoCloseButton;
    Engine::Ref<Engine::ClipPlayer> footerAnimation; // around the button that claims all
    Engine::Ref<ButtonView> claimAllButton;
    Engine::Ref<Engine::Rect> doneIcon; // takes the week's points
    Engine::Ref<CountdownText> weeklyCountdown;
    Engine::Ref<Engine::Text> weeklyFooter;
    Engine::Ref<Engine::Slider> weeklySlider;
    // Values on the slider's own scale, in rising order along the bar. Three chests need four
    // entries.
    std::vector<float> weeklySliderGoals; // the start and each chest
    // Runs parallel to weeklyRewardChests: the same index means the same chest in both.
    std::vector<Engine::Ref<ButtonView>> weeklyRewardButtons;
    std::vector<Engine::Ref<Engine::Image>> weeklyRewardChests;
    // AnimateUpMissions waits twice this long before the first row moves, 500 ms by default.
    int baseAnimateDelay = 250; // milliseconds
    // Milliseconds between the starts of two rows, counted after a row whose value has changed.
    int animateIndexDelay = 100;
    Engine::Ref<Engine::Object> window; // all of the above
    Engine::Ref<LazyPrefab> lockedPrefab;
    // What flies rests here on its way.
    Engine::Ref<Engine::Object> iconTarget;
    Engine::Ref<Engine::Object> rewardTarget;
    Engine::Ref<ChestContentTab> chestContentTab;

    // Raised by the button for all; the page itself changes nothing on a press.
    Engine::Event<> ClaimAllPressed;
    // Carries the index of the row, which also fits GetMissionView.
    Engine::Event<std::size_t> ClaimPressed;
    // Carries the index of the chest. A listener can answer with ShowWeeklyRewardChestContent and
    // the same index.
    Engine::Event<std::size_t> WeeklyRewardPressed;

    void SetupCurrentMissions();
    // Also called at the end of SetupCurrentMissions; by itself it refreshes the chests, slider
    // and points without resetting the rows.
    void SetupWeeklyData();
    // From what the player saw last to what there is now. Then the finished ones can be claimed.
    void AnimateUpMissions();

    // Throws when there is no row with this index.
    MissionView& GetMissionView(std::size_t index) const { return *missionViews.at(index); }
    // The button for all goes when fewer than two are left.
    void HideClaimButton() { footerAnimation->Play("Out"); }
    // The index picks the button whose rectangle is handed to the tab along with the reward.
    void ShowWeeklyRewardChestContent(const Reward& reward, std::size_t index);
    void TriggerMissionInfoPopup() { missionInfoPopup->Show(); }

    // Stores addresses and takes no ownership, so what is passed in must outlive the view.
    void Construct(const WorldMissionManager& missions, const RewardIconFactory& rewardIcons,
                   const GoalIconFactory& goalIcons, const LocalizationUtil& texts,
                   const UISpriteLookup& sprites, GlobalInputHandler& input, Engine::Assets& assets)
    {
        _missions = &missions;
        _rewardIcons = &rewardIcons;
        _goalIcons = &goalIcons;
        _texts = &texts;
        _sprites = &sprites;
        _input = &input;
        _assets = &assets;
    }
    void OnCreate() override;

private:
    // Takes its list by value, since it goes on after AnimateUpMissions has returned.
    Engine::Task<> AnimateAsync(std::vector<WorldMissionManager::Mission> missions);
    Engine::Task<> AnimateRowAsync(std::size_t index, WorldMissionManager::Mission mission);

    const WorldMissionManager* _missions = nullptr;
    const RewardIconFactory* _rewardIcons = nullptr;
    const GoalIconFactory* _goalIcons = nullptr;
    const LocalizationUtil* _texts = nullptr;
    const UISpriteLookup* _sprites = nullptr;
    GlobalInputHandler* _input = nullptr;
    Engine::Assets* _assets = nullptr;
    // Holds the button listeners and the one for touches, all made in OnCreate.
    std::vector<Engine::Connection> _connections;
    // Holds the animation over all rows and also the one of each row, so ending it covers both.
    Engine::TaskScope _filling;
};
BOOST_DESCRIBE_STRUCT(WorldMissionView, (),
                      (missionViews, countdownText, infoButton, missionInfoPopup, missionInfoCloseButton,
                       footerAnimation, claimAllButton, doneIcon, weeklyCountdown, weeklyFooter, weeklySlider,
                       weeklySliderGoals, weeklyRewardButtons, weeklyRewardChests, baseAnimateDelay,
                       animateIndexDelay, window, lockedPrefab, iconTarget, rewardTarget, chestContentTab))

} // namespace Vorsk::Shared
