#pragma once

namespace Engine
{

// The motor in the player's hand.
class IHapticDevice
{
public:
    virtual ~IHapticDevice() = default;

    virtual void TapLightly() = 0;
    virtual void TapFirmly() = 0;
};

// Desktops and tests have none.
class NoHapticDevice final : public IHapticDevice
{
public:
    void TapLightly() override {}
    void TapFirmly() override {}
};

} // namespace Engine
