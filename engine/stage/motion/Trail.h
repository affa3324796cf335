#pragma once

#include "engine/base/Curve.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Sprite.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <vector>

namespace Engine
{

// A ribbon behind a moving object.
class Trail : public Drawable
{
public:
    float Seconds = 0.5f; // for which a point stays
    float Width = 0.2f;
    Curve WidthOverLife;   // without keys it stays 1
    Color End{1, 1, 1, 0}; // multiplies the tint at the far end
    Asset<Sprite> Picture; // its right end is at the object
    Engine::Blend Blend = Engine::Blend::Normal;

    void Clear();

    Box Bounds() const override;
    void OnDeactivate() override;
    void OnAnimate() override;
    void OnDraw(RenderQueue& queue, const DrawPlace& place) override;

private:
    struct Point
    {
        Vec2f Position;
        float Age;
    };

    std::vector<Point> _points; // the oldest first
    std::vector<Vertex> _vertices;
    std::vector<std::uint16_t> _triangles;
};
BOOST_DESCRIBE_STRUCT(Trail, (Drawable), (Seconds, Width, WidthOverLife, End, Picture, Blend))

} // namespace Engine
