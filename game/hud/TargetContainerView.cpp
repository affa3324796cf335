/*
 * Shows the goals of a level in a layout that fits their number, or a pet layout, and later the
 * reward in their place. SetupGoals records in _activeTargets which view stands for which type and
 * colour. UpdateGoal, FinnishGoal and GetTargetByType look their view up there, so they depend on
 * the goals having been set up first.
 */
#include "game/hud/TargetContainerView.h"

#include "core/audio/AudioService.h"
#include "engine/base/Errors.h"
#include "switcher/items/Goals.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/screen/ExtensionMethods.h"
#include "ui/screen/UIUtils.h"

#include <algorithm>
#include <string>

namespace Vorsk::Game
{

namespace
{

constexpr float bounce = 0.25f;

} // namespace

// Null switches the goal layouts off. The list of active targets is emptied as well, since its
// views belong to the layout that was left.
void TargetContainerView::ShowLayout(Engine::Object* layout)
{
    for (const auto& other : layouts)
        other->SetActive(other == layout);
    petLayout->SetActive(petLayout == layout);
    _activeTargets.clear();
}

void TargetContainerView::SetupGoals(const std::vector<Switcher::Goal>& goals)
{
    // Goals beyond the number of layouts are left out, and Find throws for them.
    const std::size_t count = std::min(goals.size(), layouts.size());
    ShowLayout(count ? layouts[count - 1].Get() : nullptr);
    // The layouts hold 1, 2, 3 and so on targets, which lie in one flat list in that order. For
    // three goals this gives 3, so targets 3, 4 and 5 are used after the 1 + 2 of the smaller
    // layouts.
    const std::size_t first = count ? count * (count - 1) / 2 : 0;
    for (std::size_t i = 0; i < count; ++i)
    {
        GameTargetView& target = *targets[first + i];
        _activeTargets.emplace_back(Switcher::GridItemTypeColor{goals[i].Type, goals[i].Color}, target);
        target.SetupGoal(goals[i], *_goalIconFactory);
        // A goal may be complete from the start; then the checkmark replaces the number just
        // written.
        if (goals[i].IsCompleted())
            target.SetupCheckmark();
    }
}

void TargetContainerView::SetupPet(Switcher::ZandorModeType type)
{
    // No targets are active after this, so GetTargetByType falls back to the place of the
    // container.
    ShowLayout(petLayout.Get());
    targetTopLabel->String = type == Switcher::ZandorModeType::Lure ? groltString : saveString;
}

GameTargetView& TargetContainerView::Find(Switcher::GridItemType type, Switcher::GridColor color) const
{
    const Switcher::GridItemTypeColor look{type, color};
    const auto found =
        std::ranges::find(_activeTargets, look, [](const auto& target) { return target.first; });
    if (found == _activeTargets.end())
        throw Engine::ArgumentError("No goal is shown for " + look.ToString() + ".");
    return *found->second;
}

void TargetContainerView::UpdateGoal(Switcher::GridItemType type, Switcher::GridColor color, int amount)
{
    const GameTargetView& target = Find(type, color);
    Engine::Object& icon = target.targetIcon->Owner();
    if (const auto* effect = _effectPlayer->GetParticleData(Shared::CanvasParticleType::SwitcherTargetUpdate))
        _effectPlayer
            ->SpawnParticle(effect->mainEffect, icon.WorldPosition(),
                            Shared::CanvasParticleRenderOrder::Front)
            .Owner()
            .Destroy(1);
    Shared::BounceRect(icon, bounce);
    // More may be collected than was asked for, so a negative rest is shown as 0. The checkmark
    // isn't set here but by FinnishGoal.
    target.targetLabel->Content = std::to_string(std::max(amount, 0));
}

void TargetContainerView::FinnishGoal(Switcher::GridItemType type, Switcher::GridColor color)
{
    GameTargetView& target = Find(type, color);
    Shared::BounceRect(target.targetIcon->Owner(), bounce);
    _audioService->PlayEvent(Audio::AudioEvents::TargetReached);
    target.SetupCheckmark();
}

void TargetContainerView::SetupReward()
{
    targetContainer->SetActive(false);
    rewardContainer->SetActive(true);
}

void TargetContainerView::UpdateRewardLabel(int amount)
{
    rewardLabel->Content = Shared::WithThousandsApart(amount);
    // The label follows each call, but a punch that is still playing is left to finish, so that
    // quick calls don't pile scale upon scale.
    if (_stackTweener && _stackTweener->IsPlaying())
        return;
    const Engine::Vec3f punch = Engine::Vec3f{1, 1, 1} * coinScalePunch;
    _stackTweener = Engine::PunchScale(*coinStack, punch, coinScaleDuration, 5, coinScaleElastic);
}

Engine::Vec3f TargetContainerView::GetTargetByType(Switcher::GridItemType type) const
{
    // Colour is ignored: of several goals of one type, the first whose view is active gives the
    // place.
    const auto found =
        std::ranges::find_if(_activeTargets, [type](const auto& target)
                             { return target.first.Type == type && target.second->Owner().IsActive(); });
    return found == _activeTargets.end() ? targetConTarget->Owner().WorldPosition()
                                         : found->second->targetIcon->Owner().WorldPosition();
}

} // namespace Vorsk::Game
