/*
 * Parks each wait as an entry in its coroutine's frame, listed by pointer, until Resolve finds its
 * tick reached or its condition true.
 */
#include "switcher/simulation/TickWaits.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Switcher
{

Engine::Task<> TickWaits::UntilTick(int tick)
{
    return WaitAsync(tick, nullptr);
}

Engine::Task<> TickWaits::Until(std::function<bool()> condition)
{
    return WaitAsync(0, std::move(condition));
}

Engine::Task<> TickWaits::WaitAsync(int tick, std::function<bool()> condition)
{
    Entry entry{tick, condition ? &condition : nullptr, {}};
    struct Registration
    {
        std::vector<Entry*>& Entries;
        Entry* Registered;
        // Blanks the slot rather than erasing it, so that a flow dropped during Resolve doesn't
        // shift the indexes.
        ~Registration() { std::ranges::replace(Entries, Registered, nullptr); }
    };
    _entries.push_back(&entry);
    const Registration registration{_entries, &entry};
    co_await entry.Due;
}

void TickWaits::Resolve(int tick)
{
    // Waits added during the walk land behind i and so are not looked at until the next call.
    for (std::size_t i = _entries.size(); i-- > 0;)
    {
        Entry* entry = _entries[i];
        if (entry && (entry->Condition ? (*entry->Condition)() : tick >= entry->Tick))
        {
            _entries[i] = nullptr;
            entry->Due.Complete();
        }
    }
    std::erase(_entries, nullptr);
}

} // namespace Vorsk::Switcher
