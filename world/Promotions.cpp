/*
 * Decides what to show at home, one thing after the other. ShowAsync waits for the events and
 * offers of PromoteAsync, and only then, if home is still free, considers the question for a
 * rating.
 */
#include "world/Promotions.h"

#include "core/Attempt.h"
#include "core/storage/Backend.h"
#include "economy/GameToWorldContext.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "world/EventStartPromotion.h"
#include "world/OfferPromotion.h"
#include "world/plugins/EventPromoterController.h"
#include "world/settings/RateUsManager.h"
#include "world/yard/HomeScreenView.h"

namespace Vorsk::World
{

using Shared::FeatureId;

Engine::Task<> Promotions::ShowAsync(const Shared::GameToWorldContext& level)
{
    co_await Attempt(PromoteAsync(level));
    if (_home.IsFree() && _rateUs.CheckIfCanShow()) // what opens with this level may have shown itself
        co_await Attempt(_rateUs.ShowRateUs());
}

Engine::Task<> Promotions::PromoteAsync(const Shared::GameToWorldContext& level)
{
    const bool canGoOn = level.CompletedLevel && _progression.HasNextLevel(); // all events ask for levels
    // At most one of the two ways to promote events runs: while the first flag is on, the second
    // has no effect.
    if (canGoOn && _features.IsFeatureEnabled(FeatureId::ShowEventStartPopups))
        _eventStarts.PromoteNonSeenStartedEvents();
    else if (canGoOn && _features.IsFeatureEnabled(FeatureId::ShowRaceEventStartPopups) &&
             _connection.IsConnected()) // or nobody could join
        _events.ExecutePromoteFirstEvent();
    // Not an else of the branches above: Empty alone decides whether an offer is tried.
    if (level.Empty)
        co_await _offers.ShowNewOfferAsync();
}

} // namespace Vorsk::World
