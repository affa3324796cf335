#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Color.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/SpriteRenderer.h"
#include "switcher/board/GridCoordinate.h"

#include <boost/describe/class.hpp>

#include <array>

namespace Vorsk::Game
{

// Darkens a cell of the board, or frames one that stays bright.
class GameDimmerTile : public Engine::Component
{
public:
    Engine::Ref<Engine::SpriteRenderer> _renderer; // covers the cell
    Engine::Ref<Engine::SpriteRenderer> leftBot;
    Engine::Ref<Engine::SpriteRenderer> leftTop;
    Engine::Ref<Engine::SpriteRenderer> rightBot;
    Engine::Ref<Engine::SpriteRenderer> rightTop;
    Engine::Color _targetColor;

    // Appears within this time.
    void Dim(float duration) { Start(DimAsync(duration)); }
    // Towards one of the diagonals.
    void DisableCorner(Switcher::GridDirection dir);
    void HideCentre();
    // Lower left, upper left, lower right, upper right; none for other numbers.
    Engine::SpriteRenderer* GetByIndex(int index) const;

private:
    Engine::Task<> DimAsync(float duration);
    void Show(float share) const;

    std::array<bool, 4> _corners{}; // which are disabled
};
BOOST_DESCRIBE_STRUCT(GameDimmerTile, (), (_renderer, leftBot, leftTop, rightBot, rightTop, _targetColor))

} // namespace Vorsk::Game
