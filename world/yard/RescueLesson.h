#pragma once

#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"

namespace Vorsk::Shared
{
class AboveDimmer;
class GroltToasterView;
class PlayButtonView;
class TutorialFunnelManager;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeLessons;
class MetaTextTutorialPop;

// The first time that the player's pet is gone: only the way to get it back stays bright.
class RescueLesson
{
public:
    RescueLesson(Shared::AboveDimmer& dimmer, MetaTextTutorialPop& tutorial,
                 Shared::PlayButtonView& playButton, Shared::GroltToasterView& grolter,
                 Shared::TutorialFunnelManager& funnel, HomeLessons& lessons)
        : _dimmer(dimmer)
        , _tutorial(tutorial)
        , _playButton(playButton)
        , _grolter(grolter)
        , _funnel(funnel)
        , _lessons(lessons)
    {
    }

    void Teach();
    // For who closed the game while his pet was being lured.
    void TeachAgain();

private:
    void End();

    Shared::AboveDimmer& _dimmer;
    MetaTextTutorialPop& _tutorial;
    Shared::PlayButtonView& _playButton;
    Shared::GroltToasterView& _grolter;
    Shared::TutorialFunnelManager& _funnel;
    HomeLessons& _lessons;
    Engine::Connection _setsOut;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
