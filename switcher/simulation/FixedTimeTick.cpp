/*
 * Adds each frame's scaled time to an accumulator and pays it out in ticks of fixed length, then
 * passes the rest on as a fraction for drawing.
 */
#include "switcher/simulation/FixedTimeTick.h"

#include <algorithm>

namespace Vorsk::Switcher
{

FixedTimeTick::FixedTimeTick(const Engine::IClock& clock, float simulationHz, float maxFrameTime,
                             int maxUpdatesPerFrame, IFixedTickable& tickable)
    : MaxUpdatesPerFrame(maxUpdatesPerFrame)
    , _stopwatch(clock)
    , _dt(1 / simulationHz)
    , _maxFrameTime(maxFrameTime)
    , _tickable(tickable)
{
}

void FixedTimeTick::Update(float timeScale)
{
    const auto now = static_cast<float>(_stopwatch.ElapsedSeconds());
    const float frameTime = std::min(now - _currentTime, _maxFrameTime);
    _currentTime = now;
    _accumulator += frameTime * timeScale;

    for (int ticks = 0; _accumulator >= _dt; ++ticks)
    {
        if (ticks >= MaxUpdatesPerFrame)
        {
            // The backlog is dropped, not kept for the next frame: with a limit of 3 and time for
            // 5 ticks, 3 run and 2 are lost.
            _accumulator = 0;
            break;
        }
        _tickable.Tick({_time, _dt, ++_tickCount});
        _time += _dt;
        _accumulator -= _dt;
    }
    _tickable.UpdateInterpolated(_accumulator / _dt);
}

void FixedTimeTick::Reset()
{
    _stopwatch.Restart();
    _currentTime = 0;
    _tickCount = 0;
}

} // namespace Vorsk::Switcher
