#pragma once

#include "engine/stage/Assets.h"
#include "engine/stage/Component.h"
#include "engine/stage/Text.h"

#include <boost/describe/class.hpp>

namespace Engine
{
struct Sprite;
}

namespace Vorsk::Game
{

// One kind of thing to collect: how it looks, and how many are missing.
class GoalView : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> Picture; // the place for it, as large as a cell
    Engine::Ref<Engine::Text> Count;
    Engine::Ref<Engine::Object> Done;

    // Over the whole place, or over a part of it.
    void AddPicture(Engine::Asset<Engine::Sprite> look, Engine::Vec2f middle = {}, float size = 1);
    void SetCount(int missing);
};
BOOST_DESCRIBE_STRUCT(GoalView, (), (Picture, Count, Done))

} // namespace Vorsk::Game
