/*
 * Collects rays and spheres and draws them as thin flat quads, a sphere being a circle in the
 * plane of x and y. The Draw methods for rays and spheres only record; OnDraw goes through the
 * whole record each time and nothing is removed from it. Bounds covers the same shapes, including
 * the width of their lines.
 */
#include "developer/diagnostics/GizmoDrawer.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Vorsk::Developer
{

namespace
{

constexpr Engine::Color magenta{1, 0, 1, 1};
constexpr float halfWidth = 0.02f;
constexpr int sidesOfCircle = 24;

} // namespace

void GizmoDrawer::DrawRay(Engine::Vec3f origin, Engine::Vec3f direction, float length)
{
    _rays.push_back(origin);
    // The direction is not normalised: one of length 2 with a length of 3 gives a ray of 6 units.
    _rays.push_back(origin + direction * length);
}

void GizmoDrawer::DrawSphere(Engine::Vec3f position)
{
    _spheres.push_back(position);
}

Engine::Box GizmoDrawer::Bounds() const
{
    // The box starts inside out, so the first place included sets all its sides. With nothing
    // recorded it stays that way.
    Engine::Box bounds{{INFINITY, INFINITY}, {-INFINITY, -INFINITY}};
    const auto include = [&bounds](Engine::Vec3f place, float reach)
    {
        bounds.Min = {std::min(bounds.Min.x, place.x - reach), std::min(bounds.Min.y, place.y - reach)};
        bounds.Max = {std::max(bounds.Max.x, place.x + reach), std::max(bounds.Max.y, place.y + reach)};
    };
    for (const Engine::Vec3f& end : _rays)
        include(end, halfWidth);
    for (const Engine::Vec3f& centre : _spheres)
        include(centre, 1 + halfWidth);
    return bounds;
}

void GizmoDrawer::OnDraw(Engine::RenderQueue& queue, const Engine::DrawPlace& place)
{
    for (std::size_t i = 0; i + 1 < _rays.size(); i += 2)
        DrawLine(queue, place, _rays[i], _rays[i + 1]);
    for (const Engine::Vec3f& centre : _spheres)
    {
        const auto edge = [&centre](int side)
        {
            const float angle = 2 * std::numbers::pi_v<float> * float(side) / sidesOfCircle;
            return centre + Engine::Vec3f{std::cos(angle), std::sin(angle), 0};
        };
        // Each side spans 360 / 24 = 15 degrees, and the last one ends at edge(24), a full turn,
        // which closes the circle.
        for (int side = 0; side < sidesOfCircle; ++side)
            DrawLine(queue, place, edge(side), edge(side + 1));
    }
}

void GizmoDrawer::DrawLine(Engine::RenderQueue& queue, const Engine::DrawPlace& place, Engine::Vec3f from,
                           Engine::Vec3f to) const
{
    const Engine::Vec2f start{from.x, from.y};
    const Engine::Vec2f end{to.x, to.y};
    const Engine::Vec2f along = end - start;
    // Without a length there is no direction, and the division below would be by zero. A ray that
    // runs only along z ends here too.
    if (along == Engine::Vec2f())
        return;
    // At a right angle to the line and halfWidth long: for (3, 4) of length 5 it is (-4, 3) *
    // 0.004 = (-0.016, 0.012).
    const Engine::Vec2f aside = Engine::Vec2f{-along.y, along.x} * (halfWidth / along.Length());
    const auto corner = [](Engine::Vec2f position) { return Engine::Vertex{position, {}, magenta}; };
    queue.AddQuad(place, OrderAt(place), {},
                  {corner(start - aside), corner(end - aside), corner(start + aside), corner(end + aside)});
}

} // namespace Vorsk::Developer
