#include "game/petviews/PetBoardView.h"

#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "game/petviews/PetCellView.h"
#include "game/petviews/PetItemView.h"
#include "game/petviews/PetSigns.h"
#include "game/petviews/PetViewFactory.h"
#include "game/petviews/PlayerPetItemView.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/petboard/MultiZandorItem.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/ZandorSimulation.h"

#include <cstddef>

namespace Vorsk::Game
{

namespace
{

using Switcher::GridCoordinate;
using Switcher::ZandorItem;

constexpr int ordersBehindItems = 15; // is the pet in the same cell
constexpr float halfTurn = 180;

bool IsPartOfOther(const ZandorItem& item)
{
    const auto* part = dynamic_cast<const Switcher::MultiZandorItem*>(&item);
    return part && part->IsChild();
}

const ZandorItem& WholeOf(const ZandorItem& item)
{
    const auto* part = dynamic_cast<const Switcher::MultiZandorItem*>(&item);
    return part ? part->Root() : item;
}

} // namespace

Engine::Task<> PetBoardView::InitializeAsync(Switcher::ZandorSimulation& simulation,
                                             const SharedViewContainer& container)
{
    Clear();
    _simulation = &simulation;
    _container = &container;
    if (!_factory->IsInitialized())
        co_await _factory->LoadAllAssetsAsync();
    PetTransform->LocalPosition = Board->Layout().PetBoardPosition;
    CreatePetCellViews();
    CreatePetItemViews();
    Signs->SetUp(true);
    Listen(simulation.PetItemCreated,
           [this](GridCoordinate cell, ZandorItem& item)
           {
               if (!IsPartOfOther(item))
                   CreatePetItemView(cell, item);
           });
    Listen(simulation.ProjectileCreated,
           [this](Engine::Vec2f, ZandorItem& item) { CreatePetProjectileView(item); });
    Listen(simulation.RemovePetProjectile, [this](ZandorItem& item) { _projectileViews.erase(&item); });
    Keep(Board->PetMissileTargetPos.Connect(
        [this](const ZandorItem& item)
        {
            const PetItemView* view = GetPetItemView(item);
            return view ? view->MissileTargetPos() : Board->TransformPetCoordToWorld(item.GetCoordinate());
        }));
}

void PetBoardView::Clear()
{
    StopListening();
    Signs->SetUp(false);
    CellsTransform->DestroyChildren();
    ItemsTransform->DestroyChildren();
    ProjectilesTransform->DestroyChildren();
    Interface->DestroyChildren();
    _itemViews.clear();
    _projectileViews.clear();
    _simulation = nullptr;
}

PetItemView* PetBoardView::GetPetItemView(const ZandorItem& item) const
{
    const Views& views =
        item.HasItemAttribute(Switcher::PetItemType::Projectile) ? _projectileViews : _itemViews;
    const auto found = views.find(&WholeOf(item));
    return found == views.end() ? nullptr : found->second.Get();
}

PlayerPetItemView* PetBoardView::GetPlayerPetView() const
{
    return _simulation ? dynamic_cast<PlayerPetItemView*>(
                             GetPetItemView(_simulation->GetPlayerPetManager().PlayerPet()))
                       : nullptr;
}

int PetBoardView::SortOrderOfRow(int row) const
{
    return (_simulation->GetPetGrid().Height() - 1 - row) * OrdersPerRow;
}

Engine::Vec3f PetBoardView::PlaceOfBoardCell(GridCoordinate cell) const
{
    return PetTransform->World().Inverse().Point(Board->Layout().GetWorldPosition(cell));
}

void PetBoardView::CreatePetCellViews()
{
    const BoardLayout& layout = Board->Layout();
    const Switcher::PetGrid& grid = _simulation->GetPetGrid();
    for (int x = 0; x < grid.Width(); ++x)
        for (int y = 0; y < grid.Height(); ++y)
        {
            Engine::Object& cell = Stage().Instantiate(CellTemplate, *CellsTransform);
            cell.LocalPosition = layout.GetPetGridLocalPosition(GridCoordinate{x, y}.ToVector2());
            cell.LocalScale = {layout.PetCellSize.x, layout.PetCellSize.y, 1};
            cell.Get<PetCellView>().Initialise(x, y);
        }
}

// Those on the ground first, since the others stand on them.
void PetBoardView::CreatePetItemViews()
{
    const Switcher::PetGrid& grid = _simulation->GetPetGrid();
    const auto create = [this](GridCoordinate place, ZandorItem* item)
    {
        if (item && !IsPartOfOther(*item))
            CreatePetItemView(place, *item);
    };
    for (std::size_t slot = 0; slot < Switcher::PetCell::MaxItems; ++slot)
        for (int x = 0; x < grid.Width(); ++x)
            for (int y = 0; y < grid.Height(); ++y)
            {
                const Switcher::PetCell& cell = *grid.Get(x, y);
                if (slot == 0)
                {
                    create({x, y}, cell.Above);
                    create({x, y}, cell.Below);
                    create({x, y}, cell.Pet);
                }
                create({x, y}, cell.PathItems[slot]);
            }
}

void PetBoardView::CreatePetItemView(GridCoordinate coordinate, ZandorItem& item)
{
    if (PetViewFactory::IgnoreLoading(item.Type))
        return;
    PetItemView* view = _factory->CreatePetItemView(item, *_container, *ItemsTransform);
    if (!view)
        return;
    const BoardLayout& layout = Board->Layout();
    const Switcher::PetGrid& grid = _simulation->GetPetGrid();
    Engine::Object& object = view->Owner();
    object.LocalPosition = layout.GetPetGridLocalPosition(coordinate.ToVector2());
    object.LocalScale = {layout.PetCellSize.x, layout.PetCellSize.x, 1};
    if (view->Face && _simulation->PetModeType() == Switcher::ZandorModeType::Lure)
        view->Face->LocalRotation.y += halfTurn;
    view->SetRestingPlace(object.LocalPosition);
    const bool isPet = item.HasItemAttribute(Switcher::PetItemType::Pet);
    view->SetSortOrder(SortOrderOfRow(coordinate.Y) - (isPet ? ordersBehindItems : 0));
    _itemViews[&item] = *view;
    if (const Switcher::PetCell* cell = grid.Get(coordinate))
        StackInCell(*view, *cell);
}

void PetBoardView::StackInCell(PetItemView& view, const Switcher::PetCell& cell) const
{
    const ZandorItem* below = cell.GetItemBeforeItem(view.Item());
    if (PetItemView* host = below ? GetPetItemView(*below) : nullptr; host && !host->IsLeaving())
        host->Stack(view, host->GetAnchorIndex(below->GetCoordinate()));
}

void PetBoardView::CreatePetProjectileView(ZandorItem& item)
{
    PetItemView* view = _factory->CreatePetItemView(item, *_container, *ProjectilesTransform);
    if (!view)
        return;
    const BoardLayout& layout = Board->Layout();
    view->Owner().LocalPosition = layout.GetPetGridLocalPosition(item.Position);
    view->Owner().LocalScale = {layout.PetCellSize.x, layout.PetCellSize.x, 1};
    _projectileViews[&item] = *view;
}

} // namespace Vorsk::Game
