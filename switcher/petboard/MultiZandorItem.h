#pragma once

#include "switcher/petboard/ZandorItem.h"

#include <vector>

namespace Vorsk::Switcher
{

struct PetShape;

// An item that covers several cells. Each holds an item of its own; one of them, the parent, has the health
// and the behaviour, and the others hand every operation on to it, but for their turn.
class MultiZandorItem : public ZandorItem
{
public:
    // For the kinds that have a shape.
    MultiZandorItem(PetItemType type, PetItemConfig config, GridColor color);

    const PetShape& Shape;
    MultiZandorItem* Parent = nullptr; // null on the parent itself
    bool Flipped = false;              // became the parent when the board was mirrored
    // The other parts that still stand, in the order of the shape: of a block the right one, the upper left
    // and the upper right one; of a wall those below the top, the lowest first.
    std::vector<MultiZandorItem*> Children;

    bool IsChild() const { return Parent != nullptr; }
    MultiZandorItem& Root() { return Parent ? *Parent : *this; }
    const MultiZandorItem& Root() const { return Parent ? *Parent : *this; }

    void AddChild(MultiZandorItem& child);
    // After the board was mirrored: the part that is now on the left takes over as parent.
    void InverseParent();

    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) final;

protected:
    // The reaction of the whole item, on its parent.
    virtual Engine::Task<bool> MultiInteractAsync(PetOperation operation, IPetItemContext& context) = 0;
};

} // namespace Vorsk::Switcher
