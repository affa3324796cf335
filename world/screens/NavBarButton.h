/*
 * Declares one tab of the bar with the parts it animates and restyles. It neither listens to its
 * own button nor knows its page: NavBarView does both and calls ChangeState when the choice moves.
 */
#pragma once

#include "engine/stage/Canvas.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/interface/Layout.h"
#include "engine/stage/motion/Clip.h"
#include "ui/controls/ButtonView.h"
#include "ui/controls/NotificationBubbleView.h"
#include "ui/views/StyledImages.h"

#include <boost/describe/class.hpp>

namespace Vorsk::World
{

// One page in the bar: home/NavButton. The chosen one is wide and says its name.
class NavBarButton : public Engine::Component
{
public:
    Engine::Ref<Shared::NotificationBubbleView> bubbleView;
    Engine::Ref<Shared::ButtonView> button;
    // Faded in together with textBg when the tab is chosen, and out again when it isn't.
    Engine::Ref<Engine::CanvasGroup> activeBg;
    Engine::Ref<Engine::CanvasGroup> textBg;
    Engine::Ref<Engine::Image> icon;
    // Its minimal width is what ChangeState animates.
    Engine::Ref<Engine::LayoutElement> tab;
    Engine::Ref<Engine::ClipPlayer> animator;
    Engine::Asset<Engine::Clip> inClip;
    Engine::Asset<Engine::Clip> outClip;
    // Both backgrounds get the same style, so the tab matches whether it is chosen or not.
    Engine::Ref<Shared::GradientImage> bgDisable;
    Engine::Ref<Shared::GradientImage> bgEnabled;

    void ChangeState(bool isChosen);
    void SetBubbleAmount(int amount) { bubbleView->SetAmount(amount); }
    void SetStyle(const Shared::UIGradientLookup& gradients, Shared::UIStyleSetup style);
    Engine::Rect& GetIconRect() const { return icon->Owner().Get<Engine::Rect>(); }
};
// Members must be named here as well as declared, or reflection won't see them.
BOOST_DESCRIBE_STRUCT(NavBarButton, (),
                      (bubbleView, button, activeBg, textBg, icon, tab, animator, inClip, outClip, bgDisable,
                       bgEnabled))

} // namespace Vorsk::World
