/*
 * Gathers what can be learned of a desktop machine from files of the Linux kernel, uname, SDL, the
 * current OpenGL context and the list of network interfaces. Nothing is cached, so each call asks
 * the system again. What can't be found out doesn't raise an error: texts stay empty, and the
 * battery's level becomes negative.
 */
#include "engine/stage/window/DesktopDevice.h"

#include <GLES3/gl3.h>
#include <SDL.h>

#include <fstream>
#include <ifaddrs.h>
#include <memory>
#include <net/if.h>
#include <sys/utsname.h>

namespace Engine
{

namespace
{

std::string FirstLine(const char* path)
{
    std::ifstream file(path);
    std::string line;
    std::getline(file, line);
    return line;
}

std::string ProcessorName()
{
    std::ifstream file("/proc/cpuinfo");
    // The first match is enough, as the file repeats the name for each logical processor. Of
    // "model name : X" the two characters of ": " are skipped too, which leaves "X".
    for (std::string line; std::getline(file, line);)
        if (const std::size_t colon = line.find(": "); line.starts_with("model name") && colon != line.npos)
            return line.substr(colon + 2);
    return {};
}

std::string GraphicsText(GLenum name)
{
    if (!SDL_GL_GetCurrentContext())
        return {};
    // May be null even with a context, and a std::string must not be built from null.
    const auto* text = reinterpret_cast<const char*>(glGetString(name));
    return text ? text : "";
}

int GraphicsVersion()
{
    GLint major = 0;
    GLint minor = 0;
    if (SDL_GL_GetCurrentContext())
    {
        glGetIntegerv(GL_MAJOR_VERSION, &major);
        glGetIntegerv(GL_MINOR_VERSION, &minor);
    }
    // Version 3.2 gives 32; without a context both parts stay 0, and so does the result.
    return major * 10 + minor;
}

std::string PreferredLanguage()
{
    // SDL allocates the whole list as one block, so a single SDL_free releases it, whichever way
    // the function returns.
    const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locales(SDL_GetPreferredLocales(), SDL_free);
    if (!locales || !locales->language)
        return {};
    // Only the first entry, the most preferred, is read: "en" with "US" gives "en_US", without a
    // country just "en".
    return std::string(locales->language) + (locales->country ? "_" + std::string(locales->country) : "");
}

} // namespace

DeviceFacts DesktopDevice::Facts() const
{
    DeviceFacts facts;
    utsname system{};
    if (uname(&system) == 0)
    {
        facts.Name = system.nodename;
        facts.OperatingSystem = std::string(system.sysname) + " " + system.release;
    }
    facts.Platform = SDL_GetPlatform();
    facts.Brand = FirstLine("/sys/devices/virtual/dmi/id/sys_vendor");
    facts.Language = PreferredLanguage();
    facts.Processor = ProcessorName();
    facts.ProcessorCount = SDL_GetCPUCount();
    facts.MemoryMegabytes = SDL_GetSystemRAM();
    facts.GraphicsDevice = GraphicsText(GL_RENDERER);
    facts.GraphicsInterface = GraphicsText(GL_VERSION);
    facts.ShaderLevel = GraphicsVersion();
    // SDL knows displays only while its video part runs; otherwise the field keeps its default.
    if (SDL_WasInit(SDL_INIT_VIDEO) != 0)
        SDL_GetDisplayDPI(0, &facts.DotsPerInch, nullptr, nullptr);
    return facts;
}

Battery DesktopDevice::Battery() const
{
    int percent = -1;
    const SDL_PowerState state = SDL_GetPowerInfo(nullptr, &percent);
    // SDL reports -1 for an unknown charge, which is passed on undivided; 50 percent becomes 0.5.
    const float level = percent < 0 ? -1 : float(percent) / 100;
    switch (state)
    {
    case SDL_POWERSTATE_ON_BATTERY:
        return {level, BatteryStatus::Discharging};
    case SDL_POWERSTATE_NO_BATTERY:
        return {level, BatteryStatus::NoBattery};
    case SDL_POWERSTATE_CHARGING:
        return {level, BatteryStatus::Charging};
    case SDL_POWERSTATE_CHARGED:
        return {level, BatteryStatus::Full};
    default:
        return {level, BatteryStatus::Unknown};
    }
}

NetworkReach DesktopDevice::Network() const
{
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0)
        return NetworkReach::NotReachable;
    // Frees the list on the early return from the loop as well.
    const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> interfaces(first, freeifaddrs);
    // An interface may have no address at all, so the pointer is tested before its family is read.
    for (const ifaddrs* each = first; each; each = each->ifa_next)
        if (each->ifa_addr &&
            (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6) &&
            (each->ifa_flags & IFF_RUNNING) != 0 && (each->ifa_flags & IFF_LOOPBACK) == 0)
            return NetworkReach::ReachableViaLocalAreaNetwork;
    return NetworkReach::NotReachable;
}

ScreenMargins DesktopDevice::CoveredMargins(Vec2f screen) const
{
    // Heights count from the bottom, so the home bar belongs to the minimum: 0.05 of a screen 960
    // high covers 48.
    return {{0, _homeBar * screen.y}, {0, _notch * screen.y}};
}

} // namespace Engine
