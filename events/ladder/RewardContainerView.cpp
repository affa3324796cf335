/*
 * Switches the parts of one ladder level on and off. RewardLadderView calls Initialise once after
 * creating a level, then sets its lock, number and slot again whenever the ladder is shown.
 */
#include "events/ladder/RewardContainerView.h"

#include "ui/screen/ExtensionMethods.h"

#include <utility>

namespace Vorsk::Shared
{

void RewardContainerView::Initialise(
    std::function<void(const Reward& reward, Engine::Rect& rect)> showRewardCallback,
    const std::string& levelNumber, const Reward& reward)
{
    number->Content = levelNumber;
    // A reward of one amount has nothing to unfold and gets no listener. The listener owns copies
    // of callback and reward, so the caller's list may go away.
    if (reward.CurrencyAmounts.size() > 1)
        _clicked = button->AddListener([this, show = std::move(showRewardCallback), reward]
                                       { show(reward, *viewRect); });
}

void RewardContainerView::SetLockState(bool locked)
{
    checkmark->SetActive(!locked);
    lockImg->SetActive(locked);
}

void RewardContainerView::SetNumberState(bool isEnabled)
{
    number->SetEnabled(isEnabled);
    duelCoin->SetActive(isEnabled);
    duelCoinShadow->SetActive(isEnabled);
}

void RewardContainerView::SetHasReached(bool reached)
{
    numberSlotEmpty->SetActive(!reached);
    numberSlotFull->SetActive(reached);
}

void RewardContainerView::SetupBonusCoins(int coins)
{
    bonusCoinsText->String.Arguments = {WithThousandsApart(coins)};
    bonusCoinsText->Owner().SetActive(true);
}

void RewardContainerView::SetupBonusPopup(Popup& popup)
{
    infoButtonView->Owner().SetActive(true);
    // Keeps a reference to the popup, which therefore has to outlive this listener.
    _infoClicked = infoButtonView->AddListener([&popup] { popup.Show(); });
}

} // namespace Vorsk::Shared
