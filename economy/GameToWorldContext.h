#pragma once

#include "economy/Consumables.h"
#include "engine/base/OrderedMap.h"
#include "online/PlayerRecords.h"
#include "switcher/board/GridItemType.h"
#include "switcher/board/LevelData.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <optional>
#include <vector>

namespace Vorsk::Shared
{

struct CollectedItem
{
    Switcher::GridItemTypeColor Item = {};
    std::int32_t Count = 0;
};
BOOST_DESCRIBE_STRUCT(CollectedItem, (), (Item, Count))

// What the world gets from a level that has ended. Empty when the player doesn't come from one.
//
// That of a won level is stored in the save that records the win, and is the only account of what the level
// has brought. CollectionManager books all that follows from it, and clears it in the same save.
struct GameToWorldContext
{
    bool Empty = true;
    bool CompletedLevel = false;
    bool EndOfContent = false; // it was a stage of the show after the last level
    std::int32_t MovesLeft = 0;
    std::int32_t Multiplier = 1; // as it was settled with the win, for all that is multiplied
    Engine::OrderedMap<Consumable, std::int32_t> GatheredCurrencies = {}; // not multiplied yet
    bool IsPaid = false;                                                  // they are in the wallet
    std::vector<CollectedItem> CollectedItems = {};
    Engine::OrderedMap<Switcher::GridItemType, int> BoostersCreated = {};
    Engine::OrderedMap<Switcher::PowerUpComboType, int> BoosterMergeCreated = {};
    std::optional<Online::UserProfile> SaveLureTarget = {}; // whose pet it was about
    Switcher::ZandorModeType PetModeType = Switcher::ZandorModeType::Save;
    Switcher::GridColor CousinColor = Switcher::GridColor::None;
    bool WonDuel = false;

    bool HadCousin(Switcher::GridColor color) const { return !Empty && color == CousinColor; }
    std::int32_t Collected(Switcher::GridItemTypeColor item) const
    {
        for (const CollectedItem& collected : CollectedItems)
            if (collected.Item == item)
                return collected.Count;
        return 0;
    }
};
BOOST_DESCRIBE_STRUCT(GameToWorldContext, (),
                      (Empty, CompletedLevel, EndOfContent, MovesLeft, Multiplier, GatheredCurrencies, IsPaid,
                       CollectedItems, BoostersCreated, BoosterMergeCreated, SaveLureTarget, PetModeType,
                       CousinColor, WonDuel))

} // namespace Vorsk::Shared
