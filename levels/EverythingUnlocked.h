/*
 * Answers each question about unlocking with a constant, without looking at the player's level or
 * at a table.
 */
#pragma once

#include "levels/FeatureUnlockManager.h"

#include <cstdint>
#include <vector>

namespace Vorsk::Shared
{

// Everything has been open for long.
class EverythingUnlocked final : public IFeatureUnlockManager
{
public:
    // Empty for level 1 too, though UnlocksAtLevel names it, so no feature turns up as newly
    // opened.
    std::vector<FeatureId> QueryUnlocked(std::int32_t) const override { return {}; }
    bool HasUnlocked(FeatureId, bool) const override { return true; }
    std::int32_t UnlocksAtLevel(FeatureId) const override { return 1; }
    std::int32_t NumLevelsUntilUnlock(FeatureId) const override { return 0; }
    bool UnlocksAtCurrentLevel(FeatureId) const override { return false; }
    bool IsFeatureEnabled(FeatureId) const override { return true; }
};

} // namespace Vorsk::Shared
