/*
 * Moves the stage's time scale by one step per key press, within fixed limits.
 */
#include "developer/diagnostics/DevKeybindManager.h"

#include "engine/stage/Stage.h"

#include <SDL_keycode.h>

#include <algorithm>
#include <cmath>

namespace Vorsk::Developer
{

void DevKeybindManager::Tick()
{
    const Engine::Input& input = _stage.Input;
    if (input.TypesInto != 0)
        return;
    const int steps = int(input.WentDown(SDLK_PERIOD)) - int(input.WentDown(SDLK_COMMA));
    float& scale = _stage.Clock.TimeScale;
    // The limits hold without a key press too: a scale set elsewhere to 3 comes back to 1.8.
    const float wanted = std::clamp(scale + float(steps) * TimeScaleStep, MinTimeScale, MaxTimeScale);
    if (std::abs(wanted - scale) > 0.01f)
        scale = wanted;
}

} // namespace Vorsk::Developer
