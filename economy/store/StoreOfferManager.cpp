/*
 * Decides which offer of a ladder the player gets and when the next one follows. Asking for the
 * current offer first runs Refresh, which checks the sessions, the level, the running offer and
 * the history before it starts a step and saves it. The one stored offer holds the place: its
 * product tells the step, and its expiry when to move on.
 */
#include "economy/store/StoreOfferManager.h"

#include "core/DateTimeProvider.h"
#include "core/Debug.h"
#include "core/LastKnownPlaySessionHandler.h"
#include "core/LostTime.h"
#include "economy/ICurrencyInventory.h"
#include "economy/store/PurchaseHistoryManager.h"
#include "levels/ILevelProgressionManager.h"

#include <algorithm>
#include <chrono>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

namespace
{

constexpr int sessionsNeeded = 2;
constexpr int levelsNeeded = 14;
// About 82 years.
constexpr std::chrono::days downTimeAfterBuy{30000};
constexpr int coinsOfARichPlayer = 3901; // more than the dearest booster costs: CoinPrices

struct Step
{
    OvrinProductId After;
    OvrinProductId Offered;
    std::chrono::hours Duration;
};

using enum OvrinProductId;
// Also the most that Refresh lets an offer still run, so no step may last longer.
constexpr std::chrono::hours longestOffer = 96h;
constexpr Step firstLadder[] = {{None, ConversionOffer1Step1, 24h},
                                {ConversionOffer1Step1, ConversionOffer1Step2, 24h},
                                {ConversionOffer1Step2, ConversionOffer1Step3, longestOffer}};
constexpr Step secondLadder[] = {{None, ConversionOffer2Step1, 24h},
                                 {ConversionOffer2Step1, ConversionOffer2Step2, 24h},
                                 {ConversionOffer2Step2, ConversionOffer2Step3, longestOffer}};

} // namespace

StoreOfferManager::StoreOfferManager(const ILevelProgressionManager& progression,
                                     const ICurrencyInventory& inventory, IPurchaseHistoryManager& history,
                                     IMutableStorage<StoreOffer>& storage,
                                     const Core::LastKnownPlaySessionHandler& sessions,
                                     const Core::IDateTimeProvider& dateTimeProvider)
    : _progression(progression)
    , _inventory(inventory)
    , _history(history)
    , _storage(storage)
    , _sessions(sessions)
    , _dateTimeProvider(dateTimeProvider)
{
    LoadOrReset(_storage);
    _historyUpdated = _history.OnPurchaseHistoryUpdated.Connect([this] { OnStoreOfferUpdated.Raise(); });
}

// Not a mere query, as it may start and save an offer. The pointer leads into the storage, so a
// later call can change what it shows.
const StoreOffer* StoreOfferManager::GetCurrentOffer()
{
    Refresh();
    const StoreOffer& offer = _storage.Data();
    return offer.IsExpired(_dateTimeProvider.UtcNow()) ? nullptr : &offer;
}

void StoreOfferManager::Refresh()
{
    if (Core::HasLostTime(_dateTimeProvider))
        return;
    const Engine::DateTime now = _dateTimeProvider.UtcNow();
    StoreOffer& offer = _storage.Data();
    if (_sessions.GetTotalPlaySession() < sessionsNeeded)
        return Debug::OfferLog("Refresh skipped: Session");
    if (_progression.CurrentLevel() < levelsNeeded)
        return Debug::OfferLog("Refresh skipped: Level");
    // A clock that was set back must not hold the next one up. What was bought closes the ladder for good.
    if (offer.ProductId != None)
        offer.Expires = std::min(offer.Expires, now + longestOffer);
    // After a purchase Refresh ends here: the product is None, so the limit above spares the 30000
    // days.
    if (!offer.IsExpired(now))
        return Debug::OfferLog("Was expired");
    // Without the history a buyer could pass for someone who has bought nothing and get the first
    // ladder.
    if (!_history.HistoryLoaded())
        return Debug::OfferLog("History not loaded");

    const bool hasBought = _history.NumPurchases() > 0;
    // Asked only before the first step, so a ladder already begun goes on however many coins there
    // are.
    if (hasBought && offer.ProductId == None && _inventory.CanWithdraw(Consumable::Coin, coinsOfARichPlayer))
        return;
    const std::span<const Step> ladder = hasBought ? secondLadder : firstLadder;
    // Finds what follows the offer that ran out: ConversionOffer1Step1 leads to
    // ConversionOffer1Step2 for 24 hours. Nothing follows a third step, nor a step of the first
    // ladder once the player has bought, since the second is searched then.
    const auto step = std::ranges::find(ladder, offer.ProductId, &Step::After);
    if (step == ladder.end())
    {
        // The ladder begins anew the next time.
        offer.ProductId = None;
        // Expires stays in the past, so GetCurrentOffer gives null now and a later call can start
        // the first step.
        return;
    }
    Debug::OfferLog("New offer set");
    offer = {.ProductId = step->Offered,
             .Expires = now + step->Duration,
             .LastSeenPopup = Engine::DateTime::FromUnixMilliseconds(0)};
    _storage.Save();
}

void StoreOfferManager::OfferPurchased()
{
    _storage.Data() = {.Expires = _dateTimeProvider.UtcNow() + downTimeAfterBuy};
    _storage.Save();
    OnStoreOfferUpdated.Raise();
}

void StoreOfferManager::DidShowPopupForOffer()
{
    ++_storage.Data().PopupsShown;
    _storage.Data().HasSeenPopup = true;
    _storage.Save();
}

} // namespace Vorsk::Shared
