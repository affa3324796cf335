#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/SpriteRenderer.h"
#include "game/views/VorskParticle.h"

#include <vector>

namespace Vorsk::Game
{

// A rocket. It points where it flies, with its light side and its shadow where those of all others are.
class LineblastParticle : public VorskParticle
{
public:
    Engine::Ref<Engine::Object> Body;
    Engine::Ref<Engine::SpriteRenderer> Tip;
    Engine::Ref<Engine::SpriteRenderer> Shadow;
    std::vector<Engine::Asset<Engine::Sprite>> Pictures; // to the right, to the left, up and down

    // A way on the screen, along a row or a column.
    void PointTo(Engine::Vec2f direction);
};
BOOST_DESCRIBE_STRUCT(LineblastParticle, (VorskParticle), (Body, Tip, Shadow, Pictures))

} // namespace Vorsk::Game
