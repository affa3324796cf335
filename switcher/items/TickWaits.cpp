/*
 * Parks flows until a tick number is reached or a condition holds; Resolve completes whichever
 * waits are due.
 */
#include "switcher/items/TickWaits.h"

namespace Vorsk::Switcher
{

Engine::Task<> TickWaits::Until(std::function<bool()> condition)
{
    co_await Wait(*this, 0, &condition);
}

void TickWaits::Resolve(int tick)
{
    // Counting down by index leaves waits added during the loop for the next call, even if the
    // vector reallocates.
    for (std::size_t i = _entries.size(); i-- > 0;)
    {
        Wait* wait = _entries[i];
        if (wait && (wait->_condition ? (*wait->_condition)() : tick >= wait->_tick))
        {
            _entries[i] = nullptr;
            wait->_due.Complete();
        }
    }
    std::erase(_entries, nullptr);
}

} // namespace Vorsk::Switcher
