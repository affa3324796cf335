#pragma once

namespace Vorsk::Shared
{

class ICurrencyInventory;
class IFeatureUnlockManager;
class ILevelProgressionManager;

// How many times over the player collects: once more for a full streak, and once more in a gold rush. Without
// a pet always once.
int CurrentMultiplier(int baseMulti, bool hasPet, const ILevelProgressionManager& progression,
                      const IFeatureUnlockManager& features, const ICurrencyInventory& inventory);

} // namespace Vorsk::Shared
