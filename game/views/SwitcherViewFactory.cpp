/*
 * Makes views from templates under a given parent: cells from a single one, pieces by the number
 * of their colour, blockers and power-ups by a search for their type.
 */
#include "game/views/SwitcherViewFactory.h"

#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "game/views/GridCellView.h"
#include "game/views/PieceGridItemView.h"
#include "switcher/board/GridItem.h"

#include <algorithm>

namespace Vorsk::Game
{

GridCellView& SwitcherViewFactory::CreateGridCellView(Engine::Object& parent) const
{
    return Stage().Instantiate(_gridCellView, parent).Get<GridCellView>();
}

GridItemView* SwitcherViewFactory::CreateGridItemView(const Switcher::GridItem& item,
                                                      Engine::Object& parent) const
{
    if (item.IsPiece())
    {
        const auto color = static_cast<std::size_t>(item.Color);
        // Catches colours beyond the list, and a negative number too, which the cast makes huge.
        if (color >= _pieceTemplates.size())
            return nullptr;
        auto& piece = Stage().Instantiate(_pieceTemplates[color], parent).Get<PieceGridItemView>();
        if (CurrentCousins.contains(item.Color))
            piece.UpdateViewToCousin();
        return &piece;
    }
    const auto make = [&](const std::vector<GridItemViewInfo>& looks) -> GridItemView*
    {
        // The first entry of a type wins; a later one with the same type is never used.
        const auto look = std::ranges::find(looks, item.Type, &GridItemViewInfo::Type);
        return look != looks.end() ? &Stage().Instantiate(look->View, parent).Get<GridItemView>() : nullptr;
    };
    // Blockers are asked for first, so an item that is both gets its look from _blockers alone.
    return item.IsBlocker() ? make(_blockers) : item.IsPowerUp() ? make(_powerUps) : nullptr;
}

} // namespace Vorsk::Game
