/*
 * Declares the row for one mission: its texts, bar, reward, marks and claim overlay. The owner
 * first calls SetupView, then AnimatedUpValues, and shows the overlay when the mission can be
 * claimed. The row does not listen to its claim button; the page connects to it.
 */
#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Controls.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Clip.h"
#include "events/WorldMissionManager.h"
#include "ui/controls/ButtonView.h"
#include "ui/views/RewardItemView.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <string>

namespace Vorsk::Shared
{

// One of the day's missions: missions/Mission.
class MissionView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> missionText;
    Engine::Ref<Engine::Image> missionIcon;
    // Both fly away when the mission is claimed.
    Engine::Ref<RewardItemView> rewardItemView;
    // Hidden by SetupView when the mission is already claimed, as fullyDoneImage takes its place.
    Engine::Ref<Engine::Object> doneImage;
    Engine::Ref<Engine::Object> fullyDoneImage;
    Engine::Ref<Engine::Object> spawnPoint; // where they start
    Engine::Ref<Engine::Text> barText;
    Engine::Ref<Engine::Slider> barSlider;
    Engine::Ref<Engine::Object> claimOverlay;
    Engine::Ref<ButtonView> claimButton;
    Engine::Ref<Engine::ClipPlayer> claimAnimation;

    // As the player saw it last.
    void SetupView(const std::string& description, SpriteAsset icon, const RewardIconFactory& icons,
                   const WorldMissionManager::Mission& mission);
    // Ends when the bar has arrived, so a caller can await it before showing the overlay. It
    // starts from the lastSeen passed in, not from what the bar shows.
    Engine::Task<> AnimatedUpValues(std::int32_t goal, std::int32_t lastSeen, std::int32_t currentValue);

    void ShowClaimOverlay() { claimAnimation->Play(); }
    void HideClaimOverlay();
    // The mark must be set: it is dereferenced here without the check that SetupView makes.
    void FlipRewardToComplete() { PopIn(*doneImage); }
    void FlipRewardToFullyDone() { PopIn(*fullyDoneImage); }

private:
    void ShowProgress(float collected, std::int32_t goal);
    static void PopIn(Engine::Object& mark);
};
// Members must be listed here to be found through Boost.Describe, so a new reference needs an
// entry too.
BOOST_DESCRIBE_STRUCT(MissionView, (),
                      (missionText, missionIcon, rewardItemView, doneImage, fullyDoneImage, spawnPoint,
                       barText, barSlider, claimOverlay, claimButton, claimAnimation))

} // namespace Vorsk::Shared
