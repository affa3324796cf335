/*
 * Counts the player's moves and tells listeners once the new number is stored.
 */
#include "switcher/simulation/SwitcherMoves.h"

#include <utility>

namespace Vorsk::Switcher
{

void SwitcherMoves::SetAmount(int amount)
{
    const int previous = std::exchange(_amount, amount);
    MoveCountChanged.Raise(amount, amount > previous);
}

void SwitcherMoves::MakeMove()
{
    // With nothing left, neither event is raised.
    if (_amount < 1)
        return;
    --_amount;
    MoveCountChanged.Raise(_amount, false);
    MoveMade.Raise();
}

} // namespace Vorsk::Switcher
