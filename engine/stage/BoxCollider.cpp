#include "engine/stage/BoxCollider.h"

#include "engine/stage/Object.h"

namespace Engine
{

bool BoxCollider::Contains(Vec2f world) const
{
    const std::optional<Vec2f> point = Owner().World().SeenAt(world);
    return point && std::abs(point->x - Center.x) <= Size.x / 2 &&
           std::abs(point->y - Center.y) <= Size.y / 2;
}

void BoxCollider::OnCreate()
{
    std::erase_if(s_all, [](const Ref<BoxCollider>& other) { return !other; });
    s_all.emplace_back(*this);
}

} // namespace Engine
