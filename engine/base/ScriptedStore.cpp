#include "engine/base/ScriptedStore.h"

#include <utility>

namespace Engine
{

ScriptedStore::ScriptedStore(FrameClock& clock, std::vector<StoreProduct> products)
    : _clock(clock)
    , _offered(std::move(products))
{
}

Task<bool> ScriptedStore::OpenAsync(std::vector<std::string> productIds)
{
    do
        co_await _clock.NextFrame();
    while (IsSlow);
    if (!IsReachable)
        co_return false;
    if (_products.empty())
        for (const StoreProduct& product : _offered)
            if (std::ranges::find(productIds, product.Id) != productIds.end())
                _products.push_back(product);
    co_return true;
}

void ScriptedStore::Purchase(const std::string& productId)
{
    StoreTurn turn;
    if (!Script.empty())
    {
        turn = Script.front();
        Script.pop_front();
    }
    _tasks.Start(AnswerAsync(productId, turn));
}

Task<> ScriptedStore::AnswerAsync(std::string productId, StoreTurn turn)
{
    co_await _clock.DelayAsync(turn.After);
    const auto product = std::ranges::find(_products, productId, &StoreProduct::Id);
    if (turn.Answer == StoreAnswer::None)
        co_return;
    if (product == _products.end())
        Failed.Raise({.Id = productId}, PurchaseFailure::ProductUnavailable);
    else if (!product->Receipt.empty())
        Failed.Raise(*product, PurchaseFailure::AlreadyPending);
    else if (turn.Answer == StoreAnswer::Refused)
        Failed.Raise(*product, turn.Reason);
    else
    {
        product->TransactionId = "transaction " + std::to_string(++_transactions);
        product->Receipt = "receipt " + std::to_string(_transactions);
        const StoreProduct paid = *product; // the game may confirm it meanwhile
        Paid.Raise(paid);
        if (turn.Answer != StoreAnswer::PaidTwice)
            co_return;
        co_await _clock.NextFrame();
        Paid.Raise(paid);
    }
}

void ScriptedStore::Confirm(const std::string& transactionId)
{
    Confirmed.push_back(transactionId);
    for (StoreProduct& product : _products)
        if (product.TransactionId == transactionId)
            product.TransactionId = product.Receipt = "";
}

} // namespace Engine
