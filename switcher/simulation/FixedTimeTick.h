#pragma once

#include "engine/base/Clock.h"
#include "switcher/simulation/FixedTime.h"

namespace Vorsk::Switcher
{

class IFixedTickable
{
public:
    virtual ~IFixedTickable() = default;
    virtual void Tick(FixedTime time) = 0;
    // How much of the next tick has passed, from 0 to 1: views stand between two ticks.
    virtual void UpdateInterpolated(float alpha) = 0;
};

// Turns the real time of frames into whole ticks. A slow device plays slower rather than catching up.
class FixedTimeTick
{
public:
    FixedTimeTick(const Engine::IClock& clock, float simulationHz, float maxFrameTime, int maxUpdatesPerFrame,
                  IFixedTickable& tickable);

    void Start() { _stopwatch.Start(); }
    // Once a frame. A time scale of 0 pauses the simulation.
    void Update(float timeScale);
    // Ticks count from 1 again, as a replay needs it; the running time goes on.
    void Reset();

    float FixedDeltaTime() const { return _dt; }
    int TickCount() const { return _tickCount; }

    int MaxUpdatesPerFrame;

private:
    Engine::Stopwatch _stopwatch;
    float _currentTime = 0;
    float _accumulator = 0;
    float _dt;
    float _time = 0;
    int _tickCount = 0;
    float _maxFrameTime;
    IFixedTickable& _tickable;
};

} // namespace Vorsk::Switcher
