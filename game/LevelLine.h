#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Component.h"
#include "engine/stage/Text.h"
#include "switcher/board/GridItemType.h"

#include <boost/describe/class.hpp>

#include <utility>
#include <vector>

namespace Engine
{
class Localization;
class Template;
} // namespace Engine

namespace Vorsk::Shared
{
class GridItemRegistry;
}

namespace Vorsk::Switcher
{
class SwitcherSimulation;
}

namespace Vorsk::Game
{

class GoalView;

// What is left to move and to collect, and how the level has ended.
class LevelLine : public Engine::Component
{
public:
    Engine::Ref<Engine::Camera> Camera;
    Engine::Ref<Engine::Text> Moves;
    Engine::Ref<Engine::Object> Goals;
    Engine::Asset<Engine::Template> GoalTemplate;
    Engine::Ref<Engine::Object> Spark;  // what a move that is left over turns into
    Engine::Ref<Engine::Object> Notice; // that the board mixes itself
    Engine::Ref<Engine::Object> Praise;
    Engine::Ref<Engine::Object> Result;
    Engine::Ref<Engine::Object> Board; // of the result
    Engine::Ref<Engine::Text> Title;
    Engine::Ref<Engine::Text> Invitation;
    Engine::Ref<Engine::Object> Cheer; // only for a win

    void Construct(Engine::Assets& assets, const Shared::GridItemRegistry& items, Engine::Localization& texts)
    {
        _assets = &assets;
        _items = &items;
        _texts = &texts;
    }

    void Follow(Switcher::SwitcherSimulation& simulation);
    // Everything has been collected.
    Engine::Task<> PraiseAsync();
    void ShowResult(bool isWon);

    // Where things of this kind are collected, in the world.
    Engine::Vec3f GetTargetPos(Switcher::GridItemType type, Switcher::GridColor color) const;

    // A spark flies from the moves to a place in the world.
    Engine::Task<> SendSparkAsync(Engine::Vec3f target);

private:
    void FitScreen();
    void AddGoal(Switcher::GridItemTypeColor look, int amount, float place);
    void ShowGoalsInTurn();
    void ShowMoves(int amount);
    GoalView* Find(Switcher::GridItemType type, Switcher::GridColor color) const;

    Engine::Assets* _assets = nullptr;
    const Shared::GridItemRegistry* _items = nullptr;
    Engine::Localization* _texts = nullptr;
    std::vector<std::pair<Switcher::GridItemTypeColor, Engine::Ref<GoalView>>> _goals;
    std::vector<Engine::Connection> _connections;
};
BOOST_DESCRIBE_STRUCT(LevelLine, (),
                      (Camera, Moves, Goals, GoalTemplate, Spark, Notice, Praise, Result, Board, Title,
                       Invitation, Cheer))

} // namespace Vorsk::Game
