#pragma once

#include "engine/base/TaskScope.h"
#include "online/Cookie.h"

#include <optional>

namespace Vorsk::Core
{
class IDateTimeProvider;
}

namespace Vorsk::Shared
{
template <class T>
class IPureJsonDataStore;
}

namespace Vorsk::Shared::Online
{

// Keeps the cookie of the load balancer until it expires, also between runs.
class CookieManager
{
public:
    CookieManager(IPureJsonDataStore<Cookie>& dataStore, const Core::IDateTimeProvider& dateTimeProvider);

    void SetCookie(Cookie cookie);
    // Nothing once it has expired.
    std::optional<Cookie> GetCookie();

private:
    IPureJsonDataStore<Cookie>& _dataStore;
    const Core::IDateTimeProvider& _dateTimeProvider;
    std::optional<Cookie> _cachedCookie;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared::Online
