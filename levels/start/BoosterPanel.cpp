/*
 * Switches the parts of a booster's button on and off for each state it can be in, and finds the
 * button that belongs to a booster. The lock flag governs the rest: after LockBooster both
 * SetBoosterAmount overloads return at once, until ResetBooster clears the flag. FadeLock changes
 * the icons alone and leaves the flag as it is.
 */
#include "levels/start/BoosterPanel.h"

#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"

#include <algorithm>
#include <chrono>
#include <string>

namespace Vorsk::Shared
{

namespace
{

constexpr ConsumableAmount::TimeSpan longestShown = std::chrono::days(3);
constexpr float lockSeconds = 0.35f;

} // namespace

void PreGameBoosterItemView::ShowChosen(bool isChosen)
{
    _isActive = isChosen;
    selectedBoosterAmount->SetActive(isChosen);
    selectedBg->SetActive(isChosen);
    unselectedBoosterAmount->SetActive(!isChosen);
    unselectedBg->SetActive(!isChosen);
    // The marks for none left and for free time go too, so an amount must be set after this call,
    // not before it.
    emptyBoosterAmount->SetActive(false);
    infiniteBooster->SetActive(false);
}

void PreGameBoosterItemView::ResetBooster()
{
    _isLocked = false;
    unlockLevel->Owner().SetActive(false);
    ShowChosen(false);
    // A fade that still runs would go on writing the alpha, so it ends before the tint is put
    // back.
    Engine::Tweens::Of(*normalIcon).Kill(*normalIcon);
    lockIcon->Owner().SetActive(false);
    normalIcon->Owner().SetActive(true);
    normalIcon->Tint = {};
}

void PreGameBoosterItemView::LockBooster()
{
    _isLocked = true;
    ShowChosen(false);
    // ShowChosen(false) has just turned this on, and a locked booster shows no count.
    unselectedBoosterAmount->SetActive(false);
    Engine::Tweens::Of(*lockIcon).Kill(*lockIcon);
    lockIcon->Owner().SetActive(true);
    lockIcon->Tint = {};
    normalIcon->Owner().SetActive(false);
}

void PreGameBoosterItemView::ShakeLock(std::int32_t level)
{
    unlockLevel->String = {.Key = "PlayPopup_Level", .Arguments = {std::to_string(level)}};
    unlockLevel->Owner().SetActive(true);
    lockMotion->Play();
}

void PreGameBoosterItemView::ToggleBooster()
{
    ShowChosen(!_isActive);
}

void PreGameBoosterItemView::SetBoosterAmount(std::int32_t count)
{
    if (_isLocked)
        return;
    infiniteBooster->SetActive(false);
    emptyBoosterAmount->SetActive(count == 0);
    unselectedBoosterAmount->SetActive(count != 0);
    amountLabel->Content = std::to_string(count);
}

void PreGameBoosterItemView::SetBoosterAmount(ConsumableAmount::TimeSpan timeLeft)
{
    // With no time left nothing changes, so a count that was set before stays visible.
    if (_isLocked || timeLeft <= timeLeft.zero())
        return;
    _isActive = true;
    selectedBg->SetActive(true);
    unselectedBg->SetActive(false);
    emptyBoosterAmount->SetActive(false);
    unselectedBoosterAmount->SetActive(false);
    infiniteBooster->SetActive(true);
    // Five days left are passed on as three; shorter times go through unchanged.
    infiniteText->SetExpireTimeSpan(std::min(timeLeft, longestShown));
}

void PreGameBoosterItemView::FadeLock()
{
    lockIcon->Tint.a = 1;
    Engine::TweenValue(*lockIcon, lockIcon->Tint.a, 0, lockSeconds);
    // LockBooster switched this icon off, so it has to be on again before its alpha can be seen to
    // rise.
    normalIcon->Owner().SetActive(true);
    normalIcon->Tint.a = 0;
    Engine::TweenValue(*normalIcon, normalIcon->Tint.a, 1, lockSeconds);
}

PreGameBoosterItemView* BoosterPanel::FetchBooster(Consumable booster) const
{
    // The place in the group is also the index in boosterViews, so both must keep the same order
    // and each booster of the group needs a view. The panel's other methods use the result without
    // a check and must be given a booster of this group.
    const auto found = std::ranges::find(CurrencyGroup::PreGameBoosters, booster);
    return found == CurrencyGroup::PreGameBoosters.end()
               ? nullptr
               : boosterViews[static_cast<std::size_t>(found - CurrencyGroup::PreGameBoosters.begin())].Get();
}

void BoosterPanel::BoosterLock()
{
    for (const auto& each : boosterViews)
        each->LockBooster();
}

} // namespace Vorsk::Shared
