#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "switcher/board/LevelData.h"

#include <boost/describe/class.hpp>

#include <functional>

namespace Vorsk::Game
{

// The scene in which a level plays: how it opens, how the danger grows, how a win is celebrated.
class GameThemeManager : public Engine::Component
{
public:
    // A replay has no opening and no end. `lessThreat` for the player's first rescue. The celebration calls
    // `allowSkip` from when on a touch may end it.
    Engine::Task<> SetupTheme(const Switcher::LevelConfigData&, std::function<void()> /*allowSkip*/,
                              bool /*isReplay*/, bool /*lessThreat*/)
    {
        co_return;
    }
    void PostStartSetup() {}
    void TearDown() {}

    Engine::Task<> OnGameStart() { co_return; }
    // True when the pet feels threatened.
    bool OnMoveMade(int /*currentMoves*/) { return false; }
    Engine::Task<> OnGameEnd() { co_return; }
    Engine::Task<> PlayCelebrationSequence() { co_return; }
    void StopIfActive() {}

    Engine::Task<> ShowMissingPoster() { co_return; }
};
BOOST_DESCRIBE_STRUCT(GameThemeManager, (), ())

} // namespace Vorsk::Game
