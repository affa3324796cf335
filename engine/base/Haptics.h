#pragma once

#include <chrono>

namespace Engine
{

struct HapticPulse
{
    std::chrono::milliseconds Duration;
    float Strength; // 0 to 1
};

// The motor in the player's hand.
class IHapticDevice
{
public:
    virtual ~IHapticDevice() = default;

    virtual bool HasVibrator() const = 0;
    // Whether pulses differ in strength.
    virtual bool HasAmplitudeControl() const = 0;

    virtual void Play(const HapticPulse& pulse) = 0;

    // What the platform itself plays for one of its keys, on some platforms only. 1 is a key on the screen.
    virtual void PlayKey(int) {}
};

// Desktops and tests have none.
class NoHapticDevice final : public IHapticDevice
{
public:
    bool HasVibrator() const override { return false; }
    bool HasAmplitudeControl() const override { return false; }
    void Play(const HapticPulse&) override {}
};

} // namespace Engine
