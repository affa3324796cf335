/*
 * Computes a rectangle's size, edges and offsets from its anchors, pivot and SizeDelta, with the
 * object's LocalPosition as the place of the pivot. Sizes are worked out anew through the parents
 * on each call, so nothing has to be kept up to date.
 */
#include "engine/stage/Rect.h"

#include "engine/stage/Object.h"

namespace Engine
{

namespace
{

constexpr Vec2f Scaled(Vec2f a, Vec2f b)
{
    return {a.x * b.x, a.y * b.y};
}

} // namespace

Vec2f Rect::SizeIn(Vec2f parent) const
{
    return Scaled(AnchorMax - AnchorMin, parent) + SizeDelta;
}

Vec2f Rect::AnchorIn(const Rect* parent, Vec2f parentSize) const
{
    const Vec2f parentPivot = parent ? parent->Pivot : Vec2f{};
    return Scaled(AnchorMin + Scaled(AnchorMax - AnchorMin, Pivot) - parentPivot, parentSize);
}

Vec2f Rect::Size() const
{
    const Object* parent = Owner().Parent();
    // Goes up parent by parent and ends at one without a rectangle, which counts as size 0.
    return SizeIn(parent && parent->_rect ? parent->_rect->Size() : Vec2f{});
}

void Rect::SetSize(Vec2f size)
{
    SizeDelta += size - Size();
}

Vec2f Rect::OffsetMin() const
{
    const Vec3f position = Owner().LocalPosition;
    return Vec2f{position.x, position.y} - Scaled(SizeDelta, Pivot);
}

Vec2f Rect::OffsetMax() const
{
    return OffsetMin() + SizeDelta;
}

void Rect::SetOffsetMin(Vec2f offset)
{
    const Vec2f change = offset - OffsetMin();
    // The opposite corner stays: with the pivot at 0.5, an offset raised by 10 takes 10 off the
    // size and moves the pivot by 5.
    SizeDelta -= change;
    const Vec2f move = Scaled(change, Vec2f{1, 1} - Pivot);
    Owner().LocalPosition += {move.x, move.y, 0};
}

void Rect::SetOffsetMax(Vec2f offset)
{
    const Vec2f change = offset - OffsetMax();
    SizeDelta += change;
    const Vec2f move = Scaled(change, Pivot);
    Owner().LocalPosition += {move.x, move.y, 0};
}

void Rect::Stretch()
{
    AnchorMin = {0, 0};
    AnchorMax = {1, 1};
    SizeDelta = {0, 0};
    Owner().LocalPosition.x = 0;
    Owner().LocalPosition.y = 0;
}

Vec2f Rect::LowerLeft() const
{
    return -Scaled(Size(), Pivot);
}

Vec2f Rect::UpperRight() const
{
    return Scaled(Size(), Vec2f{1, 1} - Pivot);
}

bool Rect::Contains(Vec2f worldPoint) const
{
    const std::optional<Vec2f> point = Owner().World().SeenAt(worldPoint);
    const Vec2f low = LowerLeft();
    const Vec2f high = UpperRight();
    // The edges count as inside. Where SeenAt gives no point, the answer is no.
    return point && point->x >= low.x && point->x <= high.x && point->y >= low.y && point->y <= high.y;
}

} // namespace Engine
