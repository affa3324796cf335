#pragma once

#include "engine/base/Event.h"
#include "engine/base/Vector.h"

#include <algorithm>

namespace Engine
{

// Interfaces are laid out for this screen. All of it fits on every other one: a longer phone has more above
// and below, a tablet or a wide window more at the sides.
inline constexpr Vec2f ReferenceScreen{1080, 1920};

// The screen that the stage is shown on, in its own pixels; (0, 0) is the lower left corner. The window keeps
// it up to date, a test sets it.
struct Screen
{
    Vec2f Size{1080, 1920};
    // The part that no notch, rounded corner or system bar covers.
    Vec2f SafeMin{0, 0};
    Vec2f SafeMax{1080, 1920};

    // How many pixels of the reference screen each pixel stands for.
    float UnitsPerPixel() const { return std::max(ReferenceScreen.x / Size.x, ReferenceScreen.y / Size.y); }

    Event<> Resized;
    // Whether the player looks at the game. Without that no time passes, nothing is drawn and nothing may be
    // heard; who has something to save does so now, since the game may not come back.
    Event<bool> FocusChanged;
};

} // namespace Engine
