/*
 * Makes the tutorial's component types known to the registry; the arrow's system is no component
 * and is not among them.
 */
#include "ui/tutorial/Registration.h"

#include "engine/stage/ComponentType.h"
#include "ui/tutorial/ArrowPointerSystem.h"
#include "ui/tutorial/GameHandTutorialAnimator.h"
#include "ui/tutorial/TutorialPanelView.h"

namespace Vorsk::Shared
{

void AddTutorial(Engine::ComponentRegistry& components)
{
    components.Add<TutorialArrowView>();
    components.Add<TutorialPanelView>();
    components.Add<GameHandTutorialAnimator>();
}

} // namespace Vorsk::Shared
