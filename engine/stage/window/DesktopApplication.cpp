/*
 * Answers what the game asks of a desktop system: the machine's model, a lasting id, opening links
 * and quitting. The id is kept in a file in the user's data folder, and a link must pass a check
 * of its start and letters before SDL gets it. Quitting is handed to the window, which is held by
 * reference and must outlive this object.
 */
#include "engine/stage/window/DesktopApplication.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/stage/window/Window.h"

#include <SDL.h>
#include <boost/uuid/random_generator.hpp>
#include <boost/uuid/uuid_io.hpp>

#include <algorithm>
#include <array>
#include <fstream>
#include <string_view>
#include <utility>

namespace Engine
{

namespace
{

constexpr std::array<std::string_view, 4> openable{"https://", "http://", "market://", "mailto:"};

bool IsOpenable(std::string_view url)
{
    return std::ranges::any_of(openable, [&](std::string_view start) { return url.starts_with(start); }) &&
           std::ranges::all_of(url, [](char letter) { return letter > ' ' && letter <= '~'; });
}

} // namespace

DesktopApplication::DesktopApplication(std::string version, Window& window)
    : _version(std::move(version))
    , _window(window)
{
}

std::string DesktopApplication::DeviceModel() const
{
    std::ifstream file("/sys/devices/virtual/dmi/id/product_name");
    std::string model;
    std::getline(file, model);
    // Where the file can't be read, getline leaves the model empty and the platform's name stands
    // in.
    return model.empty() ? SDL_GetPlatform() : model;
}

std::string DesktopApplication::DeviceId() const
{
    const auto path = UserDataFolder() / "device-id";
    std::string id = ReadFile(path).value_or("");
    if (id.empty())
    {
        id = to_string(boost::uuids::random_generator()());
        WriteFileSafely(path, id, FileAccess::OwnerOnly);
    }
    return id;
}

bool DesktopApplication::OpenLink(const std::string& url)
{
    if (!IsOpenable(url))
    {
        Log(LogLevel::Error, "\"" + url + "\" is no link that may be opened.");
        return false;
    }
    const bool isOpened = SDL_OpenURL(url.c_str()) == 0;
    if (!isOpened)
        Log(LogLevel::Error, "\"" + url + "\" cannot be opened: " + SDL_GetError());
    LinkOpened.Raise(url);
    return isOpened;
}

void DesktopApplication::Quit()
{
    _window.Quit();
}

} // namespace Engine
