#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

namespace Engine
{

enum class Direction
{
    Horizontal,
    Vertical
};
BOOST_DESCRIBE_ENUM(Direction, Horizontal, Vertical)

struct Padding
{
    float Left = 0;
    float Right = 0;
    float Top = 0;
    float Bottom = 0;
};
BOOST_DESCRIBE_STRUCT(Padding, (), (Left, Right, Top, Bottom))

// Puts its active children in a row or column, in the order of the tree: once a frame, after everything that
// moves. While it is switched off they stay where they are put. Groups may hold groups.
class LayoutGroup : public Component
{
public:
    Engine::Direction Direction = Direction::Vertical;
    Engine::Padding Padding;
    float Spacing = 0;           // may be negative
    Vec2f Alignment{0.5f, 0.5f}; // of the children in what room is left
    // Children share the room across, and along, by LayoutElement::Flexible.
    bool StretchesAcross = false;
    bool StretchesAlong = false;
    // Its own rectangle becomes as large as the children need.
    bool FitsWidth = false;
    bool FitsHeight = false;
    // But never smaller than its parent: a list that fills its view, and scrolls when it grows too long.
    bool CoversParent = false;

    void OnLayout() override;

private:
    friend void LayOutNow(Object& object);

    // One of the two directions: widths are settled before heights, which may depend on them.
    using Axis = float Vec2f::*;

    void LayOut();
    bool IsAlong(Axis axis) const;
    bool Fits(Axis axis) const;
    float PaddingOf(Axis axis) const;
    template <class Use>
    void ForEachChild(Use use) const;
    float SizeOf(const Object& child, Axis axis) const;
    float NeededSize(Axis axis) const;
    void Arrange(Axis axis);
};
BOOST_DESCRIBE_STRUCT(LayoutGroup, (),
                      (Direction, Padding, Spacing, Alignment, StretchesAcross, StretchesAlong, FitsWidth,
                       FitsHeight, CoversParent))

// What a child asks of the group around it.
class LayoutElement : public Component
{
public:
    bool IsIgnored = false;
    // Takes the size of the Text beside it. Words that wrap keep the width and only need the height.
    bool FitsText = false;
    // Below 0 its rectangle keeps its own size, unless the group stretches it.
    Vec2f MinimalSize{-1, -1};
    float Flexible = 1;
};
BOOST_DESCRIBE_STRUCT(LayoutElement, (), (IsIgnored, FitsText, MinimalSize, Flexible))

// Scales an object once a frame, so that its rectangle just fits into the parent's.
class ScaleToFit : public Component
{
public:
    void OnLayout() override;
};
BOOST_DESCRIBE_STRUCT(ScaleToFit, (), ())

// Groups in and around an object put their children in place once a frame. This does it at once, also for an
// object that is about to be shown.
void LayOutNow(Object& object);

} // namespace Engine
