#pragma once

#include "core/storage/Storage.h"
#include "online/EventId.h"

#include <boost/describe/class.hpp>

#include <functional>
#include <utility>
#include <vector>

namespace Vorsk::Shared::Online
{

struct QueuedAction
{
    EventId OpenEventPopup = EventId::None;
    std::function<void()> OnSuccessfullyComplete = {}; // is gone when the game starts again
};
BOOST_DESCRIBE_STRUCT(QueuedAction, (), (OpenEventPopup))

// Popups of events that the home screen opens as soon as nothing else goes on there.
class QueuedActionService
{
public:
    explicit QueuedActionService(IMutableStorage<std::vector<QueuedAction>>& storage)
        : _queuedActions(storage)
    {
        LoadOrReset(_queuedActions);
    }

    // Who takes some out saves the rest.
    std::vector<QueuedAction>& QueuedActions() { return _queuedActions.Data(); }
    void Save() { _queuedActions.Save(); }

    void Add(QueuedAction action)
    {
        QueuedActions().push_back(std::move(action));
        Save();
    }

private:
    IMutableStorage<std::vector<QueuedAction>>& _queuedActions;
};

} // namespace Vorsk::Shared::Online
