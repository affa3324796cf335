#pragma once

#include "engine/base/Event.h"
#include "ui/screen/WorldInputToggler.h"

#include <array>

namespace Vorsk::Shared
{

class GlobalInputHandler;

// Who has seen enough touches the screen, and what is being shown goes on faster, until it wants something of
// him.
class FastForward
{
public:
    FastForward(Engine::Stage& stage, GlobalInputHandler& touches, WorldInputToggler& input)
        : _stage(stage)
        , _touches(touches)
        , _input(input)
    {
    }

    // For as long as a show lasts. Shows may overlap.
    DeferredAction Allow();

private:
    void End();

    Engine::Stage& _stage;
    GlobalInputHandler& _touches;
    WorldInputToggler& _input;
    int _shows = 0;
    float _usual = 1;
    std::array<Engine::Connection, 2> _connections;
};

} // namespace Vorsk::Shared
