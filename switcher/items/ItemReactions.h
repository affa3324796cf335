#pragma once

#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"
#include "switcher/board/ItemOperation.h"
#include "switcher/board/MultiGridItem.h"
#include "switcher/items/IInteractionContext.h"

#include <concepts>
#include <initializer_list>
#include <string>
#include <type_traits>

// What several kinds of items do alike.
namespace Vorsk::Switcher
{

inline constexpr RemovalOptions KeepView{.KeepView = true};

struct ConfigHealth
{
    GridItemConfig Config;
    int Health;
};

// The health that a config gives. One that the kind does not take is an error.
int PickHealth(GridItemConfig config, std::initializer_list<ConfigHealth> accepted, const std::string& error);
// The error for kinds that name the config they refuse.
std::string Refusal(const std::string& text, GridItemConfig config);

// A direct hit, or a match beside the item.
constexpr bool IsHit(GridItemOp op)
{
    return op == GridItemOp::Damage || op == GridItemOp::AdjacentDamage;
}

// A direct hit by a power-up or a firework, which breaks what others cannot.
bool IsPowerHit(const ItemOperation& operation);

// Takes an overlay off at once. An item that it held on the floor has arrived there now.
void RemoveOverlay(GridCoordinate coordinate, IInteractionContext& context);

// The item that has the health of a whole block.
template <std::derived_from<MultiGridItem> T>
T& GetHead(T& part)
{
    MultiGridItem* head = const_cast<std::remove_const_t<T>*>(&part);
    while (head->Parent && head->Parent != head)
        head = head->Parent;
    return static_cast<T&>(*head);
}

// Takes the four items of a block, and destroys what lies over them.
void RemoveBlock(MultiGridItem& parent, IInteractionContext& context);

} // namespace Vorsk::Switcher
