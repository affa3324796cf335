#include "people/SupportCompensation.h"

#include "core/KeyValueStore.h"
#include "economy/ICurrencyInventory.h"
#include "economy/LifeManager.h"
#include "economy/Rewards.h"
#include "engine/base/Record.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace Vorsk::Shared
{

using Online::CustomerSupport;

namespace
{

// A newer version may know what it is. This one has no picture for it.
bool IsKnown(const ConsumableAmount& amount)
{
    return !Engine::EnumName(amount.Consumable).empty();
}

// People write these gifts by hand. Who mistypes one takes nothing from the player, and promises nothing that
// he can't own.
bool CanBeGiven(const ConsumableAmount& amount)
{
    constexpr ConsumableAmount::TimeSpan none{};
    const bool isRightKind = IsBuff(amount.Consumable) == (amount.Duration != none) &&
                             amount.Consumable != Consumable::GatheredLife;
    return (amount.Amount > 0 || amount.Duration > none) && (isRightKind || !IsKnown(amount));
}

} // namespace

SupportCompensation::SupportCompensation(Online::IInboxManager& inbox, ICurrencyInventory& inventory,
                                         LifeManager& lives,
                                         IMutableStorage<std::vector<ClaimedCompensation>>& claimed,
                                         Core::IKeyValueStore& preferences, const Online::ICurrentUser& user)
    : _inbox(inbox)
    , _inventory(inventory)
    , _lives(lives)
    , _claimed(claimed)
    , _preferences(preferences)
    , _user(user)
    , _hasLoaded(user)
    , _isWaiting(user)
    , _inboxLoaded(inbox.OnInboxLoaded().Connect([this] { OnInboxLoaded(); }))
{
    LoadOrReset(_claimed);
}

bool SupportCompensation::IsWaiting() const
{
    return _claimed.Data().empty() && *_isWaiting;
}

void SupportCompensation::LookForMore()
{
    *_isWaiting = !_inbox.Messages<CustomerSupport>().empty();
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
    LookForMore();
    co_return *isDeleted ? Pay(gift) : std::vector<ConsumableAmount>();
}

std::vector<ConsumableAmount> SupportCompensation::Pay(const CustomerSupport& gift)
{
    if (!gift.compensation)
        return {};
    std::vector<ConsumableAmount> amounts = ToConsumableAmounts(*gift.compensation);
    std::erase_if(amounts, [](const ConsumableAmount& amount) { return !CanBeGiven(amount); });
    for (const ConsumableAmount& amount : amounts)
    {
        _inventory.Deposit(amount, "customer_support");
        if (amount.Consumable == Consumable::Life) // the wallet only counts them
            _lives.SetLife(_lives.Life() + std::min(amount.Amount, LifeManager::MaxLives));
    }
    std::erase_if(amounts, [](const ConsumableAmount& amount) { return !IsKnown(amount); });
    return amounts;
}

// The first look of a run shows whether the server has forgotten what was claimed before.
void SupportCompensation::OnInboxLoaded()
{
    LookForMore();
    if (std::exchange(*_hasLoaded, true))
        return;
    for (const ClaimedCompensation& claimed : std::exchange(_claimed.Data(), {}))
        if (!_inbox.Message<CustomerSupport>(claimed.Message))
            Pay(claimed.Gift);
    _claimed.Save();
}

} // namespace Vorsk::Shared
