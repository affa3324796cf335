#include "game/views/GridItemViewFactory.h"

#include "core/Debug.h"
#include "engine/base/Record.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Template.h"
#include "game/views/GridItemView.h"
#include "game/views/SharedViewContainer.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/CellGrid.h"

#include <iterator>

namespace Vorsk::Game
{

namespace
{

using Switcher::GridColor;
using Switcher::GridItemType;

// What any level can show: its pieces, and the power-ups that they turn into.
constexpr Switcher::GridItemTypeColor commonItems[] = {{GridItemType::Piece, GridColor::Red},
                                                       {GridItemType::Piece, GridColor::Blue},
                                                       {GridItemType::Piece, GridColor::Green},
                                                       {GridItemType::Piece, GridColor::Yellow},
                                                       {GridItemType::Colorbomb, GridColor::None},
                                                       {GridItemType::Bomb, GridColor::None},
                                                       {GridItemType::Missile, GridColor::None},
                                                       {GridItemType::LineblastHorizontal, GridColor::None},
                                                       {GridItemType::LineblastVertical, GridColor::None}};

// What a pet board throws in, besides power-ups.
constexpr GridItemType thrownItems[] = {
    GridItemType::Stone,     GridItemType::Ice,     GridItemType::Cloud, GridItemType::Walnut,
    GridItemType::Butterfly, GridItemType::LadyBug, GridItemType::Mole,  GridItemType::LockObstacleKey};

} // namespace

std::string TemplateOf(Switcher::GridItemTypeColor look)
{
    std::string path = "game/items/" + std::string(Engine::EnumName(look.Type));
    if (look.Color != GridColor::None)
        path += Engine::EnumName(look.Color);
    return path;
}

Engine::Task<> GridItemViewFactory::LoadAssetsAsync(std::vector<Switcher::GridItemTypeColor> uniqueItems,
                                                    bool hasPetBoard)
{
    uniqueItems.insert(uniqueItems.begin(), std::begin(commonItems), std::end(commonItems));
    if (hasPetBoard)
        for (const GridItemType type : thrownItems)
            uniqueItems.push_back({type, GridColor::None});
    std::vector<Engine::Task<>> loads;
    for (const Switcher::GridItemTypeColor look : uniqueItems)
        if (_viewTemplates.try_emplace(look).second)
            loads.push_back(LoadViewTemplateAsync(look));
    co_await Engine::WhenAll(std::move(loads));
}

Engine::Task<> GridItemViewFactory::LoadViewTemplateAsync(Switcher::GridItemTypeColor look)
{
    try
    {
        auto load = _assets.GetAsync<Engine::Template>(TemplateOf(look));
        _viewTemplates[look] = co_await std::move(load);
    }
    catch (...)
    {
        Debug::LogError("Error loading asset for " + look.ToString() + ".");
        Debug::LogException(std::current_exception());
    }
}

GridItemView* GridItemViewFactory::CreateGridItemView(Switcher::GridItem& item,
                                                      const SharedViewContainer& container, bool fromSim,
                                                      Engine::Object& parent) const
{
    const auto found = _viewTemplates.find({item.Type, item.Color});
    if (found == _viewTemplates.end() || !found->second)
    {
        Debug::LogError("Prefab for " + std::string(Engine::EnumName(item.Type)) + " not found!");
        return nullptr;
    }
    auto& view = parent.Stage().Instantiate(*found->second, parent).Get<GridItemView>();
    view.Initialize(item, container, fromSim);
    const Switcher::GridCell* cell = container.GridView.Grid().Get(Switcher::GridCoordinate(item.Position));
    view.OnSpawn(cell && cell->Overlay);
    return &view;
}

} // namespace Vorsk::Game
