#include "app/DeviceTierSystem.h"

#include "core/Debug.h"
#include "core/VorskHaptics.h"
#include "engine/base/Preferences.h"
#include "engine/stage/Stage.h"

#include <algorithm>
#include <chrono>
#include <numeric>

namespace Vorsk::Shared
{

namespace
{

constexpr auto hasRunTestKey = "com.vorskstudio.devicetiersystem.hasruntest";
constexpr auto currentTierKey = "com.vorskstudio.devicetiersystem.tier";

} // namespace

TierTestResult TierTestResult::Of(std::vector<float> frameTimes)
{
    if (frameTimes.empty())
    {
        Debug::WarningWithBreadcrumb("DeviceTierSystem. No frame data collected.");
        return {};
    }
    std::ranges::sort(frameTimes);
    const std::size_t count = frameTimes.size();
    return {.Average = std::accumulate(frameTimes.begin(), frameTimes.end(), 0.0f) / float(count),
            .Median = (frameTimes[(count - 1) / 2] + frameTimes[count / 2]) / 2,
            .Min = frameTimes.front(),
            .Max = frameTimes.back()};
}

DeviceTierSystem::DeviceTierSystem(const DeviceTierSystemConfig& config, Engine::IPreferences& preferences,
                                   Core::VorskHaptics& haptics, Engine::Stage& stage, Engine::Assets& assets)
    : Tier(preferences.GetInt(currentTierKey, int(DeviceTier::Standard)) == int(DeviceTier::Low)
               ? DeviceTier::Low
               : DeviceTier::Standard)
    , _config(config)
    , _preferences(preferences)
    , _haptics(haptics)
    , _stage(stage)
    , _assets(assets)
{
}

void DeviceTierSystem::Configure()
{
    Tier = DeviceTier::Standard;
    if (!_haptics.IsHapticsSupported())
        _haptics.SetHapticState(false);
}

bool DeviceTierSystem::ShouldRunTest() const
{
    return _preferences.GetInt(hasRunTestKey, 0) < 1;
}

void DeviceTierSystem::ClearCurrentTier()
{
    _preferences.Delete(hasRunTestKey);
    Tier = DeviceTier::Standard;
}

Engine::Task<DeviceTier> DeviceTierSystem::RunAsync()
{
    bool isSlow = _config.RunDrawCallsTest &&
                  co_await IsSlowerAsync(_config.DrawCallsSceneName, _config.DrawCallsTestDuration,
                                         _config.DrawCallsThreshold);
    if (_config.RunFillRateTest)
        isSlow |= co_await IsSlowerAsync(_config.FillRateSceneName, _config.FillRateTestDuration,
                                         _config.FillRateThreshold);
    Tier = isSlow ? DeviceTier::Low : DeviceTier::Standard;
    _preferences.SetInt(hasRunTestKey, 1);
    _preferences.SetInt(currentTierKey, int(Tier));
    co_return Tier;
}

Engine::Task<bool> DeviceTierSystem::IsSlowerAsync(const std::string& scene, float duration, float threshold)
{
    Engine::Object& test = _stage.Instantiate(_assets.Get<Engine::Template>(scene), _stage.Root());
    co_await _stage.Clock.DelayAsync(std::chrono::milliseconds(100));
    const TierTestResult result = co_await CollectFrameData(duration, 10);
    test.Destroy();
    co_return result.Average > threshold;
}

Engine::Task<TierTestResult> DeviceTierSystem::CollectFrameData(float duration, int skipFrames)
{
    std::vector<float> frameTimes;
    for (float elapsed = 0; elapsed < duration;)
    {
        co_await _stage.Clock.NextFrame();
        const float frameTime = _stage.Clock.DeltaSeconds();
        elapsed += frameTime;
        if (skipFrames > 0)
            --skipFrames;
        else
            frameTimes.push_back(frameTime);
    }
    co_return TierTestResult::Of(std::move(frameTimes));
}

} // namespace Vorsk::Shared
