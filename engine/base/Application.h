#pragma once

#include "engine/base/Event.h"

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

    // Leaves it to the platform to show a page or a store. False when it has nothing that could.
    virtual bool OpenLink(const std::string& url) = 0;
    virtual void Quit() = 0;

    // By a platform that doesn't know whether anything shows it.
    Event<const std::string&> LinkOpened;
};

// A game without a platform around it.
class NoApplication : public IApplication
{
public:
    std::string Version() const override { return ""; }
    std::string DeviceModel() const override { return ""; }
    std::string DeviceId() const override { return ""; }
    bool OpenLink(const std::string&) override { return false; }
    void Quit() override {}
};

} // namespace Engine
