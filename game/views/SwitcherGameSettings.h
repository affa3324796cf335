#pragma once

#include "engine/base/Curve.h"
#include "switcher/board/SwitcherSimulationSettings.h"

namespace Vorsk::Game
{

// The tuning values of a level in the game: those of the rules, and those that only change how it looks.
struct SwitcherGameSettings
{
    Switcher::SwitcherSimulationValues Simulation;

    // A slow device plays slower rather than catching up.
    float MaxFrameTime = 0.25f;
    int MaxUpdatesPerFrame = 5;

    // How much longer and thinner a piece gets by its speed, as a part of the fastest.
    Engine::Curve GravityStretchCurve{{{0, 0, 0, 0}, {0.3f, 0.04f, 0.15f, 0.15f}, {1, 0.1f, 0, 0}}};
};

} // namespace Vorsk::Game
