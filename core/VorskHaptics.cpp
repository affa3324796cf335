#include "core/VorskHaptics.h"

#include "engine/base/FrameClock.h"
#include "engine/base/Haptics.h"
#include "engine/base/Preferences.h"

namespace Vorsk::Core
{

namespace
{

using namespace std::chrono_literals;

constexpr char hapticsKey[] = "PrefHapticsKeys";
constexpr auto buildupPause = 50ms;
constexpr int keyOnTheScreen = 1;

constexpr Engine::HapticPulse lightImpact{40ms, 0.156f};
constexpr Engine::HapticPulse rigidImpact{40ms, 1};

} // namespace

VorskHaptics::VorskHaptics(Engine::IHapticDevice& device, Engine::IPreferences& preferences,
                           Engine::FrameClock& clock)
    : _device(device)
    , _preferences(preferences)
    , _clock(clock)
    , _isOn(preferences.GetInt(hapticsKey, 1) == 1)
{
}

void VorskHaptics::SetHapticState(bool isOn)
{
    _isOn = isOn;
    _preferences.SetInt(hapticsKey, isOn ? 1 : 0);
}

bool VorskHaptics::IsHapticsSupported() const
{
    return _device.HasVibrator() && _device.HasAmplitudeControl();
}

void VorskHaptics::LightHaptic()
{
    Tap(lightImpact);
}

void VorskHaptics::MediumHaptic()
{
    Tap(rigidImpact);
}

void VorskHaptics::HeavyHaptic()
{
    Tap(rigidImpact);
}

void VorskHaptics::Tap(const Engine::HapticPulse& pulse)
{
    if (!_isOn)
        return;
    if (UseLegacyHaptics)
        _device.PlayKey(keyOnTheScreen);
    else
        _device.Play(pulse);
}

void VorskHaptics::ByPassExecute(int key)
{
    _device.PlayKey(key);
}

void VorskHaptics::LightVibration()
{
    _tasks.Start(VibrateLightlyAsync());
}

void VorskHaptics::MediumBuildupVibrationOverTime(int milliseconds)
{
    _tasks.Start(MediumBuildupVibrationOverTimeAsync(milliseconds));
}

Engine::Task<> VorskHaptics::VibrateLightlyAsync()
{
    LightHaptic();
    co_await _clock.NextFrame();
    LightHaptic();
    co_await _clock.NextFrame();
    LightHaptic();
}

Engine::Task<> VorskHaptics::LightVibrationOverTime(int frames)
{
    if (!_isOn)
        co_return;
    for (; frames > 0; --frames)
    {
        LightHaptic();
        co_await _clock.NextFrame();
    }
}

Engine::Task<> VorskHaptics::MediumBuildupVibrationOverTimeAsync(int milliseconds)
{
    if (!_isOn)
        co_return;
    Engine::Completion<> signal;
    const Engine::Task<> taps = MediumVibration(signal);
    co_await _clock.DelayAsync(std::chrono::milliseconds(milliseconds));
    signal.Complete();
    HeavyHaptic();
}

Engine::Task<> VorskHaptics::MediumVibration(const Engine::Completion<>& signal)
{
    if (!_isOn)
        co_return;
    while (!signal.IsDone())
    {
        MediumHaptic();
        co_await _clock.DelayAsync(buildupPause);
    }
}

} // namespace Vorsk::Core
