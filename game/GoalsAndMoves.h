#pragma once

#include "engine/base/Event.h"

#include <array>

namespace Vorsk::Shared
{
struct WorldToGameContext;
}

namespace Vorsk::Game
{

class CousinCurrencyHandle;
class GameScreenView;
class SwitcherGameController;

// Keeps what is shown over the board in step with the level: what is left to collect, and with how many
// moves.
class GoalsAndMoves
{
public:
    GoalsAndMoves(SwitcherGameController& board, GameScreenView& hud, CousinCurrencyHandle& cousins,
                  const Shared::WorldToGameContext& context)
        : _board(board)
        , _hud(hud)
        , _cousins(cousins)
        , _context(context)
    {
    }

    // Of the level on the board, in place of any before.
    void FollowLevel();

private:
    SwitcherGameController& _board;
    GameScreenView& _hud;
    CousinCurrencyHandle& _cousins;
    const Shared::WorldToGameContext& _context;
    std::array<Engine::Connection, 2> _connections;
};

} // namespace Vorsk::Game
