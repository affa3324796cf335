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
    FewMoves->SetActive(moves > 0 && moves <= fewMoves);
    Shared::BounceRect(movesText->Owner(), 0.2f);
}

} // namespace Vorsk::Game
