#pragma once

#include "levels/FeatureId.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace Vorsk::Shared
{
class IFeatureUnlockManager;
class ILevelProgressionManager;
class WorldEventManager;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

struct ForeshadowConfig;

// How far the player is from the next feature, in levels since the one before.
struct ForeshadowData
{
    std::int32_t CurrentProgress = 0;
    std::int32_t MaxProgress = 1;
    Vorsk::Shared::FeatureId FeatureId = Vorsk::Shared::FeatureId::None;
    bool IsComplete = false; // the level that was just won has opened it

    bool operator==(const ForeshadowData&) const = default;
};

struct ForeshadowFeatureData
{
    Vorsk::Shared::FeatureId FeatureId;
    std::int32_t UnlocksAt;
};

// Tells what the player can look forward to.
class ForeshadowManager
{
public:
    ForeshadowManager(const Shared::IFeatureUnlockManager& features,
                      const Shared::ILevelProgressionManager& progression, const ForeshadowConfig& config,
                      const Shared::WorldEventManager& events);

    // `delayOneLevel`: as it was before the level that was just won. Nothing when all is open.
    std::optional<ForeshadowData> CalculateCurrentFeature(bool delayOneLevel) const;
    // From the first to the last, open or not.
    std::vector<ForeshadowFeatureData> GetListOfFeatures() const;

private:
    const Shared::IFeatureUnlockManager& _features;
    const Shared::ILevelProgressionManager& _progression;
    const ForeshadowConfig& _config;
    const Shared::WorldEventManager& _events;
};

} // namespace Vorsk::World
