#include "people/SupportCompensation.h"

#include "core/KeyValueStore.h"
#include "economy/ICurrencyInventory.h"
#include "economy/Rewards.h"

#include <optional>
#include <utility>

namespace Vorsk::Shared
{

using Online::CustomerSupport;

SupportCompensation::SupportCompensation(Online::IInboxManager& inbox, ICurrencyInventory& inventory,
                                         IMutableStorage<std::vector<ClaimedCompensation>>& claimed,
                                         Core::IKeyValueStore& preferences, const Online::ICurrentUser& user)
    : _inbox(inbox)
    , _inventory(inventory)
    , _claimed(claimed)
    , _preferences(preferences)
    , _user(user)
    , _hasLoaded(user)
    , _inboxLoaded(inbox.OnInboxLoaded().Connect([this] { OnInboxLoaded(); }))
{
    LoadOrReset(_claimed);
}

bool SupportCompensation::IsWaiting() const
{
    return _claimed.Data().empty() && !_inbox.Messages<CustomerSupport>().empty();
}

Engine::Task<std::vector<ConsumableAmount>> SupportCompensation::ClaimNextAsync()
{
    const std::int64_t player = _user.UserId();
    if (!IsWaiting())
        co_return std::vector<ConsumableAmount>();
    const auto [id, gift] = _inbox.Messages<CustomerSupport>().front();
    _claimed.Data().push_back({id, gift});
    _claimed.Save();
    std::optional<bool> isDeleted = false;
    if (co_await _preferences.SaveAtOnceAsync() && player == _user.UserId())
        isDeleted = co_await _inbox.DeleteMessage(id);
    if (!isDeleted || player != _user.UserId())
        co_return std::vector<ConsumableAmount>(); // the first look of the next run tells
    _claimed.Data().clear();
    _claimed.Save();
    co_return *isDeleted ? Pay(gift) : std::vector<ConsumableAmount>();
}

std::vector<ConsumableAmount> SupportCompensation::Pay(const CustomerSupport& gift)
{
    if (!gift.compensation)
        return {};
    std::vector<ConsumableAmount> amounts = ToConsumableAmounts(*gift.compensation);
    for (const ConsumableAmount& amount : amounts)
        _inventory.Deposit(amount, "customer_support");
    return amounts;
}

// The first look of a run shows whether the server has forgotten what was claimed before.
void SupportCompensation::OnInboxLoaded()
{
    if (std::exchange(*_hasLoaded, true))
        return;
    for (const ClaimedCompensation& claimed : std::exchange(_claimed.Data(), {}))
        if (!_inbox.Message<CustomerSupport>(claimed.Message))
            Pay(claimed.Gift);
    _claimed.Save();
}

} // namespace Vorsk::Shared
