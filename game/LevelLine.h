#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Text.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Switcher
{
class SwitcherLevel;
}

namespace Vorsk::Game
{

// What is left to collect and to move, and how the level has ended.
class LevelLine : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> Goals;
    Engine::Ref<Engine::Text> Moves;
    Engine::Ref<Engine::Text> Result;

    void Follow(Switcher::SwitcherLevel& level);
    void ShowResult(bool isWon);

private:
    void Update(const Switcher::SwitcherLevel& level);

    std::vector<Engine::Connection> _connections;
};
BOOST_DESCRIBE_STRUCT(LevelLine, (), (Goals, Moves, Result))

} // namespace Vorsk::Game
