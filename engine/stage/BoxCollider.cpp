/*
 * Tests places against a box in its object's own space and lists each new box with the stage.
 */
#include "engine/stage/BoxCollider.h"

#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"

namespace Engine
{

bool BoxCollider::Contains(Vec2f world) const
{
    const std::optional<Vec2f> point = Owner().World().SeenAt(world);
    // The edges count as inside. A box scaled flat contains nothing.
    return point && std::abs(point->x - Center.x) <= Size.x / 2 &&
           std::abs(point->y - Center.y) <= Size.y / 2;
}

void BoxCollider::OnCreate()
{
    std::vector<Ref<BoxCollider>>& all = Stage().Colliders;
    std::erase_if(all, [](const Ref<BoxCollider>& other) { return !other; });
    all.emplace_back(*this);
}

} // namespace Engine
