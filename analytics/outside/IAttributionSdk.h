#pragma once

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"

#include <optional>
#include <string>

namespace Vorsk::Shared
{

// The outside service that knows which advert brought a player. For the main thread only, as are its events.
class IAttributionSdk
{
public:
    using Values = Engine::OrderedMap<std::string, std::optional<std::string>>;

    virtual ~IAttributionSdk() = default;

    virtual void SetCustomerUserId(const std::string& id) = 0;
    virtual void Initialize(const std::string& developerKey) = 0;
    virtual void Start() = 0;
    virtual void SendEvent(const std::string& name, const Values& values) = 0;
    // What it calls this device.
    virtual std::string DeviceId() const = 0;

    // What it knows about the installation, some time after its start; or why it knows nothing.
    const Engine::Event<const Values&>& ConversionDataReceived() const { return _conversionDataReceived; }
    const Engine::Event<const std::string&>& ConversionDataFailed() const { return _conversionDataFailed; }

protected:
    Engine::Event<const Values&> _conversionDataReceived;
    Engine::Event<const std::string&> _conversionDataFailed;
};

} // namespace Vorsk::Shared
