#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Text.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Game
{

// One kind of thing to collect: how it looks on the board, and how many are missing.
class GoalView : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> Picture; // the place for it, as large as a cell
    Engine::Ref<Engine::Text> Count;
    Engine::Ref<Engine::Object> Done;

    // Shows a copy, whatever its size on the board: over the whole place, or over a part of it.
    void AddPicture(const Engine::Object& look, Engine::Vec2f middle = {}, float size = 1);
    void SetCount(int missing);
};
BOOST_DESCRIBE_STRUCT(GoalView, (), (Picture, Count, Done))

} // namespace Vorsk::Game
