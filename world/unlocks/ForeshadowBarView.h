#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Controls.h"
#include "engine/stage/interface/Image.h"
#include "levels/FeatureId.h"
#include "ui/controls/AnimatedView.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <optional>

namespace Vorsk::World
{

struct ForeshadowConfig;
struct ForeshadowData;

// Fills by one step with every level, until a new feature opens: home/ForeshadowBar.
class ForeshadowBarView : public Shared::AnimatedView
{
public:
    Engine::Ref<Shared::ButtonView> mainButton;
    Engine::Ref<Engine::Image> rewardIcon;
    Engine::Ref<Engine::Slider> slider;
    Engine::Ref<Engine::Text> barLabel;
    Engine::Ref<Engine::Rect> iconRect;     // where each step flies to
    Engine::Ref<Engine::Rect> unlockReward; // from where the new feature leaves
    Engine::Ref<Engine::Object> particleBack;
    Engine::Ref<Engine::Object> particleFront;
    Engine::Ref<Engine::ClipPlayer> unlockAnimation;
    Engine::Asset<Engine::Clip> hintingClip;
    Engine::Ref<Engine::Object> glowingAnimator;

    Engine::Event<> OnClicked;

    // When all is open it stays as it is.
    void SetFeature(const std::optional<ForeshadowData>& next);
    void SetBarState(std::int32_t progress, std::int32_t maxProgress);
    // Ends when the bar has run there.
    Engine::Task<> AnimateBarState(std::int32_t progress, std::int32_t maxProgress);
    void DisableRewardIcon() { rewardIcon->SetEnabled(false); }
    void TriggerCompleteEffect() { Start(ShowFullAsync()); }
    // Invites the player to touch it, until he does.
    void Glow(bool trigger);

    Engine::Rect& IconRect() const { return *iconRect; }
    Engine::Rect& UnlockRect() const { return *unlockReward; }

    void Construct(const ForeshadowConfig& config) { _config = &config; }
    void OnCreate() override;

private:
    void SetBarReward(Shared::FeatureId feature);
    void ShowCount(std::int32_t maxProgress);
    Engine::Task<> ShowFullAsync();
    Engine::Task<> HintAsync();
    void EndHint();

    const ForeshadowConfig* _config = nullptr;
    Engine::Connection _clicked;
};
BOOST_DESCRIBE_STRUCT(ForeshadowBarView, (Shared::AnimatedView),
                      (mainButton, rewardIcon, slider, barLabel, iconRect, unlockReward, particleBack,
                       particleFront, unlockAnimation, hintingClip, glowingAnimator))

} // namespace Vorsk::World
