#pragma once

#include "engine/base/Vector.h"

#include <boost/describe/enum.hpp>

#include <string>

namespace Engine
{

// What doesn't change while the game runs. Empty texts and 0 are unknown.
struct DeviceFacts
{
    std::string Name{};
    std::string Brand{};
    std::string Platform{};        // "Android", "Linux"
    std::string OperatingSystem{}; // with its version
    std::string Language{};        // such as "de_AT"
    std::string Processor{};
    int ProcessorCount = 0;
    int MemoryMegabytes = 0;
    std::string GraphicsDevice{};
    std::string GraphicsInterface{};
    int ShaderLevel = 0; // 32 for OpenGL ES 3.2
    float DotsPerInch = 0;
};

enum class BatteryStatus
{
    Unknown,
    Charging,
    Discharging,
    Full,
    NoBattery
};
BOOST_DESCRIBE_ENUM(BatteryStatus, Unknown, Charging, Discharging, Full, NoBattery)

enum class NetworkReach
{
    NotReachable,
    ReachableViaCarrierDataNetwork,
    ReachableViaLocalAreaNetwork
};
BOOST_DESCRIBE_ENUM(NetworkReach, NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork)

struct Battery
{
    float Level = -1; // from 0 to 1; negative when the device can't tell
    BatteryStatus Status = BatteryStatus::Unknown;
};

// What notches, rounded corners and system bars cover of a screen: pixels at each side.
struct ScreenMargins
{
    Vec2f Min{}; // left and bottom
    Vec2f Max{}; // right and top
};

// The device under the game. Its model and id are told by IApplication.
class IDevice
{
public:
    virtual ~IDevice() = default;

    virtual DeviceFacts Facts() const = 0;
    virtual Engine::Battery Battery() const = 0;
    virtual NetworkReach Network() const = 0;
    // Of a screen of this many pixels.
    virtual ScreenMargins CoveredMargins(Vec2f screen) const = 0;
};

// For tests: says what it is told to say.
class ScriptedDevice final : public IDevice
{
public:
    DeviceFacts Told{};
    Engine::Battery Charge{};
    NetworkReach Reach = NetworkReach::ReachableViaLocalAreaNetwork;
    ScreenMargins Margins{};

    DeviceFacts Facts() const override { return Told; }
    Engine::Battery Battery() const override { return Charge; }
    NetworkReach Network() const override { return Reach; }
    ScreenMargins CoveredMargins(Vec2f) const override { return Margins; }
};

} // namespace Engine
