/*
 * Decides whether the request for a rating is due, and notes the time when it is made.
 * CheckIfCanShow loads the record that ShowRateUs changes and saves, so the check has to come
 * first.
 */
#include "world/settings/RateUsManager.h"

#include "core/CurrentApplicationSessionData.h"
#include "core/DateTimeProvider.h"
#include "levels/ILevelProgressionManager.h"
#include "online/OnlineEnvironment.h"
#include "ui/screen/LazyPrefab.h"
#include "world/settings/RateUsView.h"

#include <chrono>

namespace Vorsk::World
{

bool RateUsManager::CheckIfCanShow() const
{
    constexpr int winsBefore = 2;
    constexpr std::chrono::days pause(3);
    Shared::LoadOrReset(_with.Storage); // nothing else does
    const Shared::RateUsData& data = _with.Storage.Data();
    // Level and wins compare strictly: level 41 with three wins passes, level 40 or two wins
    // don't. Exactly three days since the last time are enough.
    return !_with.Settings.StoreLink().empty() && !data.hasPressedRateUs &&
           _with.Progression.CurrentLevel() > LevelToShow && _with.Run.GetGamesWon() > winsBefore &&
           data.LastTimeShowed + pause <= _with.Dates.UtcNow();
}

Engine::Task<> RateUsManager::ShowRateUs()
{
    _with.Storage.Data().LastTimeShowed = _with.Dates.UtcNow();
    _with.Storage.Save();
    const auto view = co_await _with.Popups.LoadAsync<RateUsView>();
    co_await view->Show();
}

} // namespace Vorsk::World
