#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/Vector.h"
#include "engine/stage/Ref.h"

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
class AboveDimmer;
class ButtonView;
class WorldInputToggler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeScreenView;
class QueuedEventPopups;

// Remembers which button the player touches while home shows something by itself. It counts when home is
// free, unless something has come up that wants the player first.
class EarlyTap final : public Engine::ITickable
{
public:
    EarlyTap(Engine::Stage& stage, const HomeScreenView& home, const Shared::WorldInputToggler& input,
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
    Shared::ButtonView* ButtonAt(Engine::Vec2f screen) const;
    // Unless it has gone meanwhile.
    void Press(Shared::ButtonView& button) const;

    Engine::Stage& _stage;
    const HomeScreenView& _home;
    const Shared::WorldInputToggler& _input;
    const Shared::AboveDimmer& _lessons;
    const QueuedEventPopups& _homecoming;
    Engine::Ref<Shared::ButtonView> _wanted;
};

} // namespace Vorsk::World
