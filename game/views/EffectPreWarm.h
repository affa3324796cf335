#pragma once

#include "engine/base/OrderedMap.h"
#include "switcher/board/GridItemType.h"
#include "switcher/board/PetItemType.h"

#include <boost/describe/class.hpp>

#include <span>
#include <string>
#include <vector>

namespace Vorsk::Switcher
{
struct PetItemTypeColor;
}

namespace Vorsk::Game
{

class VfxFactory;

using EffectAmounts = Engine::OrderedMap<std::string, int>; // by name

struct ItemEffects
{
    Switcher::GridItemType Type = Switcher::GridItemType::None;
    Switcher::GridColor Color = Switcher::GridColor::None;
    EffectAmounts Effects;
};
BOOST_DESCRIBE_STRUCT(ItemEffects, (), (Type, Color, Effects))

struct PetItemEffects
{
    Switcher::PetItemType Type = Switcher::PetItemType::None;
    Switcher::GridColor Color = Switcher::GridColor::None;
    EffectAmounts Effects;
};
BOOST_DESCRIBE_STRUCT(PetItemEffects, (), (Type, Color, Effects))

// The effects that a level shows most, and how many at once.
struct ReadyEffects
{
    EffectAmounts Always;
    std::vector<ItemEffects> ForItems;
    EffectAmounts WithPetBoard;
    std::vector<PetItemEffects> ForPetItems;
};
BOOST_DESCRIBE_STRUCT(ReadyEffects, (), (Always, ForItems, WithPetBoard, ForPetItems))

// Makes them for a level with these items, so that none has to be made in a busy moment.
void PreWarmEffects(VfxFactory& factory, const ReadyEffects& effects,
                    std::span<const Switcher::GridItemTypeColor> items);
void PreWarmPetEffects(VfxFactory& factory, const ReadyEffects& effects,
                       std::span<const Switcher::PetItemTypeColor> items);

} // namespace Vorsk::Game
