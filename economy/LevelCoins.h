#pragma once

#include "engine/base/EntryPoints.h"

#include <cstdint>

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Shared
{

class ICurrencyInventory;

// What a won level pays. Its coins are still counted while its end is shown, so until then they are only
// promised. Should the game end meanwhile, the next start keeps the promise.
class LevelCoins final : public Engine::IStartable
{
public:
    LevelCoins(Core::IKeyValueStore& preferences, ICurrencyInventory& inventory)
        : _preferences(preferences)
        , _inventory(inventory)
    {
    }

    void Start() override;

    // In place of any promise before.
    void Promise(std::int32_t coins);
    // Never less than was promised. Answers how many.
    std::int32_t Pay(std::int32_t coins);

private:
    Core::IKeyValueStore& _preferences;
    ICurrencyInventory& _inventory;
};

} // namespace Vorsk::Shared
