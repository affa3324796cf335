#pragma once

#include "engine/stage/Assets.h"
#include "game/views/GridItemView.h"

#include <vector>

namespace Vorsk::Game
{

// An obstacle that covers several cells is drawn as one shape. Each of its cells draws the four quarters of
// its own square, and each quarter looks at the three cells that it touches.
class TileGridItemView : public GridItemView
{
public:
    // Upper left, upper right, lower left, lower right.
    std::vector<Engine::Ref<Engine::SpriteRenderer>> Quarters;
    // The looks of an upper quarter, then those of a lower one: corner, edge, side, inner corner, inside.
    std::vector<Engine::Asset<Engine::Sprite>> Shapes;

    // Joined to what is there already, which joins it too.
    void OnSpawn(bool hasOverlay) override;

protected:
    virtual const std::vector<Engine::Asset<Engine::Sprite>>& CurrentShapes() const { return Shapes; }

    // The cell has changed: it and its neighbours choose their looks again.
    void UpdateTiles();

private:
    void ConstructTile() const;
};
BOOST_DESCRIBE_STRUCT(TileGridItemView, (GridItemView), (Quarters, Shapes))

} // namespace Vorsk::Game
