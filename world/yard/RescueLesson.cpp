/*
 * Dims the home screen except for the play button, the tutorial text and the toaster. Teach sets
 * this up and listens for one press of the play button, which runs End: the lesson is marked
 * finished and the screen is put back.
 */
#include "world/yard/RescueLesson.h"

#include "analytics/TutorialFunnelManager.h"
#include "engine/stage/Object.h"
#include "levels/start/PlayButtonView.h"
#include "people/social/GroltToasterView.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/tutorial/TutorialPanelView.h"
#include "world/screens/MetaTextTutorialPop.h"
#include "world/unlocks/HomeLessons.h"

namespace Vorsk::World
{

void RescueLesson::Teach()
{
    _tasks.Start(_dimmer.EnableDimmer(false));
    _funnel.TutorialFunnel(Shared::TutorialFunnelSteps::FirstSaveTutorial);
    auto& panel = _tutorial.ShowTextTutorial(MetaTutorialTextKey::EnemyTeamGroltPet);
    for (Engine::Object* lifted : {&_playButton.Owner(), &panel.Owner(), &_grolter.Owner()})
        _dimmer.AttachAsChild(*lifted);
    // The toaster is lifted to be seen, not pressed, until End gives its input back.
    _grolter.DisableInput = true;
    _setsOut = _playButton.AddListenerOnce([this] { End(); });
}

void RescueLesson::TeachAgain()
{
    if (_lessons.IsDue(Shared::FeatureId::FirstRescue))
        Teach();
}

void RescueLesson::End()
{
    _lessons.Finish(Shared::FeatureId::FirstRescue);
    _dimmer.ForceDetachAll(); // its buttons stay on the screen
    _tasks.Start(_dimmer.DisableDimmer(true));
    _tutorial.CloseTutorialTextPop();
    _grolter.DisableInput = false;
}

} // namespace Vorsk::World
