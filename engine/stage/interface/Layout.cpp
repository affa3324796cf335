/*
 * Computes sizes and places for the children of layout groups, first across and then upward,
 * because the height of a wrapped text follows from its width. Only a group without an enabled
 * group around it starts by itself, from OnLayout or LayOutNow; Arrange then passes down to the
 * groups inside. Sizes travel the other way: SizeOf asks a fitting child group for its NeededSize,
 * which asks its own children. ScaleToFit stands apart and only sets a scale.
 */
#include "engine/stage/interface/Layout.h"

#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Text.h"

#include <algorithm>

namespace Engine
{

namespace
{

constexpr auto across = &Vec2f::x;
constexpr auto upward = &Vec2f::y;

LayoutGroup* GroupOf(const Object& object)
{
    LayoutGroup* group = object.Find<LayoutGroup>();
    return group && group->IsEnabled() ? group : nullptr;
}

LayoutGroup* GroupAround(const Object& object)
{
    return object.Parent() ? GroupOf(*object.Parent()) : nullptr;
}

} // namespace

void LayOutNow(Object& object)
{
    // The climb ends at the first parent without an enabled group, since a group's size may change
    // the places in all those around it.
    Object* outermost = &object;
    while (GroupAround(*outermost))
        outermost = outermost->Parent();
    for (LayoutGroup* group : outermost->AllInTree<LayoutGroup>())
        if (group->IsEnabled() && !GroupAround(group->Owner()))
            group->LayOut();
}

void LayoutGroup::OnLayout()
{
    if (!GroupAround(Owner()))
        LayOut();
}

void LayoutGroup::LayOut()
{
    Rect& area = Owner().Get<Rect>();
    for (const Axis axis : {across, upward})
    {
        if (Fits(axis))
        {
            const float least = CoversParent ? Owner().Parent()->Get<Rect>().Size().*axis : 0;
            // Adds the difference instead of assigning the size, so this holds for anchors that
            // lie apart too, where SizeDelta is not the whole size.
            area.SizeDelta.*axis += std::max(NeededSize(axis), least) - area.Size().*axis;
        }
        Arrange(axis);
    }
}

bool LayoutGroup::IsAlong(Axis axis) const
{
    // Both comparisons are false for the upward axis of a vertical group, which makes them equal:
    // that axis is along, too.
    return (axis == across) == (Direction == Direction::Horizontal);
}

bool LayoutGroup::Fits(Axis axis) const
{
    return axis == across ? FitsWidth : FitsHeight;
}

float LayoutGroup::PaddingOf(Axis axis) const
{
    return axis == across ? Padding.Left + Padding.Right : Padding.Top + Padding.Bottom;
}

template <class Use>
void LayoutGroup::ForEachChild(Use use) const
{
    for (const auto& child : Owner().Children())
    {
        const LayoutElement* element = child->Find<LayoutElement>();
        if (child->IsActiveSelf() && child->Find<Rect>() && !(element && element->IsIgnored))
            use(*child, element ? element->Flexible : 1);
    }
}

// The size before any free room is shared out. A stretched child without a minimum counts as 0
// here, and with a MinimalSize of 40 as 40.
float LayoutGroup::SizeOf(const Object& child, Axis axis) const
{
    const LayoutElement* element = child.Find<LayoutElement>();
    const LayoutGroup* group = GroupOf(child);
    const Text* text = element && element->FitsText ? child.Find<Text>() : nullptr;
    const Rect& area = child.Get<Rect>();
    const float minimum = element ? element->MinimalSize.*axis : -1;
    const bool isStretched = IsAlong(axis) ? StretchesAlong : StretchesAcross;

    float size = 0;
    if (group && group->Fits(axis))
        size = group->NeededSize(axis);
    else if (text && axis == upward)
        size = text->PreferredSize(area.Width()).y;
    else if (text && !text->Style.WrapsLines)
        size = text->PreferredSize().x;
    else if (minimum < 0 && !isStretched)
        size = area.Size().*axis;
    return std::max(size, minimum);
}

float LayoutGroup::NeededSize(Axis axis) const
{
    // Starts one gap below zero, as each child adds a gap: three children of 10 with Spacing 5
    // give -5 + 15 + 15 + 15 = 40.
    float sum = -Spacing;
    float largest = 0;
    ForEachChild(
        [&](const Object& child, float)
        {
            const float size = SizeOf(child, axis);
            sum += Spacing + size;
            largest = std::max(largest, size);
        });
    return PaddingOf(axis) + (IsAlong(axis) ? std::max(sum, 0.0f) : largest);
}

// Places count from the upper left corner, where the first child lies.
void LayoutGroup::Arrange(Axis axis)
{
    const bool isAlong = IsAlong(axis);
    const float room = Owner().Get<Rect>().Size().*axis - PaddingOf(axis);
    const float corner = axis == across ? 0 : 1;
    const float first = axis == across ? Padding.Left : Padding.Top;
    // Alignment.y counts from the bottom, but places count from the top.
    const float alignment = axis == across ? Alignment.x : 1 - Alignment.y;

    // With a room of 100 and a need of 50, 50 are free, and an alignment of 0.5 moves the first
    // child by 25. Shares of 1 and 2 would split 60 into 20 and 40 instead, and leave nothing to
    // align.
    float free = room - (NeededSize(axis) - PaddingOf(axis));
    float perShare = 0;
    if (isAlong && StretchesAlong && free > 0)
    {
        float shares = 0;
        ForEachChild([&](const Object&, float flexible) { shares += flexible; });
        if (shares > 0)
        {
            perShare = free / shares;
            free = 0;
        }
    }

    float next = first + free * alignment;
    ForEachChild(
        [&](Object& child, float flexible)
        {
            float size = SizeOf(child, axis) + perShare * flexible;
            if (!isAlong)
            {
                if (StretchesAcross)
                    size = room;
                next = first + (room - size) * alignment;
            }
            Rect& area = child.Get<Rect>();
            // Must come before the size: with both anchors on one point, SizeDelta is the whole
            // size.
            area.AnchorMin.*axis = area.AnchorMax.*axis = corner;
            area.SizeDelta.*axis = size;
            if (axis == across)
                child.LocalPosition.x = next + size * area.Pivot.x;
            else
                child.LocalPosition.y = -next - size * (1 - area.Pivot.y);
            next += size + Spacing;
            // Comes after the child has its size, from which the inner group takes its room.
            if (LayoutGroup* group = GroupOf(child))
                group->Arrange(axis);
        });
}

void ScaleToFit::OnLayout()
{
    const Vec2f size = Owner().Get<Rect>().Size();
    const Vec2f room = Owner().Parent()->Get<Rect>().Size();
    // The smaller ratio keeps both sides within the parent: 100 by 100 in a room of 300 by 200 is
    // scaled by 2, not 3.
    const float scale = std::min(room.x / size.x, room.y / size.y);
    Owner().LocalScale = {scale, scale, 1};
}

} // namespace Engine
