/*
 * Ties the parts of an item together and sends operations to the one that acts for all. Links must
 * stay one level deep, since Root follows Parent just once.
 */
#include "switcher/petboard/MultiZandorItem.h"

#include "switcher/petboard/PetShape.h"

#include <utility>

namespace Vorsk::Switcher
{

MultiZandorItem::MultiZandorItem(PetItemType type, PetItemConfig config, GridColor color)
    : ZandorItem(type, config, color)
    , Shape(*GetShape(type))
{
}

void MultiZandorItem::AddChild(MultiZandorItem& child)
{
    Children.push_back(&child);
    child.Parent = this;
}

void MultiZandorItem::InverseParent()
{
    if (!Shape.IsRigid || Children.empty())
        return;
    // Emptied first, so the old parent has no children when it joins as the last one: right, upper
    // left, upper right become the right part with upper left, upper right and the old parent.
    const std::vector<MultiZandorItem*> parts = std::exchange(Children, {});
    MultiZandorItem& parent = *parts.front();
    parent.Parent = nullptr;
    parent.Flipped = true;
    for (std::size_t i = 1; i < parts.size(); ++i)
        parent.AddChild(*parts[i]);
    parent.AddChild(*this);
}

Engine::Task<bool> MultiZandorItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    // Otherwise the item would take a turn for each of its parts.
    if (IsChild() && operation.Op == PetItemOp::Activation)
        co_return false;
    co_return co_await Root().MultiInteractAsync(operation, context);
}

} // namespace Vorsk::Switcher
