/*
 * Hands out one stored device id: the first request without one saves the platform's id, and
 * SetDeviceId replaces whatever is stored.
 */
#include "online/DeviceIdProvider.h"

#include "core/KeyValueStore.h"
#include "engine/base/Application.h"

namespace Vorsk::Shared::Online
{

namespace
{
constexpr auto deviceIdKey = "DeviceId";
}

DeviceIdProvider::DeviceIdProvider(Core::IKeyValueStore& keyValueStore,
                                   const Engine::IApplication& application)
    : _keyValueStore(keyValueStore)
    , _application(application)
{
}

std::string DeviceIdProvider::DeviceId()
{
    // An empty saved id counts as none.
    if (!HasDeviceIdSaved())
        SetDeviceId(_application.DeviceId());
    // Read back from the store, so both paths return the stored text.
    return _keyValueStore.GetString(deviceIdKey, "");
}

void DeviceIdProvider::SetDeviceId(const std::string& id)
{
    _keyValueStore.SetString(deviceIdKey, id);
}

bool DeviceIdProvider::HasDeviceIdSaved() const
{
    return !_keyValueStore.GetString(deviceIdKey, "").empty();
}

} // namespace Vorsk::Shared::Online
