#pragma once

#include "engine/base/Task.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <string>
#include <vector>

namespace Engine
{
class Assets;
class Stage;
struct IPreferences;
} // namespace Engine

namespace Vorsk::Core
{
class VorskHaptics;
}

namespace Vorsk::Shared
{

enum class DeviceTier : std::int32_t
{
    Low = 0,
    Standard = 1
};
BOOST_DESCRIBE_ENUM(DeviceTier, Low, Standard)

// Times are in seconds, scenes are templates.
struct DeviceTierSystemConfig
{
    bool RunFillRateTest = false;
    bool RunDrawCallsTest = false;
    float FillRateTestDuration = 0;
    float DrawCallsTestDuration = 0;
    std::string FillRateSceneName;
    std::string DrawCallsSceneName;
    float FillRateThreshold = 0; // frames may take so long on average
    float DrawCallsThreshold = 0;
};
BOOST_DESCRIBE_STRUCT(DeviceTierSystemConfig, (),
                      (RunFillRateTest, RunDrawCallsTest, FillRateTestDuration, DrawCallsTestDuration,
                       FillRateSceneName, DrawCallsSceneName, FillRateThreshold, DrawCallsThreshold))

// How long frames took, in seconds.
struct TierTestResult
{
    float Average = 0;
    float Median = 0;
    float Min = 0;
    float Max = 0;

    static TierTestResult Of(std::vector<float> frameTimes);
};

// How much the device can draw. Nothing in the game measures it: every start counts the device as a standard
// one.
class DeviceTierSystem
{
public:
    DeviceTierSystem(const DeviceTierSystemConfig& config, Engine::IPreferences& preferences,
                     Core::VorskHaptics& haptics, Engine::Stage& stage, Engine::Assets& assets);

    DeviceTier Tier;

    // For the start of the game: also switches haptics off where they can't be felt as meant.
    void Configure();

    bool ShouldRunTest() const;
    void ClearCurrentTier();
    // Shows scenes that are hard to draw, and remembers how the device did.
    Engine::Task<DeviceTier> RunAsync();
    Engine::Task<TierTestResult> CollectFrameData(float duration, int skipFrames);

private:
    Engine::Task<bool> IsSlowerAsync(const std::string& scene, float duration, float threshold);

    const DeviceTierSystemConfig& _config;
    Engine::IPreferences& _preferences;
    Core::VorskHaptics& _haptics;
    Engine::Stage& _stage;
    Engine::Assets& _assets;
};

} // namespace Vorsk::Shared
