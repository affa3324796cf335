/*
 * Registers the controls together with two components from ui/screen. A new component needs its
 * include above and its own line in AddControls.
 */
#include "ui/controls/Registration.h"

#include "engine/stage/ComponentType.h"
#include "ui/controls/ButtonInteractionTracker.h"
#include "ui/controls/ButtonLook.h"
#include "ui/controls/ButtonView.h"
#include "ui/controls/FadingView.h"
#include "ui/controls/NotificationBubbleView.h"
#include "ui/controls/PressMotion.h"
#include "ui/controls/SelectButton.h"
#include "ui/controls/SettingsContainerView.h"
#include "ui/controls/SpriteSwapper.h"
#include "ui/controls/TabbedView.h"
#include "ui/controls/ToggleableView.h"
#include "ui/screen/CanvasCamera.h"
#include "ui/screen/LazyPrefab.h"

namespace Vorsk::Shared
{

void AddControls(Engine::ComponentRegistry& components)
{
    components.Add<ButtonView>();
    components.Add<ButtonLook>();
    components.Add<PressMotion>();
    components.Add<ButtonInteractionTracker>();
    components.Add<NotificationBubbleView>();
    components.Add<FadingView>();
    components.Add<SelectButton>();
    components.Add<SpriteSwapper>();
    components.Add<TabbedView>();
    components.Add<ToggleableView>();
    // Comes from ToggleableView.h, which holds two components.
    components.Add<ClickToHideBehaviour>();
    // TabbedViewTabData and the like have no line here, because they are plain data inside a
    // component and not components themselves.
    components.Add<SettingsContainerView>();
    components.Add<LazyPrefab>();
    components.Add<CanvasCamera>();
}

} // namespace Vorsk::Shared
