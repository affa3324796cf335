#pragma once

#include "economy/Consumables.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <cstdint>
#include <string>

namespace Vorsk::Shared
{

// What the player owns. Every change counts at once and reaches the server later. The reasons are for the
// analytics.
class ICurrencyInventory
{
public:
    virtual ~ICurrencyInventory() = default;

    // What changed, how much there is now, and how much there was. Of what is owned for a time, 0 means that
    // it has run out. After the server has told what the player owns, everything is named with one amount.
    Engine::Event<Consumable, std::int32_t, std::int32_t> CurrencyChanged;

    virtual void Deposit(Consumable consumable, std::int32_t amount, const std::string& reason) = 0;
    virtual void Deposit(const ConsumableAmount& amount, const std::string& reason) = 0;
    virtual bool CanWithdraw(Consumable consumable, std::int32_t amount) const = 0;
    // False, and no change, when there isn't enough.
    virtual bool Withdraw(Consumable consumable, std::int32_t amount, const std::string& reason) = 0;
    // Of what is owned for a time: 1 while it runs.
    virtual std::int32_t Amount(Consumable consumable) const = 0;

    virtual ConsumableAmount::TimeSpan TimeLeft(Consumable consumable) const = 0;
    virtual bool PauseBuff(Consumable consumable) = 0;
    virtual bool ResumeBuff(Consumable consumable) = 0;

    // Sends what the server doesn't know yet, at most every 30 seconds. True when nothing is left.
    virtual Engine::Task<bool> FlushDelta() = 0;
    // For what was paid, which doesn't wait for the 30 seconds.
    virtual Engine::Task<bool> FlushAtOnce() = 0;
    // What a new player starts with.
    virtual void Seed() = 0;
};

} // namespace Vorsk::Shared
