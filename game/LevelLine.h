#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Component.h"
#include "engine/stage/Text.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Engine
{
class Localization;
} // namespace Engine

namespace Vorsk::Switcher
{
class SwitcherSimulation;
}

namespace Vorsk::Game
{

// What the player is told over the board, and how the level has ended.
class LevelLine : public Engine::Component
{
public:
    Engine::Ref<Engine::Camera> Camera;
    Engine::Ref<Engine::Object> Spark;  // what a move that is left over turns into
    Engine::Ref<Engine::Object> Notice; // that the board mixes itself
    Engine::Ref<Engine::Object> Result;
    Engine::Ref<Engine::Object> Board; // of the result
    Engine::Ref<Engine::Text> Title;
    Engine::Ref<Engine::Text> Invitation;
    Engine::Ref<Engine::Object> Cheer; // only for a win

    void Construct(Engine::Localization& texts) { _texts = &texts; }

    void Follow(Switcher::SwitcherSimulation& simulation);
    void ShowResult(bool isWon);

    // A spark flies from one place in the world to another.
    Engine::Task<> SendSparkAsync(Engine::Vec3f from, Engine::Vec3f target);

private:
    void FitScreen();

    Engine::Localization* _texts = nullptr;
    std::vector<Engine::Connection> _connections;
};
BOOST_DESCRIBE_STRUCT(LevelLine, (), (Camera, Spark, Notice, Result, Board, Title, Invitation, Cheer))

} // namespace Vorsk::Game
