#pragma once

#include "engine/base/Device.h"

namespace Engine
{

// The facts come from SDL, and from OpenGL while a window is open.
class DesktopDevice final : public IDevice
{
public:
    // A desktop covers nothing of its windows, so one may pretend: a part of the window's height at its top
    // and bottom.
    explicit DesktopDevice(float notch = 0, float homeBar = 0)
        : _notch(notch)
        , _homeBar(homeBar)
    {
    }

    DeviceFacts Facts() const override;
    Engine::Battery Battery() const override;
    // Whether any interface but the machine's own is up; it can't tell a carrier's network from others.
    NetworkReach Network() const override;
    ScreenMargins CoveredMargins(Vec2f screen) const override;

private:
    float _notch;
    float _homeBar;
};

} // namespace Engine
