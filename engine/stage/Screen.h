#pragma once

#include "engine/base/Event.h"
#include "engine/base/Vector.h"

namespace Engine
{

// The screen that the stage is shown on, in its own pixels; (0, 0) is the lower left corner. The window keeps
// it up to date, a test sets it.
struct Screen
{
    Vec2f Size{1080, 1920};
    // The part that no notch, rounded corner or system bar covers.
    Vec2f SafeMin{0, 0};
    Vec2f SafeMax{1080, 1920};

    Event<> Resized;
    // Whether the player looks at the game.
    Event<bool> FocusChanged;
};

} // namespace Engine
