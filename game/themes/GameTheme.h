#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "game/themes/GameCelebration.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Game
{

class SwitcherGridView;

// What frames the board of one level: content/game/themes/.
class GameTheme : public Engine::Component
{
public:
    Engine::Ref<GameCelebration> _gameCelebration;

    // Once the board has its size.
    virtual void Initialise(SwitcherGridView& board, const ThemedLevel& level);

    virtual void PostStartSetup() {}
    // How the level opens, and how it ends before the celebration. A touch may cut that short.
    virtual Engine::Task<> OnGameStart() { co_return; }
    virtual Engine::Task<> OnGameEnd() { co_return; }
    virtual void Skip() {}
    // One more move is made. Answers true when the pet feels threatened.
    virtual bool UpdateThreat(int /*movesLeft*/) { return false; }
    // Before it is destroyed: the level goes on without it.
    virtual void Leave() {}

    Engine::Task<> PlayCelebrationSequence();
    void StopCelebrationSequenceIfActive();
};
BOOST_DESCRIBE_STRUCT(GameTheme, (), (_gameCelebration))

} // namespace Vorsk::Game
