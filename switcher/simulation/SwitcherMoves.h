#pragma once

#include "engine/base/Event.h"

namespace Vorsk::Switcher
{

// The moves that the player has left.
class SwitcherMoves
{
public:
    explicit SwitcherMoves(int amount)
        : _amount(amount)
    {
    }

    int Amount() const { return _amount; }
    bool HasMovesLeft() const { return _amount > 0; }
    int AmountOnGameEnd() const { return _amountOnGameEnd; }

    void SetAmount(int amount);
    void MakeMove();
    void GameDone() { _amountOnGameEnd = _amount; }

    // The new amount, and whether moves were added. A listener may set the amount again.
    Engine::Event<int, bool> MoveCountChanged;
    // After a move has been counted: on a level with a pet board the pet takes its turn.
    Engine::Event<> MoveMade;

private:
    int _amount;
    int _amountOnGameEnd = 0;
};

} // namespace Vorsk::Switcher
