#pragma once

#include "engine/base/Event.h"
#include "levels/FeatureId.h"

#include <cstdint>
#include <span>
#include <vector>

namespace Vorsk::Shared
{

class ILevelProgressionManager;

namespace Online
{
class ReleaseMetaDataCache;
}

struct FeatureUnlock
{
    Vorsk::Shared::FeatureId FeatureId;
    std::int32_t Level;
};

// At which level each feature opens.
class IFeatureUnlockManager
{
public:
    virtual ~IFeatureUnlockManager() = default;

    // The start of endless play has moved.
    Engine::Event<> OnUnlocksUpdated;

    virtual std::vector<FeatureId> QueryUnlocked(std::int32_t level) const = 0;
    // `delayed`: only from the level after on. False for what never opens.
    virtual bool HasUnlocked(FeatureId feature, bool delayed) const = 0;
    // -1 for what never opens.
    virtual std::int32_t UnlocksAtLevel(FeatureId feature) const = 0;
    virtual std::int32_t NumLevelsUntilUnlock(FeatureId feature) const = 0;
    virtual bool UnlocksAtCurrentLevel(FeatureId feature) const = 0;
    virtual bool IsFeatureEnabled(FeatureId feature) const = 0;
};

class FeatureUnlockManager final : public IFeatureUnlockManager
{
public:
    FeatureUnlockManager(const ILevelProgressionManager& progression, Online::ReleaseMetaDataCache& releases);

    std::vector<FeatureId> QueryUnlocked(std::int32_t level) const override;
    bool HasUnlocked(FeatureId feature, bool delayed) const override;
    std::int32_t UnlocksAtLevel(FeatureId feature) const override;
    std::int32_t NumLevelsUntilUnlock(FeatureId feature) const override;
    bool UnlocksAtCurrentLevel(FeatureId feature) const override;
    bool IsFeatureEnabled(FeatureId feature) const override;

private:
    const ILevelProgressionManager& _progression;
    std::vector<FeatureUnlock> _unlocks;
    Engine::Connection _releasesUpdated;
};

// The first of `contains` that is among `ids`, or None.
FeatureId GetIfPartOfSet(std::span<const FeatureId> ids, std::span<const FeatureId> contains);

} // namespace Vorsk::Shared
