#pragma once

#include "engine/base/Application.h"

#include <string>

namespace Engine
{

class Window;

class DesktopApplication final : public IApplication
{
public:
    DesktopApplication(std::string version, Window& window);

    std::string Version() const override { return _version; }
    std::string DeviceModel() const override;
    // Made up at the first question and kept with the player's data.
    std::string DeviceId() const override;

    // Only pages, stores and letters: a link may come from elsewhere, and must not start a program or show a
    // file of the player. Any other is logged.
    bool OpenLink(const std::string& url) override;
    void Quit() override;

private:
    std::string _version;
    Window& _window;
};

} // namespace Engine
