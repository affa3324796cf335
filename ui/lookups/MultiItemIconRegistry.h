/*
 * Two lookup tables with the same idea, one for items of the ordinary board and one for those of
 * the pet board. Each finds an item's entry by its type and then takes a picture by index. The pet
 * table has one more step between, as its pictures are grouped by variant. Both search their lists
 * from the front, so the first of two entries for the same item wins.
 */
#pragma once

#include "engine/stage/Assets.h"
#include "engine/stage/Sprite.h"
#include "switcher/board/GridItem.h"
#include "switcher/board/PetItemType.h"
#include "switcher/petboard/ZandorItem.h"

#include <boost/describe/class.hpp>

#include <algorithm>
#include <vector>

// Items that cover several cells and show a picture of its own in each.
// Nothing in the game uses this.
namespace Vorsk::Shared
{

struct MultiIconOverride
{
    Switcher::GridItemType ItemType = Switcher::GridItemType::None;
    // GetSprite's index counts into this list, so the order of the pictures matters.
    std::vector<Engine::Asset<Engine::Sprite>> Overrides;
};
BOOST_DESCRIBE_STRUCT(MultiIconOverride, (), (ItemType, Overrides))

struct MultiItemIconRegistry
{
    std::vector<MultiIconOverride> ActiveOverrides;

    // Only says that there is an entry, even if its list of pictures is empty.
    bool HasOverride(Switcher::GridItemType item) const { return Find(item); }
    // None for an item without pictures of its own.
    Engine::Asset<Engine::Sprite> GetSprite(const Switcher::GridItem& item, int index) const
    {
        const MultiIconOverride* found = Find(item.Type);
        // An item without an entry gives none, but an index beyond the list throws
        // std::out_of_range. So does a negative one, which the cast turns into a huge number.
        return found ? found->Overrides.at(std::size_t(index)) : nullptr;
    }

private:
    // The pointer leads into ActiveOverrides and is valid only until that list changes.
    const MultiIconOverride* Find(Switcher::GridItemType item) const
    {
        const auto found = std::ranges::find(ActiveOverrides, item, &MultiIconOverride::ItemType);
        return found == ActiveOverrides.end() ? nullptr : &*found;
    }
};
BOOST_DESCRIBE_STRUCT(MultiItemIconRegistry, (), (ActiveOverrides))

struct PetMultiIconOverrideConfig
{
    Switcher::PetItemConfig Config = Switcher::PetItemConfig::Default;
    std::vector<Engine::Asset<Engine::Sprite>> Overrides;
};
BOOST_DESCRIBE_STRUCT(PetMultiIconOverrideConfig, (), (Config, Overrides))

struct PetMultiIconOverride
{
    Switcher::PetItemType ItemType = Switcher::PetItemType::None;
    // One entry for each variant that has pictures.
    std::vector<PetMultiIconOverrideConfig> Overrides;
};
BOOST_DESCRIBE_STRUCT(PetMultiIconOverride, (), (ItemType, Overrides))

struct PetMultiItemIconRegistry
{
    std::vector<PetMultiIconOverride> ActiveOverrides;

    // Looks at the type alone. GetSprite may still return none when the item's variant isn't
    // listed.
    bool HasOverride(Switcher::PetItemType item) const { return Find(item); }
    // None for an item, or a variant of it, without pictures of its own.
    Engine::Asset<Engine::Sprite> GetSprite(const Switcher::ZandorItem& item, int index) const
    {
        const PetMultiIconOverride* found = Find(item.Type);
        if (!found)
            return nullptr;
        // There is no fallback to the default variant, unlike in GridItemRegistry, where the first
        // one steps in.
        const auto variant =
            std::ranges::find(found->Overrides, item.Config, &PetMultiIconOverrideConfig::Config);
        // As above, a listed variant with an index out of range throws instead of giving none.
        return variant == found->Overrides.end() ? nullptr : variant->Overrides.at(std::size_t(index));
    }

private:
    // Null when the type has no entry; otherwise valid until ActiveOverrides changes.
    const PetMultiIconOverride* Find(Switcher::PetItemType item) const
    {
        const auto found = std::ranges::find(ActiveOverrides, item, &PetMultiIconOverride::ItemType);
        return found == ActiveOverrides.end() ? nullptr : &*found;
    }
};
BOOST_DESCRIBE_STRUCT(PetMultiItemIconRegistry, (), (ActiveOverrides))

} // namespace Vorsk::Shared
