/*
 * Fades in a cover over a cell and the pictures at its corners. Corners are switched off by flags
 * that Show reads, so DisableCorner has to come before the fade ends.
 */
#include "game/tutorial/GameDimmerTile.h"

#include "engine/stage/Stage.h"

namespace Vorsk::Game
{

using Switcher::GridDirection;

void GameDimmerTile::DisableCorner(GridDirection dir)
{
    // In the order of GetByIndex, since both number the same flags. Other directions change
    // nothing.
    constexpr std::array diagonals{GridDirection::DownLeft, GridDirection::UpLeft, GridDirection::DownRight,
                                   GridDirection::UpRight};
    for (std::size_t corner = 0; corner < diagonals.size(); ++corner)
        if (diagonals[corner] == dir)
            _corners[corner] = true;
}

void GameDimmerTile::HideCentre()
{
    // Show only tints this renderer, so the centre stays hidden through a fade.
    _renderer->SetEnabled(false);
}

Engine::SpriteRenderer* GameDimmerTile::GetByIndex(int index) const
{
    switch (index)
    {
    case 0:
        return leftBot.Get();
    case 1:
        return leftTop.Get();
    case 2:
        return rightBot.Get();
    case 3:
        return rightTop.Get();
    default:
        return nullptr;
    }
}

void GameDimmerTile::Show(float share) const
{
    _renderer->Tint = _targetColor * Engine::Color{share, share, share, share};
    for (int corner = 0; corner < 4; ++corner)
    {
        Engine::SpriteRenderer& picture = *GetByIndex(corner);
        picture.SetEnabled(!_corners[static_cast<std::size_t>(corner)]);
        picture.Tint = Engine::White.WithAlpha(share);
    }
}

Engine::Task<> GameDimmerTile::DimAsync(float duration)
{
    for (float elapsed = 0; elapsed < duration; elapsed += Clock().DeltaSeconds())
    {
        Show(elapsed / duration);
        co_await Clock().NextFrame();
    }
    // The loop ends short of a full share; with a duration of 0 this is all that happens.
    Show(1);
}

} // namespace Vorsk::Game
