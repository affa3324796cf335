#pragma once

#include "engine/stage/Drawable.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Developer
{

// Shows lines and places of the world in magenta, for whoever looks for a fault in them. They stay.
class GizmoDrawer : public Engine::Drawable
{
public:
    void DrawRay(Engine::Vec3f origin, Engine::Vec3f direction, float length);
    // Of radius 1.
    void DrawSphere(Engine::Vec3f position);

    Engine::Box Bounds() const override;
    void OnDraw(Engine::RenderQueue& queue, const Engine::DrawPlace& place) override;

private:
    void DrawLine(Engine::RenderQueue& queue, const Engine::DrawPlace& place, Engine::Vec3f from,
                  Engine::Vec3f to) const;

    std::vector<Engine::Vec3f> _rays; // both ends of each
    std::vector<Engine::Vec3f> _spheres;
};
BOOST_DESCRIBE_STRUCT(GizmoDrawer, (Engine::Drawable), ())

} // namespace Vorsk::Developer
