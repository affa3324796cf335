/*
 * Adds handlers by copy-on-write: a list that a raise still holds is copied before it changes, so
 * the raise walks on undisturbed.
 */
#include "engine/base/Event.h"

#include <algorithm>

namespace Engine::Detail
{

bool HandlerList::IsEmpty() const
{
    return !_list ||
           std::none_of(_list->begin(), _list->end(), [](const auto& slot) { return slot->IsConnected; });
}

Connection HandlerList::Add(boost::local_shared_ptr<Slot> slot) const
{
    if (!_list)
        _list = boost::make_local_shared<List>();
    else if (_list.local_use_count() > 1)
        _list = boost::make_local_shared<List>(*_list);
    // Disconnect only clears a flag; the dead slots are swept out here.
    std::erase_if(*_list, [](const auto& other) { return !other->IsConnected; });
    _list->push_back(slot);
    return Connection(std::move(slot));
}

} // namespace Engine::Detail
