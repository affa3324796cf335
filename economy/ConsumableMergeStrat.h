#pragma once

#include "core/DateTimeProvider.h"
#include "core/storage/MergeStrat.h"
#include "core/storage/Storage.h"
#include "economy/InventoryRecords.h"

namespace Vorsk::Shared
{

// The balance is what the server has and what it doesn't know yet. So a coin that was spent on another
// device, or without a connection, stays spent.
class ConsumableMergeStrat final : public IMergeStrat<Online::ConsumablesInventory>
{
public:
    ConsumableMergeStrat(IMutableStorage<SyncConsumablesInventory>& delta,
                         IMutableStorage<SentConsumables>& sent, const Core::IDateTimeProvider& clock)
        : _delta(delta)
        , _sent(sent)
        , _clock(clock)
    {
    }

    Online::ConsumablesInventory Merge(const Online::ConsumablesInventory& local,
                                       const Online::ConsumablesInventory& remote) const override;

private:
    void SettleUnanswered(const Online::ConsumablesInventory& server) const;
    void TakeBackSeeds(const Online::ConsumablesInventory& server) const;

    IMutableStorage<SyncConsumablesInventory>& _delta;
    IMutableStorage<SentConsumables>& _sent;
    const Core::IDateTimeProvider& _clock;
};

// The server has taken these, so they are no longer unsent.
void RemoveSent(SyncConsumablesInventory& delta, const Online::ConsumablesInventory& sent);

} // namespace Vorsk::Shared
