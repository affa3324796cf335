#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

namespace Engine
{
class FrameClock;
class IHapticDevice;
struct HapticPulse;
struct IPreferences;
} // namespace Engine

namespace Vorsk::Core
{

// What the player feels, unless they have switched it off.
class VorskHaptics
{
public:
    VorskHaptics(Engine::IHapticDevice& device, Engine::IPreferences& preferences, Engine::FrameClock& clock);

    void SetHapticState(bool isOn);
    bool GetHapticState() const { return _isOn; }
    // Without different strengths there are no haptics.
    bool IsHapticsSupported() const;

    void LightHaptic();
    void MediumHaptic();
    void HeavyHaptic();

    // A light tap in this frame and in the next two.
    void LightVibration();
    // A light tap in each of so many frames.
    Engine::Task<> LightVibrationOverTime(int frames);

    // Medium taps for a time, then a heavy one.
    void MediumBuildupVibrationOverTime(int milliseconds);
    Engine::Task<> MediumBuildupVibrationOverTimeAsync(int milliseconds);
    // Medium taps until the signal has been given.
    Engine::Task<> MediumVibration(const Engine::Completion<>& signal);

    // Every tap becomes the platform's own feedback for a key.
    bool UseLegacyHaptics = false;
    // The same for any key, also when the player has switched haptics off.
    void ByPassExecute(int key);

private:
    Engine::Task<> VibrateLightlyAsync();
    void Tap(const Engine::HapticPulse& pulse);

    Engine::IHapticDevice& _device;
    Engine::IPreferences& _preferences;
    Engine::FrameClock& _clock;
    bool _isOn;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Core
