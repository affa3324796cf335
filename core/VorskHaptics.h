#pragma once

#include "engine/base/TaskScope.h"

namespace Engine
{
class FrameClock;
class IHapticDevice;
struct IPreferences;
} // namespace Engine

namespace Vorsk::Core
{

// What the player feels, unless they have switched it off. Nothing here is waited for.
class VorskHaptics
{
public:
    VorskHaptics(Engine::IHapticDevice& device, Engine::IPreferences& preferences, Engine::FrameClock& clock);

    void SetHapticState(bool isOn);
    bool GetHapticState() const { return _isOn; }

    void LightHaptic();
    void MediumHaptic();
    void HeavyHaptic();

    // A light tap in this frame and in the next two.
    void LightVibration();
    // Firm taps for a time, then a heavy one.
    void MediumBuildupVibrationOverTime(int milliseconds);

private:
    Engine::Task<> VibrateLightlyAsync();
    Engine::Task<> BuildUpAsync(int milliseconds);

    Engine::IHapticDevice& _device;
    Engine::IPreferences& _preferences;
    Engine::FrameClock& _clock;
    bool _isOn;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Core
