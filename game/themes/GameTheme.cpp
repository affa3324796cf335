/*
 * Passes the level and the start and stop of its celebration on to GameCelebration, whose object
 * is active just while needed.
 */
#include "game/themes/GameTheme.h"

namespace Vorsk::Game
{

void GameTheme::Initialise(SwitcherGridView& /*board*/, const ThemedLevel& level)
{
    _gameCelebration->Initialise(level);
}

Engine::Task<> GameTheme::PlayCelebrationSequence()
{
    _gameCelebration->Owner().SetActive(true);
    co_await _gameCelebration->Play();
}

void GameTheme::StopCelebrationSequenceIfActive()
{
    _gameCelebration->Stop();
    _gameCelebration->Owner().SetActive(false);
}

} // namespace Vorsk::Game
