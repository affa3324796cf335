/*
 * Serves the cookie from memory, reads the store only while nothing is cached, and checks the
 * expiry at each request for it.
 */
#include "online/CookieManager.h"

#include "core/DateTimeProvider.h"
#include "core/storage/PureJsonDataStore.h"

#include <utility>

namespace Vorsk::Shared::Online
{

CookieManager::CookieManager(IPureJsonDataStore<Cookie>& dataStore,
                             const Core::IDateTimeProvider& dateTimeProvider)
    : _dataStore(dataStore)
    , _dateTimeProvider(dateTimeProvider)
{
}

void CookieManager::SetCookie(Cookie cookie)
{
    _cachedCookie = std::move(cookie);
    // The save goes on in _tasks, so the new cookie can be used before it is stored.
    _tasks.Start(_dataStore.Save(*_cachedCookie));
}

std::optional<Cookie> CookieManager::GetCookie()
{
    if (!_cachedCookie)
        _cachedCookie = _dataStore.Load();
    if (_dateTimeProvider.UtcNow() >= _cachedCookie->ExpiryTime)
        return {};
    return _cachedCookie;
}

} // namespace Vorsk::Shared::Online
