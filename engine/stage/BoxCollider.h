#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

#include <vector>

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

    // Those of every stage. A blast with much debris has no time to search the whole tree for each piece.
    static const std::vector<Ref<BoxCollider>>& All() { return s_all; }

    void OnCreate() override;

private:
    static inline std::vector<Ref<BoxCollider>> s_all;
};
BOOST_DESCRIBE_STRUCT(BoxCollider, (), (Center, Size, TakesTouches))

} // namespace Engine
