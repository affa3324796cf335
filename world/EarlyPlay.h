#pragma once

#include "engine/base/EntryPoints.h"

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
class AboveDimmer;
class WorldInputToggler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeScreenView;
class QueuedEventPopups;

// Remembers a touch on the play button while home still shows something by itself. It counts when home is
// free, unless something has come up that wants the player first.
class EarlyPlay final : public Engine::ITickable
{
public:
    EarlyPlay(const Engine::Stage& stage, HomeScreenView& home, const Shared::WorldInputToggler& input,
              const Shared::AboveDimmer& lessons, const QueuedEventPopups& homecoming)
        : _stage(stage)
        , _home(home)
        , _input(input)
        , _lessons(lessons)
        , _homecoming(homecoming)
    {
    }

    void Tick() override;

private:
    const Engine::Stage& _stage;
    HomeScreenView& _home;
    const Shared::WorldInputToggler& _input;
    const Shared::AboveDimmer& _lessons;
    const QueuedEventPopups& _homecoming;
    bool _isWanted = false;
};

} // namespace Vorsk::World
