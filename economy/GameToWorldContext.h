#pragma once

#include "economy/Consumables.h"
#include "engine/base/OrderedMap.h"
#include "online/PlayerRecords.h"
#include "switcher/board/GridItemType.h"

#include <cstdint>
#include <map>
#include <optional>
#include <utility>
#include <vector>

namespace Vorsk::Shared
{

// What the world gets from a level that has ended. Empty when the player doesn't come from one.
struct GameToWorldContext
{
    bool Empty = true;
    bool CompletedLevel = false;
    std::int32_t MovesLeft = 0;
    std::vector<ConsumableAmount> GatheredCurrencies = {}; // to show: they are in the wallet already
    std::map<std::pair<Switcher::GridItemType, Switcher::GridColor>, int> CollectedItems = {};
    Engine::OrderedMap<Switcher::GridItemType, int> BoostersCreated = {};
    Engine::OrderedMap<Switcher::PowerUpComboType, int> BoosterMergeCreated = {};
    std::optional<Online::UserProfile> SaveLureTarget = {};
    Switcher::GridColor CousinColor = Switcher::GridColor::None;

    bool HadCousin(Switcher::GridColor color) const { return !Empty && color == CousinColor; }
};

} // namespace Vorsk::Shared
