/*
 * Animates a tab between chosen and not chosen, and hands its two backgrounds to the gradient
 * lookup for restyling.
 */
#include "world/screens/NavBarButton.h"

#include "engine/stage/Tween.h"

namespace Vorsk::World
{

void NavBarButton::ChangeState(bool isChosen)
{
    constexpr float seconds = 0.35f;
    constexpr float narrow = 175;
    constexpr float wide = 380;
    animator->Play(isChosen ? inClip : outClip);
    // With one tab of five chosen, the minimal widths add up to 380 + 4 * 175 = 1080.
    Engine::TweenValue(*tab, tab->MinimalSize.x, isChosen ? wide : narrow, seconds);
    for (const auto& group : {activeBg, textBg})
        Engine::TweenValue(*group, group->Alpha, isChosen ? 1 : 0, seconds);
}

void NavBarButton::SetStyle(const Shared::UIGradientLookup& gradients, Shared::UIStyleSetup style)
{
    gradients.SetupImage(*bgDisable, style);
    gradients.SetupImage(*bgEnabled, style);
}

} // namespace Vorsk::World
