#pragma once

#include "engine/base/Curve.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/petboard/ZandorSimulationSettings.h"

namespace Vorsk::Game
{

// The tuning values of a level in the game: those of the rules, and those that only change how it looks.
struct SwitcherGameSettings
{
    // A hinted pair leans towards each other twice, swelling and glowing.
    Switcher::SwitcherSimulationValues Simulation{
        .hintSystemMovementCurve = {{{0, 0}, {0.3f, 0.12f}, {0.6f, 0}, {0.9f, 0.12f}, {1.2f, 0}}},
        .hintSystemScaleCurve = {{{0, 1}, {0.3f, 1.08f}, {0.6f, 1}, {0.9f, 1.08f}, {1.2f, 1}}},
        .hintHighlightMultiplier = {{{0, 1}, {0.3f, 1.35f}, {0.6f, 1}, {0.9f, 1.35f}, {1.2f, 1}}}};

    Switcher::ZandorSimulationValues Pets;

    // A slow device plays slower rather than catching up.
    float MaxFrameTime = 0.25f;
    int MaxUpdatesPerFrame = 5;

    // How much longer and thinner a piece gets by its speed, as a part of the fastest.
    Engine::Curve GravityStretchCurve{{{0, 0, 0, 0}, {0.3f, 0.04f, 0.15f, 0.15f}, {1, 0.1f, 0, 0}}};

    // Ripples: how far items are pushed, in cells, and for how many seconds.
    int SinglePointRippleSize = 1;
    float SinglePointRippleTime = 0.5f;
    float SinglePointRippleMagnitude = 0.25f;
    float BombBombMagnitude = 0.4f;
    float BombBombTime = 0.5f;
    float BombMagnitude = 0.35f;
    float BombTime = 0.5f;
    float ColorBombMagnitude = 0.4f;
    float ColorBombTime = 0.5f;
    // Over the time of a ripple, and by the distance in cells.
    Engine::Curve RippleGlobalMovementCurve{{{0, 0}, {0.5f, 0.5f}, {1, 0}}};
    Engine::Curve RippleGlobalDistanceCurve{{{0, 1}, {5, 0}}};
};

} // namespace Vorsk::Game
