#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/SpriteRenderer.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Game
{

class SwitcherGridView;

// The place around a board: content/game/places/. Its ground, a panorama, covers every screen. What is worth
// looking at stands where neither the board nor the bars can hide a part of it, or not at all.
class Landscape : public Engine::Component
{
public:
    Engine::Ref<Engine::SpriteRenderer> Ground;
    Engine::Ref<Engine::SpriteRenderer> Sun;   // stands higher when the board would hide a part of it
    Engine::Ref<Engine::SpriteRenderer> Above; // between the upper bar and the board
    Engine::Ref<Engine::SpriteRenderer> Below; // between the board and the lower bar
    Engine::Ref<Engine::SpriteRenderer> Left;  // beside the board
    Engine::Ref<Engine::SpriteRenderer> Right;

    // Once the board has its size. It may get another one later.
    void Surround(SwitcherGridView& board);

private:
    void Fit();

    Engine::Ref<SwitcherGridView> _board;
    float _horizon = 0; // how high the sun stands if nothing is in its way
    Engine::Connection _resized;
};
BOOST_DESCRIBE_STRUCT(Landscape, (), (Ground, Sun, Above, Below, Left, Right))

} // namespace Vorsk::Game
