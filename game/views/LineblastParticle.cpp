/*
 * Turns a rocket into one of four ways and picks the pictures that keep light and shadow on the
 * same side for each.
 */
#include "game/views/LineblastParticle.h"

#include "engine/stage/Object.h"

#include <cmath>

namespace Vorsk::Game
{

void LineblastParticle::PointTo(Engine::Vec2f direction)
{
    struct Way
    {
        float Angle;
        bool IsMirrored; // turned back, it would lie on its head
    };
    static constexpr Way ways[] = {{0, false}, {180, true}, {90, false}, {-90, true}};

    const bool isVertical = std::abs(direction.y) > std::abs(direction.x);
    // Index into ways and Pictures: direction (-1, 0) gives 0 + 1, left; (0, -1) gives 2 + 1,
    // down.
    const std::size_t way = (isVertical ? 2 : 0) + (direction.x + direction.y < 0 ? 1 : 0);
    Owner().SetWorldRotation({});
    Body->LocalRotation.z = ways[way].Angle;
    for (Engine::SpriteRenderer* picture : {Tip.Get(), Shadow.Get()})
    {
        picture->Picture = Pictures.at(way);
        Engine::Vec3f& scale = picture->Owner().LocalScale;
        // Sets the sign instead of flipping it, so that repeated calls for a reused rocket give
        // the same result.
        scale.y = std::copysign(scale.y, ways[way].IsMirrored ? -1.0f : 1.0f);
    }
    Shadow->Owner().LocalRotation.z = ways[way].Angle;
}

} // namespace Vorsk::Game
