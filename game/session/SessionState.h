#pragma once

#include <utility>

namespace Vorsk::Game
{

enum class SwitcherGameState
{
    PreGame = 0,
    InGame = 1,
    PostGame = 2
};

// How far the level is. All who change it or end it ask here first, so that it takes one way only.
struct SessionState
{
    SwitcherGameState Phase = SwitcherGameState::PreGame;
    bool IsReplay = false; // nothing that happens counts for the player

    bool IsPlayed() const { return Phase == SwitcherGameState::InGame; }
    // False when it has come to an end before.
    bool TryEnd() { return std::exchange(Phase, SwitcherGameState::PostGame) != SwitcherGameState::PostGame; }
};

} // namespace Vorsk::Game
