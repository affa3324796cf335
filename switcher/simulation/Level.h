#pragma once

#include "core/Random.h"
#include "switcher/board/DefaultMatcher.h"
#include "switcher/board/ItemStore.h"
#include "switcher/board/LevelData.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/GridItemFactory.h"
#include "switcher/simulation/FixedTime.h"
#include "switcher/simulation/SwitcherMoves.h"
#include "switcher/simulation/UserInput.h"

namespace Engine
{
class FrameClock;
}

namespace Vorsk::Switcher
{

class SwitcherSimulation;

struct LevelOptions
{
    int Seed = 0; // in place of a level's seed of 0
    bool IsFullyHeadless = false;
};

// One playable level with everything that belongs to it, built from a level file. It runs without a window:
// give it inputs, tick it, and it ends the same way for the same seed and inputs.
class Level
{
public:
    virtual ~Level();
    Level(const Level&) = delete;
    Level& operator=(const Level&) = delete;

    // A scripted move: counted, without a swap.
    virtual void TestMakeMove() { Moves.MakeMove(); }

    // Once, before the first tick.
    virtual void PostStart() {}
    // Hands the inputs to the next tick. Those of a replay are taken also while the game is locked.
    void Tick(bool isReplay = false);
    // A tick and a frame of the same length: for shuffles, boosters and curtains, which take their time in
    // frames.
    void PlayFrame(bool isReplay = false);
    void TickUntilIdle();
    // Without inputs: those that wait stay where they are.
    void TickForTicks(int ticks);
    int TickCount() const { return _time.TickCount; }

    SwitcherSimulation& GetSimulation() { return _simulation; }

protected:
    // The simulation is a part of the derived level, and made after this one.
    Level(SwitcherSimulation& simulation, LevelData data, const SwitcherSimulationValues& values,
          Engine::FrameClock& clock, int seed);

    LevelData _data;
    SwitcherSimulationSettings _settings;
    DefaultMatcher _matcher;
    Engine::FrameClock& _clock;
    ItemStore _items;
    GridItemFactory _factory;

public:
    Core::MersenneTwisterRandom Random;
    SwitcherMoves Moves;
    UserInput Input;

private:
    void Tick(UserInput& input, bool isReplay);

    SwitcherSimulation& _simulation;
    FixedTime _time;
};

} // namespace Vorsk::Switcher
