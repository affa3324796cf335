/*
 * Turns the configured features into a list ordered by unlock level, and finds in it the first one
 * above the player's level. Progress is measured from the unlock before it, so the search depends
 * on the ascending order.
 */
#include "world/unlocks/ForeshadowManager.h"

#include "events/WorldEventManager.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "world/unlocks/ForeshadowConfig.h"

#include <algorithm>

namespace Vorsk::World
{

ForeshadowManager::ForeshadowManager(const Shared::IFeatureUnlockManager& features,
                                     const Shared::ILevelProgressionManager& progression,
                                     const ForeshadowConfig& config, const Shared::WorldEventManager& events)
    : _features(features)
    , _progression(progression)
    , _config(config)
    , _events(events)
{
}

std::optional<ForeshadowData> ForeshadowManager::CalculateCurrentFeature(bool delayOneLevel) const
{
    const std::int32_t level = _progression.CurrentLevel() - (delayOneLevel ? 1 : 0);
    const bool isInShow = _events.IsParticipating(Shared::Online::EventId::EndOfContent);
    // Before the first unlock, progress counts from level 1: at level 3 with a first unlock at 5
    // it is 2 of 4.
    std::int32_t previous = 1;
    for (const auto& [feature, unlocksAt] : GetListOfFeatures())
    {
        if (isInShow && feature == Shared::FeatureId::EndOfContent)
            continue;
        // With unlocks at 5, 10 and 20, level 12 gives 2 of 10 towards 20. At level 10 with
        // delayOneLevel the search uses 9 and gives 4 of 5, complete.
        if (unlocksAt > level)
            return ForeshadowData{level - previous, unlocksAt - previous, feature,
                                  delayOneLevel && unlocksAt - level == 1};
        previous = unlocksAt;
    }
    return {};
}

std::vector<ForeshadowFeatureData> ForeshadowManager::GetListOfFeatures() const
{
    std::vector<ForeshadowFeatureData> features;
    // Features whose unlock level is -1 are left out.
    for (const auto& [feature, data] : _config.Features)
        if (const std::int32_t unlocksAt = _features.UnlocksAtLevel(feature); unlocksAt != -1)
            features.push_back({feature, unlocksAt});
    std::ranges::stable_sort(features, {}, &ForeshadowFeatureData::UnlocksAt);
    return features;
}

} // namespace Vorsk::World
