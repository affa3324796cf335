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

// Puts its active children in a row or column, in the order of the tree. While it is switched off they stay
// where they are put.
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

    void OnLayout() override;
};
BOOST_DESCRIBE_STRUCT(LayoutGroup, (),
                      (Direction, Padding, Spacing, Alignment, StretchesAcross, StretchesAlong, FitsWidth,
                       FitsHeight))

// What a child asks of the group around it.
class LayoutElement : public Component
{
public:
    bool IsIgnored = false;
    Vec2f MinimalSize;
    float Flexible = 1;
};
BOOST_DESCRIBE_STRUCT(LayoutElement, (), (IsIgnored, MinimalSize, Flexible))

} // namespace Engine
