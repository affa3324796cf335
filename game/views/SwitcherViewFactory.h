#pragma once

#include "engine/stage/Assets.h"
#include "engine/stage/Component.h"
#include "engine/stage/Template.h"
#include "switcher/board/GridItemType.h"

#include <boost/describe/class.hpp>

#include <set>
#include <vector>

namespace Vorsk::Switcher
{
class GridItem;
}

namespace Vorsk::Game
{

class GridCellView;
class GridItemView;

struct GridItemViewInfo
{
    Switcher::GridItemType Type = Switcher::GridItemType::None;
    Engine::Asset<Engine::Template> View;
};
BOOST_DESCRIBE_STRUCT(GridItemViewInfo, (), (Type, View))

// Makes what a scene brings along itself: the cells of the board. A scene without a level can also give it
// the looks of single items; those of a level come from the GridItemViewFactory.
class SwitcherViewFactory : public Engine::Component
{
public:
    Engine::Asset<Engine::Template> _gridCellView;
    std::vector<Engine::Asset<Engine::Template>> _pieceTemplates; // by the numbers of GridColor
    std::vector<GridItemViewInfo> _blockers;
    std::vector<GridItemViewInfo> _powerUps;
    std::set<Switcher::GridColor> CurrentCousins; // pieces of these colours are dressed up

    GridCellView& CreateGridCellView(Engine::Object& parent) const;
    // None for an item without a look.
    GridItemView* CreateGridItemView(const Switcher::GridItem& item, Engine::Object& parent) const;
};
BOOST_DESCRIBE_STRUCT(SwitcherViewFactory, (), (_gridCellView, _pieceTemplates, _blockers, _powerUps))

} // namespace Vorsk::Game
