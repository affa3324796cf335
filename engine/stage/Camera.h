#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Color.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <memory>

namespace Engine
{

class Texture;

// Looks at the world from where its object is. Everything is in pixels of the screen, or of the texture that
// it draws into.
class Camera : public Component
{
public:
    float Size = 5;                    // half the height that it sees, in world units
    std::uint32_t Layers = 0xFFFFFFFF; // a bit for each Object::Layer that it shows
    int Order = 0;                     // cameras with a higher one draw later
    bool ClearsFirst = true;
    Color Background{0, 0, 0, 1};
    std::shared_ptr<Engine::Texture> Target; // none is the screen

    Vec2f PixelSize() const;
    float Aspect() const { return PixelSize().x / PixelSize().y; }

    Vec2f ToScreen(Vec3f world) const;
    // At a distance in front of the camera.
    Vec3f ToWorld(Vec2f screen, float depth = 0) const;
    // From (0, 0) at the lower left to (1, 1).
    Vec2f ToViewport(Vec3f world) const;

    void OnDraw(RenderQueue& queue, const DrawPlace& place) override;
};
BOOST_DESCRIBE_STRUCT(Camera, (), (Size, Layers, Order, ClearsFirst, Background))

} // namespace Engine
