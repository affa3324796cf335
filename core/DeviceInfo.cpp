#include "core/DeviceInfo.h"

#include "engine/base/Application.h"
#include "engine/base/Device.h"
#include "engine/base/Files.h"
#include "engine/base/Record.h"

#include <filesystem>
#include <sstream>
#include <system_error>

namespace Vorsk::Core
{

std::string GetDeviceInfoString(const Engine::IApplication& application, const Engine::IDevice& device,
                                Engine::Vec2f screen)
{
    const Engine::DeviceFacts facts = device.Facts();
    const Engine::Battery battery = device.Battery();
    const std::string version = application.Version();
    const std::string model = application.DeviceModel();
    const bool isAndroid = facts.Platform == "Android";
    std::error_code noFolder;

    std::ostringstream report;
    report << "App Name: Switcher"
           << "\nApp Version: " << version << "\nApp Build: " << version << "\nPlatform: " << facts.Platform
           << "\nEngine Version: " << version
           << "\nPersistent Data Path: " << Engine::UserDataFolder().string()
           << "\nTemporary Cache Path: " << std::filesystem::temp_directory_path(noFolder).string()
           << "\nDevice Model: " << model << "\nDevice Name: " << facts.Name
           << "\nOperating System: " << facts.OperatingSystem << "\nProcessor Type: " << facts.Processor
           << "\nProcessor Count: " << facts.ProcessorCount
           << "\nSystem Memory Size: " << facts.MemoryMegabytes << " MB"
           << "\nGraphics Device Name: " << facts.GraphicsDevice
           << "\nGraphics Device Type: " << facts.GraphicsInterface << "\nGraphics Memory Size: 0 MB"
           << "\nGraphics Shader Level: " << facts.ShaderLevel << "\nScreen Resolution: " << screen.x << "x"
           << screen.y << "\nScreen DPI: " << facts.DotsPerInch << "\nBattery Level: " << battery.Level * 100
           << "%"
           << "\nBattery Status: " << Engine::EnumName(battery.Status)
           << "\nInternet Reachability: " << Engine::EnumName(device.Network())
           << "\nAndroid Device Manufacturer: "
           << "\nAndroid Device Model: " << (isAndroid ? model : "")
           << "\nAndroid Device Brand: " << (isAndroid ? facts.Brand : "") << "\nAndroid Device Hardware: "
           << "\nAndroid Device Serial: \n";
    return report.str();
}

} // namespace Vorsk::Core
