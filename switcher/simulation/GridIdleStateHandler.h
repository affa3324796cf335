#pragma once

#include "engine/base/Event.h"
#include "switcher/simulation/FixedTime.h"

#include <algorithm>

namespace Vorsk::Switcher
{

// Knows when the board has settled: every stage that has work in a tick marks the board changed, and the
// first tick in which nobody did makes it idle.
class GridIdleStateHandler
{
public:
    void SetStateChanged()
    {
        _wasChanged = true;
        _isIdle = false;
    }
    // The board also stays busy for some seconds.
    void SetStateChanged(float seconds)
    {
        SetStateChanged();
        _idlePreventionTimer = std::max(_idlePreventionTimer, seconds);
    }

    bool IsGridIdle() const { return _isIdle; }

    // Raised once each time that the board settles; a board that nothing ever touched has not settled.
    const Engine::Event<>& GridIdle() const { return _gridIdle; }
    // Nobody who listens so far hears of it again.
    void ClearIdleState() { _gridIdle.Clear(); }

    void Tick(FixedTime time);

private:
    bool _wasChanged = true;
    bool _isIdle = true;
    float _idlePreventionTimer = 0;
    Engine::Event<> _gridIdle;
};

} // namespace Vorsk::Switcher
