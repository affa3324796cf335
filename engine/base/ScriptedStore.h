#pragma once

#include "engine/base/FrameClock.h"
#include "engine/base/Store.h"
#include "engine/base/TaskScope.h"

#include <deque>

namespace Engine
{

enum class StoreAnswer
{
    Paid,
    PaidTwice, // the same transaction is reported again a moment later
    Refused,
    None
};

// One purchase of a script.
struct StoreTurn
{
    StoreAnswer Answer = StoreAnswer::Paid;
    FrameClock::Duration After{}; // at the next frame at the earliest
    PurchaseFailure Reason = PurchaseFailure::UserCancelled;
};

// A store for tests, which answers as its script says:
//
//     ScriptedStore store(clock, {{.Id = "coins", .Price = 1.99}});
//     store.Script = {{StoreAnswer::Refused}, {StoreAnswer::Paid, 1min}, {StoreAnswer::None}};
//
// Once the script is over every purchase is paid. To test a restart, keep the store and build the game anew.
class ScriptedStore final : public IStore
{
public:
    ScriptedStore(FrameClock& clock, std::vector<StoreProduct> products);

    std::deque<StoreTurn> Script;
    bool IsReachable = true;
    bool IsSlow = false;                // who opens it waits until it no longer is
    std::vector<std::string> Confirmed; // transactions, in order

    Task<bool> OpenAsync(std::vector<std::string> productIds) override;
    const std::vector<StoreProduct>& Products() const override { return _products; }
    void Purchase(const std::string& productId) override;
    void Confirm(const std::string& transactionId) override;

private:
    Task<> AnswerAsync(std::string productId, StoreTurn turn);

    FrameClock& _clock;
    std::vector<StoreProduct> _offered;
    std::vector<StoreProduct> _products; // once open
    int _transactions = 0;
    TaskScope _tasks;
};

} // namespace Engine
