#pragma once

#include "core/storage/MergeStrat.h"
#include "economy/UnsentConsumables.h"

namespace Vorsk::Shared
{

// The balance is what the server has and what it doesn't know yet. So a coin that was spent on another
// device, or without a connection, stays spent.
class ConsumableMergeStrat final : public IMergeStrat<Online::ConsumablesInventory>
{
public:
    explicit ConsumableMergeStrat(UnsentConsumables& unsent)
        : _unsent(unsent)
    {
    }

    Online::ConsumablesInventory Merge(const Online::ConsumablesInventory& local,
                                       const Online::ConsumablesInventory& remote) const override
    {
        return _unsent.Merge(local, remote);
    }

private:
    UnsentConsumables& _unsent;
};

} // namespace Vorsk::Shared
