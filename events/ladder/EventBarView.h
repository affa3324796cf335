#pragma once

#include "economy/Rewards.h"
#include "engine/base/Completion.h"
#include "engine/base/Task.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Controls.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Clip.h"
#include "events/WorldEvent.h"
#include "ui/views/EventIconView.h"
#include "ui/views/RewardItemView.h"
#include "ui/views/StyledImages.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

namespace Vorsk::Core
{
class VorskHaptics;
}

namespace Vorsk::Shared
{

class CanvasEffectPlayer;

// A live event on the home screen, or on top of its popup: what is collected, how much of it, the reward that
// it leads to, and how long there is. It shows what it is given.
class EventBarView : public BaseEventIconView
{
public:
    Engine::Ref<Engine::Rect> effectTargetRect; // where collected things fly to
    Engine::Ref<Engine::Slider> slider;
    Engine::Ref<Engine::Rect> sliderRect; // where the bar opens and closes; may be missing
    Engine::Ref<Engine::Text> barText;    // may be missing
    Engine::Ref<RewardItemView> rewardIcon;
    Engine::Ref<Engine::Image> collectImage;
    Engine::Asset<Engine::Clip> rewardReachedClip; // calls SwapReward; may be missing
    Engine::Ref<GradientImage> timerBg;
    Engine::Ref<GradientImage> fullBg;
    Engine::Ref<Engine::ClipPlayer> maxOutAnimation;
    Engine::Ref<Engine::Object> maxOutObj;              // after the last reward
    Engine::Ref<RewardItemView> maxOutRewardIcon;       // may be missing
    Engine::Asset<Engine::Clip> eocPlacementUpdateClip; // calls PlacementSignalCalled
    Engine::Ref<Engine::Text> eocPlacementText;

    // In place of the countdown.
    void SetBarText(const std::string& text) { expirationText->SetText(text); }
    void SetupDisabled();
    void SetBarData(const WorldEvent& activeEvent, const WorldEventState& eventState, bool showTimer,
                    bool showTarget);
    void SetBarState(std::int32_t progress, std::int32_t maxProgress);
    // Jumps to where the event stands, and stays there: from here on BlockUpdate is true.
    void SetBarState(const WorldEvent& activeEvent, const WorldEventState& eventState);
    // Several things are shown as a chest.
    void SetBarReward(const Reward& reward);
    bool BlockUpdate() const { return _blockUpdate; }

    Engine::Task<> AnimateBarState(std::int32_t progress, std::int32_t maxProgress);
    // A reward is reached, and the next one takes its place. After the last one the bar shows that it is
    // done.
    Engine::Task<> UpdateBarReward(Reward reward, bool shouldFlipToMaxed);

    // The bar beside an icon.
    Engine::Task<> ExtendCollectionBar();
    Engine::Task<> RetractCollectionBar();

    // Whoever moves the bar from reward to reward says when he begins and ends; others may wait for that. A
    // closed bar opens meanwhile.
    void StartUpdateEventBar();
    void FinishUpdateEventBar();
    Engine::Task<> AwaitUpdateEventBar();

    // In the show after the last level.
    void SetupEndOfContentSkin(const UIGradientLookup& gradients);
    void UpdateEndOfContentPlacement(std::string placement, bool animate);
    void HideEndOfContentPlacement() { ShowPlacement(""); }

    void Construct(const RewardIconFactory& icons, const UISpriteLookup& sprites,
                   Audio::IAudioService& audioService, Core::VorskHaptics& haptics,
                   CanvasEffectPlayer& effects, const RewardDataController& rewards)
    {
        _icons = &icons;
        _sprites = &sprites;
        _audioService = &audioService;
        _haptics = &haptics;
        _effects = &effects;
        _rewards = &rewards;
    }

private:
    void ShowRewardOf(const WorldEvent& activeEvent, const WorldEventState& eventState);
    void ShowPlacement(const std::string& placement);
    // Something changes in the middle of a clip, when that calls for it.
    Engine::Task<> ChangeDuringAsync(Engine::Asset<Engine::Clip> clip, std::string event,
                                     std::function<void()> change);
    Engine::Task<> SwapRewardAsync(std::function<void()> swap);
    Engine::Task<> ResizeAsync(float from, float to);
    Engine::Task<> CloseAfterUpdateAsync();

    const RewardIconFactory* _icons = nullptr;
    const UISpriteLookup* _sprites = nullptr;
    Audio::IAudioService* _audioService = nullptr;
    Core::VorskHaptics* _haptics = nullptr;
    CanvasEffectPlayer* _effects = nullptr;
    const RewardDataController* _rewards = nullptr;
    bool _blockUpdate = false;
    std::optional<Engine::Completion<>> _update;
    bool _isOpenedByUpdate = false;
};
BOOST_DESCRIBE_STRUCT(EventBarView, (BaseEventIconView),
                      (effectTargetRect, slider, sliderRect, barText, rewardIcon, collectImage,
                       rewardReachedClip, timerBg, fullBg, maxOutAnimation, maxOutObj, maxOutRewardIcon,
                       eocPlacementUpdateClip, eocPlacementText))

} // namespace Vorsk::Shared
