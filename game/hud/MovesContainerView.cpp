/*
 * Writes the number of moves together with the word and the warning that depend on it.
 */
#include "game/hud/MovesContainerView.h"

#include "ui/screen/UIUtils.h"

#include <string>

namespace Vorsk::Game
{

namespace
{

constexpr int fewMoves = 3;

} // namespace

void MovesContainerView::SetMovesNumber(int moves)
{
    movesText->Content = std::to_string(moves);
    if (movesLabel)
        movesLabel->String.Key = moves == 1 ? "Level_Move" : "Level_Moves";
    // On for 1, 2 and 3, off at 0.
    FewMoves->SetActive(moves > 0 && moves <= fewMoves);
    Shared::BounceRect(movesText->Owner(), 0.2f);
}

} // namespace Vorsk::Game
