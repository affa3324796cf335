#pragma once

#include "core/storage/Storage.h"
#include "economy/LevelStakes.h"

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared
{

class ICurrencyInventory;
class ILevelProgressionManager;
class LifeManager;

// What the player puts into a level by pressing play. He gets it back when the level can't be played after
// all.
class PlayersStakes
{
public:
    PlayersStakes(LifeManager& lives, ICurrencyInventory& inventory, ILevelProgressionManager& progression,
                  IMutableStorage<LevelStakes>& record, Core::IKeyValueStore& preferences,
                  Dorvik::Events::Meta& tracking);

    void TakeLife();
    // False when he has none.
    bool TakeBooster(Consumable booster);

    // The player sees his level. Whoever closes the game now has lost it.
    void OnLevelShown();
    void Return();
    // The game may have been closed on the way into a level.
    void ReturnUnplayed();

private:
    LifeManager& _lives;
    ICurrencyInventory& _inventory;
    ILevelProgressionManager& _progression;
    IMutableStorage<LevelStakes>& _record;
    Core::IKeyValueStore& _preferences;
    Dorvik::Events::Meta& _tracking;
};

} // namespace Vorsk::Shared
