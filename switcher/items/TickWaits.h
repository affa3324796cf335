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
    // Lives in the frame of the flow that awaits it, so that waiting allocates nothing.
    class [[nodiscard]] Wait
    {
    public:
        Wait(TickWaits& waits, int tick, const std::function<bool()>* condition = nullptr)
            : _waits(waits)
            , _tick(tick)
            , _condition(condition)
        {
            _waits._entries.push_back(this);
        }
        ~Wait() { std::ranges::replace(_waits._entries, this, nullptr); }
        Wait(const Wait&) = delete;
        Wait& operator=(const Wait&) = delete;

        auto operator co_await() { return _due.operator co_await(); }

    private:
        friend TickWaits;

        TickWaits& _waits;
        int _tick;
        const std::function<bool()>* _condition;
        Engine::Completion<> _due;
    };

    // Ends at the end of the first tick with at least this number.
    Wait UntilTick(int tick) { return {*this, tick}; }
    // Ends at the end of the first tick in which the condition holds.
    Engine::Task<> Until(std::function<bool()> condition);

    // The last step of every tick. The newest waits end first; those that begin meanwhile wait for the next
    // tick.
    void Resolve(int tick);

    bool IsEmpty() const { return std::ranges::count(_entries, nullptr) == std::ssize(_entries); }

private:
    std::vector<Wait*> _entries; // an empty place is left where a flow was dropped
};

} // namespace Vorsk::Switcher
