#pragma once

namespace Vorsk::Switcher
{

// One tick of the simulation.
struct FixedTime
{
    float Time = 0; // simulated seconds before this tick
    float FixedDeltaTime = 0;
    int TickCount = 0; // the first tick is 1

    bool operator==(const FixedTime&) const = default;
};

} // namespace Vorsk::Switcher
