#pragma once

#include <string>

namespace Engine
{
class IApplication;
}

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Shared::Online
{

// The id that the device signs in with: the platform's at the first sign-in, and the same ever after.
class DeviceIdProvider
{
public:
    DeviceIdProvider(Core::IKeyValueStore& keyValueStore, const Engine::IApplication& application);

    std::string DeviceId();
    void SetDeviceId(const std::string& id);
    bool HasDeviceIdSaved() const;

private:
    Core::IKeyValueStore& _keyValueStore;
    const Engine::IApplication& _application;
};

} // namespace Vorsk::Shared::Online
