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

void VorskHaptics::LightHaptic()
{
    if (_isOn)
        _device.TapLightly();
}

void VorskHaptics::MediumHaptic()
{
    if (_isOn)
        _device.TapFirmly();
}

// Phones tell no difference between medium and heavy.
void VorskHaptics::HeavyHaptic()
{
    MediumHaptic();
}

void VorskHaptics::LightVibration()
{
    _tasks.Start(VibrateLightlyAsync());
}

void VorskHaptics::MediumBuildupVibrationOverTime(int milliseconds)
{
    _tasks.Start(BuildUpAsync(milliseconds));
}

Engine::Task<> VorskHaptics::VibrateLightlyAsync()
{
    LightHaptic();
    co_await _clock.NextFrame();
    LightHaptic();
    co_await _clock.NextFrame();
    LightHaptic();
}

Engine::Task<> VorskHaptics::BuildUpAsync(int milliseconds)
{
    const auto end = _clock.Now() + std::chrono::milliseconds(milliseconds);
    while (_clock.Now() < end)
    {
        MediumHaptic();
        co_await _clock.DelayAsync(buildupPause);
    }
    HeavyHaptic();
}

} // namespace Vorsk::Core
