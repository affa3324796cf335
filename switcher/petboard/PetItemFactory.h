#pragma once

#include "switcher/board/GridItemType.h"
#include "switcher/petboard/ZandorItem.h"

#include <concepts>
#include <memory>
#include <utility>
#include <vector>

namespace Vorsk::Switcher
{

// Makes the items of a level's pet board and owns them until the level ends.
class PetItemFactory
{
public:
    // What level files, spawners and claws name.
    ZandorItem& Create(PetItemType type, GridColor color = GridColor::None,
                       PetItemConfig config = PetItemConfig::Default);

    // What only the simulation makes: the pet, projectiles, the claw spawner.
    template <std::derived_from<ZandorItem> T, class... Args>
    T& Make(Args&&... args)
    {
        auto item = std::make_unique<T>(std::forward<Args>(args)...);
        T& made = *item;
        _items.push_back(std::move(item));
        return made;
    }

private:
    std::vector<std::unique_ptr<ZandorItem>> _items;
};

} // namespace Vorsk::Switcher
