/*
 * Stamps each alert with UTC time, appends it to the stored list, drops the oldest beyond the
 * limit, and saves a little later instead of at once.
 */
#include "people/AlertManager.h"

#include "core/DateTimeProvider.h"
#include "engine/base/FrameClock.h"

#include <chrono>

namespace Vorsk::Shared
{

AlertManager::AlertManager(IMutableStorage<std::vector<AlertData>>& storage,
                           const Core::IDateTimeProvider& dates, Engine::FrameClock& clock)
    : _storage(storage)
    , _dates(dates)
    , _clock(clock)
{
    LoadOrReset(_storage);
}

void AlertManager::AddAlert(AlertType type, std::int64_t fromId, std::int64_t toId, std::int64_t extraData)
{
    std::vector<AlertData>& alerts = _storage.Data();
    alerts.push_back({type, _dates.UtcNow(), fromId, toId, extraData});
    // One comes in at a time, so one goes: the 31st pushes out the first.
    if (alerts.size() > MaxAlerts)
        alerts.erase(alerts.begin());
    if (!_pendingSave)
        _tasks.Start(SaveSoonAsync());
}

// Several in a row are written once.
Engine::Task<> AlertManager::SaveSoonAsync()
{
    _pendingSave = true;
    co_await _clock.DelayAsync(std::chrono::milliseconds(64));
    // Cleared before the save, so that an alert added from now on starts a new wait.
    _pendingSave = false;
    _storage.Save();
}

} // namespace Vorsk::Shared
