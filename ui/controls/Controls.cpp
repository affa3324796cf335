/*
 * Registers two components for buttons, ButtonView and PressMotion, with the registry that it is
 * given.
 */
#include "ui/controls/Controls.h"

#include "engine/stage/ComponentType.h"
#include "ui/controls/ButtonView.h"
#include "ui/controls/PressMotion.h"

namespace Vorsk::Shared
{

void AddControls(Engine::ComponentRegistry& components)
{
    components.Add<ButtonView>();
    components.Add<PressMotion>();
}

} // namespace Vorsk::Shared
