#include "economy/CurrentMultiplier.h"

#include "economy/ICurrencyInventory.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"

namespace Vorsk::Shared
{

int CurrentMultiplier(int baseMulti, bool hasPet, const ILevelProgressionManager& progression,
                      const IFeatureUnlockManager& features, const ICurrencyInventory& inventory)
{
    if (!hasPet)
        return 1;
    const bool hasStreak =
        progression.IsStreakMultiplyActive() && features.HasUnlocked(FeatureId::LevelStreak, false);
    return baseMulti + (hasStreak ? 1 : 0) + (inventory.Amount(Consumable::SocialBooster2) > 0 ? 1 : 0);
}

} // namespace Vorsk::Shared
