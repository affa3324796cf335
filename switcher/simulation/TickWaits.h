#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Task.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <vector>

namespace Vorsk::Switcher
{

// Waits that end with a tick instead of after real time, so that a flow goes on in the same tick on every
// device.
class TickWaits
{
public:
    // Ends at the end of the first tick with at least this number.
    Engine::Task<> UntilTick(int tick);
    // Ends at the end of the first tick in which the condition holds.
    Engine::Task<> Until(std::function<bool()> condition);

    // The last step of every tick. The newest waits end first; those that begin meanwhile wait for the next
    // tick.
    void Resolve(int tick);

    bool IsEmpty() const { return std::ranges::count(_entries, nullptr) == std::ssize(_entries); }

private:
    struct Entry
    {
        int Tick = 0;
        const std::function<bool()>* Condition = nullptr;
        Engine::Completion<> Due;
    };
    Engine::Task<> WaitAsync(int tick, std::function<bool()> condition);

    // Each entry lives in the frame of its flow; an empty place is left where a flow was dropped.
    std::vector<Entry*> _entries;
};

} // namespace Vorsk::Switcher
