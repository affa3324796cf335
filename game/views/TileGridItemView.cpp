/*
 * Draws obstacles that span several cells as one joined outline. A tile that spawns picks sprites
 * for its own four quarters, then makes the tile views in the 3x3 block around it pick again, so
 * that both sides of a seam agree. Nothing is remembered between calls: each choice reads the grid
 * afresh and turns what it finds into an index into the sprite list.
 */
#include "game/views/TileGridItemView.h"

#include "game/views/SwitcherGridView.h"
#include "switcher/board/CellGrid.h"
#include "switcher/items/CloudGridItem.h"
#include "switcher/items/SandGridItem.h"

namespace Vorsk::Game
{

namespace
{

using Switcher::GridCoordinate;
using Switcher::GridItem;
using Switcher::GridItemType;

// The order is that of the sprites in CurrentShapes(), since a value serves directly as an index.
// ShapeCount has to stay last: it is also the offset to the lower half of the list.
enum Shape
{
    Corner,
    Edge, // above or below, going on beside
    Side,
    InnerCorner,
    Inside,
    ShapeCount
};

// The diagonal cell matters only when both straight neighbours join; otherwise an edge or corner
// is drawn whatever lies there.
Shape ChooseShape(bool beside, bool above, bool across)
{
    if (beside && above)
        return across ? Inside : InnerCorner;
    return beside ? Edge : above ? Side : Corner;
}

// What lies in the same layer as an item.
GridItem* FindCover(const Switcher::CellGrid& grid, GridCoordinate coordinate, const GridItem& item)
{
    // No cell counts as no cover, so the outline closes on that side.
    const Switcher::GridCell* cell = grid.Get(coordinate);
    if (!cell)
        return nullptr;
    return item.HasItemAttribute(GridItemType::Overlay) ? cell->Overlay : cell->Base;
}

// Covers join when they look alike. Those that have been hit away count no more, though they are still there.
int HealthOf(const GridItem& item)
{
    if (const auto* sand = dynamic_cast<const Switcher::SandGridItem*>(&item))
        return sand->Health;
    // Covers of other kinds count as 1, so for them type and colour alone decide.
    const auto* cloud = dynamic_cast<const Switcher::CloudGridItem*>(&item);
    return cloud ? cloud->Health : 1;
}

// Health has to match as well: a sand tile with 2 left gets a border against one with 1 left.
bool IsJoined(const GridItem& item, const GridItem* neighbour)
{
    return neighbour && neighbour->Type == item.Type && neighbour->Color == item.Color &&
           HealthOf(*neighbour) == HealthOf(item);
}

} // namespace

void TileGridItemView::OnSpawn(bool)
{
    UpdateTiles();
}

void TileGridItemView::UpdateTiles()
{
    ConstructTile();
    const GridCoordinate place = Switcher::ToGridCoord(Item().Position);
    for (int y = -1; y <= 1; ++y)
        for (int x = -1; x <= 1; ++x)
            if (const GridItem* neighbour =
                    FindCover(GridView().Grid(), place + GridCoordinate(x, y), Item());
                neighbour && neighbour != &Item())
                if (const auto* view =
                        dynamic_cast<TileGridItemView*>(GridView().Views.GetGridItemView(*neighbour)))
                    view->ConstructTile();
}

void TileGridItemView::ConstructTile() const
{
    const GridCoordinate place = Switcher::ToGridCoord(Item().Position);
    // Views stay upright on a board that is upside down.
    const int turned = GridView().IsZandor() ? -1 : 1;
    // Takes offsets as the player sees them. On a turned board the upper left quarter asks the
    // cell at (+1, -1) instead of (-1, +1).
    const auto joins = [&](int x, int y)
    {
        const GridCoordinate neighbour = place + GridCoordinate(x * turned, y * turned);
        return IsJoined(Item(), FindCover(GridView().Grid(), neighbour, Item()));
    };
    for (std::size_t quarter = 0; quarter < Quarters.size(); ++quarter)
    {
        const int x = quarter % 2 == 0 ? -1 : 1;
        const int y = quarter < 2 ? 1 : -1;
        const std::size_t shape = ChooseShape(joins(x, 0), joins(0, y), joins(x, y));
        // A lower quarter with an inner corner takes entry 3 + 5 = 8. The list needs ten sprites,
        // or at() throws.
        Quarters[quarter]->Picture = CurrentShapes().at(shape + (y > 0 ? 0 : ShapeCount));
    }
}

} // namespace Vorsk::Game
