/*
 * Shows the state of a booster button by switching its parts on and off. Each method sets only the
 * parts it names and leaves the others as they were, so the order of calls matters. ToggleUnlocked
 * comes first and SetAmount then adds the number.
 */
#include "game/hud/BoosterInGameItemView.h"

#include <string>

namespace Vorsk::Game
{

void BoosterInGameItemView::ToggleLocked()
{
    locked->SetActive(true);
    unlocked->SetActive(false);
    freeBanner->SetActive(false);
    addIcon->SetActive(false);
}

void BoosterInGameItemView::ToggleUnlocked()
{
    unlocked->SetActive(true);
    locked->SetActive(false);
    freeBanner->SetActive(false);
    addIcon->SetActive(false);
}

void BoosterInGameItemView::ToggleFreeBooster()
{
    unlocked->SetActive(true);
    freeBanner->SetActive(true);
    locked->SetActive(false);
    amountObject->SetActive(false);
    addIcon->SetActive(false);
}

void BoosterInGameItemView::ToggleAddBooster()
{
    unlocked->SetActive(true);
    addIcon->SetActive(true);
    locked->SetActive(false);
    freeBanner->SetActive(false);
    amountObject->SetActive(false);
}

void BoosterInGameItemView::SetAmount(int value)
{
    // Touches neither the lock nor the add icon, so ToggleUnlocked must have cleared them before.
    amount->Content = std::to_string(value);
    freeBanner->SetActive(false);
    amountObject->SetActive(true);
}

void BoosterInGameItemView::ShakeLock(int level)
{
    unlockLevel->String.Arguments = {std::to_string(level)};
    unlockBanner->SetActive(true);
    lockMotion->Play();
}

} // namespace Vorsk::Game
