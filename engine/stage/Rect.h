#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

namespace Engine
{

// The rectangle of an object on a canvas. Its anchors are places in the parent's rectangle, from (0, 0), the
// lower left, to (1, 1). The object's LocalPosition is the anchored position: from the anchors to the pivot.
// Everything is computed when asked for, so what is read is right in the frame in which it was set.
//
// One unit is one pixel of the reference canvas; (0, 0) in the world is the lower left corner of the screen.
class Rect : public Component
{
public:
    Vec2f AnchorMin{0.5f, 0.5f};
    Vec2f AnchorMax{0.5f, 0.5f};
    Vec2f Pivot{0.5f, 0.5f};
    // By how much the rectangle is larger than the distance of its anchors.
    Vec2f SizeDelta{100, 100};

    // The size that is on the screen, before scaling.
    Vec2f Size() const;
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    void SetSize(Vec2f size);
    void SetWidth(float width) { SetSize({width, Size().y}); }

    // From the lower left anchor to the lower left corner, and from the upper right anchor to the upper right
    // corner: a margin at the right or top is a negative offset.
    Vec2f OffsetMin() const;
    Vec2f OffsetMax() const;
    void SetOffsetMin(Vec2f offset);
    void SetOffsetMax(Vec2f offset);

    // Fills the parent.
    void Stretch();

    // The corners in the object's own space; (0, 0) is the pivot.
    Vec2f LowerLeft() const;
    Vec2f UpperRight() const;
    bool Contains(Vec2f worldPoint) const;

private:
    friend Object;

    Vec2f SizeIn(Vec2f parent) const;
    // From the parent's pivot to the place between the anchors from which the position counts.
    Vec2f AnchorIn(const Rect* parent, Vec2f parentSize) const;
};
BOOST_DESCRIBE_STRUCT(Rect, (), (AnchorMin, AnchorMax, Pivot, SizeDelta))

} // namespace Engine
