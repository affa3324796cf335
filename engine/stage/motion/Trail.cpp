#include "engine/stage/motion/Trail.h"

#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"

#include <algorithm>
#include <cmath>

namespace Engine
{

void Trail::Clear()
{
    _points.clear();
}

void Trail::OnDeactivate()
{
    Clear();
}

void Trail::OnAnimate()
{
    const float seconds = Clock().DeltaSeconds();
    for (Point& point : _points)
        point.Age += seconds;
    std::erase_if(_points, [this](const Point& point) { return point.Age >= Seconds; });

    // The newest point stays with the object until it is far enough from the one before.
    const Affine world = Owner().World();
    const Vec2f place{world.Origin.x, world.Origin.y};
    const float step = Width * world.X.Length() / 4;
    const std::size_t count = _points.size();
    if (count < 2 || (_points[count - 1].Position - _points[count - 2].Position).Length() > step)
        _points.push_back({place, 0});
    else
        _points.back() = {place, 0};
}

Box Trail::Bounds() const
{
    const Affine world = Owner().World();
    const float reach = Width * world.X.Length() / 2;
    Box bounds{{world.Origin.x, world.Origin.y}, {world.Origin.x, world.Origin.y}};
    for (const Point& point : _points)
    {
        bounds.Min = {std::min(bounds.Min.x, point.Position.x), std::min(bounds.Min.y, point.Position.y)};
        bounds.Max = {std::max(bounds.Max.x, point.Position.x), std::max(bounds.Max.y, point.Position.y)};
    }
    return {bounds.Min - Vec2f{reach, reach}, bounds.Max + Vec2f{reach, reach}};
}

void Trail::OnDraw(RenderQueue& queue, const DrawPlace& place)
{
    if (_points.size() < 2 || Seconds <= 0)
        return;
    const Color light = LightAt(place);
    const float width = Width * place.World.X.Length();
    const Box uv = Picture ? Box{Picture->UvMin, Picture->UvMax} : Box{{0, 0}, {1, 1}};
    _vertices.clear();
    _triangles.clear();
    Vec2f side;
    for (std::size_t index = 0; index < _points.size(); ++index)
    {
        const Point& point = _points[index];
        const Vec2f way = _points[std::min(index + 1, _points.size() - 1)].Position -
                          _points[index - std::min<std::size_t>(index, 1)].Position;
        if (const float length = way.Length(); length > 0)
            side = Vec2f{-way.y, way.x} * (1 / length);

        const float age = point.Age / Seconds;
        const float half = width / 2 * (WidthOverLife.Keys.empty() ? 1 : WidthOverLife.At(age));
        const Color color = light * Lerp(White, End, age);
        const float u = std::lerp(uv.Max.x, uv.Min.x, age);
        _vertices.push_back({point.Position - side * half, {u, uv.Min.y}, color});
        _vertices.push_back({point.Position + side * half, {u, uv.Max.y}, color});
        if (index == 0)
            continue;
        const auto next = static_cast<std::uint16_t>(index * 2);
        for (const int corner : {-2, 0, -1, -1, 0, 1})
            _triangles.push_back(static_cast<std::uint16_t>(next + corner));
    }
    queue.Add(place, OrderAt(place),
              {.Texture = Picture ? Picture->Texture.get() : nullptr, .Blend = Blend, .Masking = Masking},
              _vertices, _triangles);
}

} // namespace Engine
