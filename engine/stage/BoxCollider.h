#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

namespace Engine
{

// A box in the world that takes touches, and that particles bounce off.
class BoxCollider : public Component
{
public:
    Vec2f Center;
    Vec2f Size{1, 1};
    bool TakesTouches = true;

    bool Contains(Vec2f world) const;

    void OnCreate() override;
};
BOOST_DESCRIBE_STRUCT(BoxCollider, (), (Center, Size, TakesTouches))

} // namespace Engine
