#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/SpriteRenderer.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Game
{

// A cell of the pet board's floor, whose two colours alternate.
class PetCellView : public Engine::Component
{
public:
    Engine::Color Bg1;
    Engine::Color Bg2;
    Engine::Ref<Engine::SpriteRenderer> Renderer;

    void Initialise(int x, int y) { Renderer->Tint = (x + y) % 2 == 0 ? Bg1 : Bg2; }
};
BOOST_DESCRIBE_STRUCT(PetCellView, (), (Bg1, Bg2, Renderer))

} // namespace Vorsk::Game
