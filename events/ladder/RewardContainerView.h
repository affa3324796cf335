#pragma once

#include "core/SerializedDictionary.h"
#include "economy/Rewards.h"
#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/interface/Localization.h"
#include "online/EventId.h"
#include "ui/controls/ButtonView.h"
#include "ui/popups/Popup.h"
#include "ui/views/RewardItemView.h"

#include <boost/describe/class.hpp>

#include <functional>
#include <string>

namespace Vorsk::Shared
{

// A level of a reward ladder: events/LadderBottom, events/LadderMiddle and events/LadderTop.
class RewardContainerView : public Engine::Component
{
public:
    Engine::Ref<Engine::Rect> viewRect; // beside which a chest tells what is in it
    Engine::Ref<RewardItemView> rewardItemView;
    Engine::Ref<Engine::Object> checkmark;
    Engine::Ref<Engine::Object> lockImg;
    Engine::Ref<Engine::Text> number;
    Engine::Ref<Engine::Object> numberSlotEmpty;
    Engine::Ref<Engine::Object> numberSlotFull;
    Engine::Ref<Engine::Image> background;
    Core::SerializedDictionary<Online::EventId, Engine::Asset<Engine::Sprite>> backgrounds;
    Engine::Ref<ButtonView> button;
    // For what a level can bring beyond its reward.
    Engine::Ref<Engine::LocalizedText> bonusCoinsText;
    Engine::Ref<ButtonView> infoButtonView;
    // Behind the number in a duel's ladder.
    Engine::Ref<Engine::Object> duelCoin;
    Engine::Ref<Engine::Object> duelCoinShadow;

    // Raises a KeyNotFoundError for an event without a ladder.
    void SetupBackground(Online::EventId id) { background->Picture = backgrounds.at(id); }
    // A touch on a chest asks what is in it.
    void Initialise(std::function<void(const Reward& reward, Engine::Rect& rect)> showRewardCallback,
                    const std::string& levelNumber, const Reward& reward);
    void SetLockState(bool locked);
    void SetNumberState(bool isEnabled);
    void SetHasReached(bool reached);
    void SetupBonusCoins(int coins);
    void SetupBonusPopup(Popup& popup);

private:
    Engine::Connection _clicked;
    Engine::Connection _infoClicked;
};
BOOST_DESCRIBE_STRUCT(RewardContainerView, (),
                      (viewRect, rewardItemView, checkmark, lockImg, number, numberSlotEmpty, numberSlotFull,
                       background, backgrounds, button, bonusCoinsText, infoButtonView, duelCoin,
                       duelCoinShadow))

} // namespace Vorsk::Shared
