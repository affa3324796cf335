#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/motion/Clip.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Game
{

// The button of a booster. It is locked, or shows how many the player owns, that the first one is free, or
// that there are more to buy.
class BoosterInGameItemView : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> locked;
    Engine::Ref<Engine::Object> unlocked;
    Engine::Ref<Engine::Object> freeBanner;
    Engine::Ref<Engine::Object> amountObject;
    Engine::Ref<Engine::Object> addIcon;
    Engine::Ref<Engine::Object> gameTutorialHand;
    Engine::Ref<Engine::Text> amount;
    Engine::Ref<Shared::ButtonView> button;
    Engine::Ref<Engine::ClipPlayer> lockMotion;
    Engine::Ref<Engine::Object> unlockBanner;
    Engine::Ref<Engine::LocalizedText> unlockLevel;

    void ToggleLocked();
    void ToggleUnlocked();
    void ToggleFreeBooster();
    void ToggleAddBooster();
    void SetAmount(int value);
    // Refuses, and says which level opens it.
    void ShakeLock(int level);

    void EnableTutorialHand() { gameTutorialHand->SetActive(true); }
    void DisableTutorialHand() { gameTutorialHand->SetActive(false); }

    Shared::ButtonView& Button() const { return *button; }
};
BOOST_DESCRIBE_STRUCT(BoosterInGameItemView, (),
                      (locked, unlocked, freeBanner, amountObject, addIcon, gameTutorialHand, amount, button,
                       lockMotion, unlockBanner, unlockLevel))

} // namespace Vorsk::Game
