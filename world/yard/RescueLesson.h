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

class MetaTextTutorialPop;

// The first time that the player's pet is gone: only the way to get it back stays bright.
class RescueLesson
{
public:
    RescueLesson(Shared::AboveDimmer& dimmer, MetaTextTutorialPop& tutorial,
                 Shared::PlayButtonView& playButton, Shared::GroltToasterView& grolter,
                 Shared::TutorialFunnelManager& funnel)
        : _dimmer(dimmer)
        , _tutorial(tutorial)
        , _playButton(playButton)
        , _grolter(grolter)
        , _funnel(funnel)
    {
    }

    void Teach();

private:
    void End();

    Shared::AboveDimmer& _dimmer;
    MetaTextTutorialPop& _tutorial;
    Shared::PlayButtonView& _playButton;
    Shared::GroltToasterView& _grolter;
    Shared::TutorialFunnelManager& _funnel;
    Engine::Connection _setsOut;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
