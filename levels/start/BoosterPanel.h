#pragma once

#include "economy/Consumables.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/motion/Clip.h"
#include "ui/controls/ButtonView.h"
#include "ui/views/CountdownText.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Shared
{

// One booster that can be taken into the level: owned, chosen, missing, free for a time, or locked.
class PreGameBoosterItemView : public Engine::Component
{
public:
    Engine::Ref<ButtonView> buttonView;
    Engine::Ref<Engine::Object> unselectedBg;
    Engine::Ref<Engine::Object> selectedBg;
    Engine::Ref<Engine::Object> unselectedBoosterAmount;
    Engine::Ref<Engine::Object> selectedBoosterAmount;
    Engine::Ref<Engine::Object> emptyBoosterAmount;
    Engine::Ref<Engine::Text> amountLabel;
    Engine::Ref<Engine::Object> infiniteBooster;
    Engine::Ref<CountdownText> infiniteText;
    Engine::Ref<Engine::Image> lockIcon;
    Engine::Ref<Engine::Image> normalIcon;
    Engine::Ref<Engine::ClipPlayer> lockMotion;
    Engine::Ref<Engine::LocalizedText> unlockLevel;

    void ResetBooster();
    void LockBooster();
    // Says which level unlocks it.
    void ShakeLock(std::int32_t level);
    // Chosen, or not any more; also while it is locked.
    void ToggleBooster();
    // A locked one keeps its look.
    void SetBoosterAmount(std::int32_t count);
    void SetBoosterAmount(ConsumableAmount::TimeSpan timeLeft);
    void ForceDisableEmptyAmount() { emptyBoosterAmount->SetActive(false); }
    // The booster appears in the place of its lock.
    void FadeLock();

private:
    void ShowChosen(bool isChosen);

    bool _isActive = false;
    bool _isLocked = false;
};
BOOST_DESCRIBE_STRUCT(PreGameBoosterItemView, (),
                      (buttonView, unselectedBg, selectedBg, unselectedBoosterAmount, selectedBoosterAmount,
                       emptyBoosterAmount, amountLabel, infiniteBooster, infiniteText, lockIcon, normalIcon,
                       lockMotion, unlockLevel))

// The boosters before a level, in the order of their group.
class BoosterPanel : public Engine::Component
{
public:
    std::vector<Engine::Ref<PreGameBoosterItemView>> boosterViews;

    const std::vector<Engine::Ref<PreGameBoosterItemView>>& BoosterViews() const { return boosterViews; }
    // None for what is no booster before a level.
    PreGameBoosterItemView* FetchBooster(Consumable booster) const;
    template <class Amount>
    void SetBoosterAmount(Consumable booster, Amount amount)
    {
        FetchBooster(booster)->SetBoosterAmount(amount);
    }
    void ToggleBooster(Consumable booster) { FetchBooster(booster)->ToggleBooster(); }
    void ResetBooster(Consumable booster) { FetchBooster(booster)->ResetBooster(); }
    void BoosterLock();
};
BOOST_DESCRIBE_STRUCT(BoosterPanel, (), (boosterViews))

} // namespace Vorsk::Shared
