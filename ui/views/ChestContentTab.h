#pragma once

#include "economy/Rewards.h"
#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/interface/Layout.h"
#include "engine/stage/motion/Clip.h"
#include "ui/controls/ButtonView.h"
#include "ui/views/RewardItemView.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Shared
{

// Tells what is in a chest, in a bubble beside it: kit/ChestContent.
class ChestContentTab : public Engine::Component
{
public:
    Engine::Ref<Engine::Rect> rectTransform;
    Engine::Asset<Engine::Template> _rewardItemView;
    Engine::Ref<ButtonView> _buttonView;
    std::vector<Engine::Ref<Engine::Rect>> containers; // the rows
    Engine::Ref<Engine::Image> tooltipBg;
    std::vector<Engine::Asset<Engine::Sprite>> tooltipsBgs; // above the chest, below it
    Engine::Ref<Engine::LayoutGroup> layoutGroup;
    Engine::Ref<Engine::ClipPlayer> animation;
    Engine::Asset<Engine::Clip> toolTipIn;
    Engine::Asset<Engine::Clip> toolTipInNX;
    int LayoutWidth = 3; // how many things stand in a row; at most as many as at first

    void Initialise(const RewardIconFactory& rewardIconFactory);
    // Asked again for the same chest, it goes. `flipped` puts it below, `xFlip` mirrors it.
    void OnShow(const Reward& reward, Engine::Rect& rect, bool flipped, bool xFlip);
    void OnHide();

    void Construct(Core::VorskHaptics& haptics) { _haptics = &haptics; }

private:
    void Fill(const Reward& reward);
    void Place(const Engine::Rect& chest, bool flipped);
    void StayOnScreen();
    void Mirror(bool isMirrored);

    Core::VorskHaptics* _haptics = nullptr;
    const RewardIconFactory* _rewardIconFactory = nullptr;
    std::vector<std::vector<Engine::Ref<RewardItemView>>> _items; // by row
    Engine::Ref<Engine::Rect> _previousRect;
    std::vector<ConsumableAmount> _previousReward;
    Engine::Connection _closed;
};
BOOST_DESCRIBE_STRUCT(ChestContentTab, (),
                      (rectTransform, _rewardItemView, _buttonView, containers, tooltipBg, tooltipsBgs,
                       layoutGroup, animation, toolTipIn, toolTipInNX, LayoutWidth))

} // namespace Vorsk::Shared
