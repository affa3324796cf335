#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <boost/describe/enum.hpp>

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

namespace Engine
{

// What the platform's store sells, in the player's language and currency.
struct StoreProduct
{
    std::string Id;              // the game's name for it
    std::string StoreSpecificId; // the store's own
    std::string PriceText;       // such as "1,99 €"
    double Price = 0;
    std::string CurrencyCode; // such as "EUR"
    // Of the last purchase that has been paid and not confirmed; empty otherwise. Some stores have no ids.
    std::string TransactionId;
    std::string Receipt;
};

enum class PurchaseFailure
{
    Unknown,
    StoreUnavailable,
    ProductUnavailable,
    AlreadyPending,
    UserCancelled,
    PaymentDeclined
};
BOOST_DESCRIBE_ENUM(PurchaseFailure, Unknown, StoreUnavailable, ProductUnavailable, AlreadyPending,
                    UserCancelled, PaymentDeclined)

// The platform's store. The player pays there; the game gives what was bought and then confirms it. An answer
// may come inside the call, late, more than once, or never: only what has not been confirmed may be given.
class IStore
{
public:
    virtual ~IStore() = default;

    // Answers whether the store sells these to this player, or fails. What was paid in an earlier run and
    // never confirmed then stands among the products with its receipt.
    virtual Task<bool> OpenAsync(std::vector<std::string> productIds) = 0;
    // None before the store is open.
    virtual const std::vector<StoreProduct>& Products() const = 0;

    // Shows the store's own screen. Paid or Failed answers, sooner or later.
    virtual void Purchase(const std::string& productId) = 0;
    // The game has given what was paid.
    virtual void Confirm(const StoreProduct& paid) = 0;

    Event<const StoreProduct&> Paid;
    // Without an id it is about the last purchase. The player may still pay, as when his bank has asked him.
    Event<const StoreProduct&, PurchaseFailure> Failed;

    // None when the store doesn't sell it.
    const StoreProduct* Find(std::string_view id) const
    {
        const auto found = std::ranges::find(Products(), id, &StoreProduct::Id);
        return found == Products().end() ? nullptr : &*found;
    }
};

// For desktops, where nothing can be bought.
class NoStore final : public IStore
{
public:
    Task<bool> OpenAsync(std::vector<std::string>) override { co_return false; }
    const std::vector<StoreProduct>& Products() const override { return _products; }
    void Purchase(const std::string& productId) override
    {
        Failed.Raise({.Id = productId}, PurchaseFailure::StoreUnavailable);
    }
    void Confirm(const StoreProduct&) override {}

private:
    std::vector<StoreProduct> _products;
};

} // namespace Engine
