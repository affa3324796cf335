#pragma once

#include <string>

namespace Engine
{

// The running application and the device under it.
class IApplication
{
public:
    virtual ~IApplication() = default;

    // Such as "1.24.3".
    virtual std::string Version() const = 0;
    virtual std::string DeviceModel() const = 0;
    // Tells this device from all others. The platform may change it one day.
    virtual std::string DeviceId() const = 0;

    // Leaves it to the platform to show a page or a store.
    virtual void OpenLink(const std::string& url) = 0;
    virtual void Quit() = 0;
};

} // namespace Engine
