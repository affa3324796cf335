#pragma once

#include "engine/base/Curve.h"
#include "game/views/EffectPreWarm.h"
#include "switcher/petboard/LevelTuning.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Game
{

// What is played where a level's file is missing or damaged.
struct DefaultLevelSettings
{
    int Seed = 25;
    int GridWidth = 9;
    int GridHeight = 6;
    int ColorCount = 4;
};
BOOST_DESCRIBE_STRUCT(DefaultLevelSettings, (), (Seed, GridWidth, GridHeight, ColorCount))

// The tuning values of a level in the game: those of the rules, which stand in a file of their own, and those
// that only change how it looks, from content/tuning/level.json.
struct SwitcherGameSettings
{
    Switcher::LevelTuning Rules;

    DefaultLevelSettings DefaultLevel;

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

    Game::ReadyEffects ReadyEffects;
};
BOOST_DESCRIBE_STRUCT(SwitcherGameSettings, (),
                      (DefaultLevel, MaxFrameTime, MaxUpdatesPerFrame, GravityStretchCurve,
                       SinglePointRippleSize, SinglePointRippleTime, SinglePointRippleMagnitude,
                       BombBombMagnitude, BombBombTime, BombMagnitude, BombTime, ColorBombMagnitude,
                       ColorBombTime, RippleGlobalMovementCurve, RippleGlobalDistanceCurve, ReadyEffects))

} // namespace Vorsk::Game
