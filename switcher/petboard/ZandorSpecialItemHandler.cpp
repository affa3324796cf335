#include "switcher/petboard/ZandorSpecialItemHandler.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/MoleHolePetItem.h"
#include "switcher/petboard/MolePetItem.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PetItemFactory.h"
#include "switcher/petboard/PetItemManager.h"
#include "switcher/petboard/PlayerPetManager.h"
#include "switcher/petboard/ZandorSimulationSettings.h"

#include <algorithm>
#include <cstdlib>

namespace Vorsk::Switcher
{

namespace
{

constexpr int missileDamage = 5;
constexpr int inFrontOfPetWeight = 100;
constexpr int behindPetWeight = 1;
constexpr int bombReach = 2;

} // namespace

ZandorSpecialItemHandler::ZandorSpecialItemHandler(IPetItemContext& context, PlayerPetManager& pet)
    : _context(context)
    , _pet(pet)
{
}

int ZandorSpecialItemHandler::GetWidth() const
{
    return _context.GetPetGrid().Width();
}

int ZandorSpecialItemHandler::GetHeight() const
{
    return _context.GetPetGrid().Height();
}

int ZandorSpecialItemHandler::GetBoosterDamage() const
{
    return _context.GetSettings().BoosterDamage;
}

void ZandorSpecialItemHandler::DealDamageToCell(GridCoordinate cell, PetHit hit, GridItem& source,
                                                std::function<void()> onDamage)
{
    if (const PetCell* target = _context.GetPetGrid().Get(cell))
        target->DamageItems(cell, hit, source, onDamage, _context);
}

PetCellContent ZandorSpecialItemHandler::GetCellContent(GridCoordinate cell) const
{
    const PetCell* found = _context.GetPetGrid().Get(cell);
    if (!found)
        return {};
    return {found->PathItems[0] || found->Below, found->Above != nullptr,
            found->Above && IsShield(*found->Above)};
}

ZandorItem* ZandorSpecialItemHandler::ShieldInColumn(GridCoordinate cell) const
{
    const PetGrid& grid = _context.GetPetGrid();
    for (int y = 0; y < grid.Height() && grid.IsInside(cell.X); ++y)
        if (ZandorItem* above = grid.Get(cell.X, y)->Above; above && IsShield(*above))
            return above;
    return nullptr;
}

void ZandorSpecialItemHandler::RegisterIntent(GridItem& powerUp)
{
    OnPowerupCreated.Raise(powerUp);
    _powerUps.push_back(&powerUp);
}

void ZandorSpecialItemHandler::RemoveIntentItem(GridItem& powerUp)
{
    const auto found = std::ranges::find(_powerUps, &powerUp);
    if (found != _powerUps.end())
        _powerUps.erase(found);
}

// --- What missiles fly to

ZandorItem* ZandorSpecialItemHandler::GetMissileTarget(GridItemType carried)
{
    if (carried == GridItemType::LineblastVertical)
        return GetHighestVerticalTarget();
    if (carried == GridItemType::Bomb)
        return GetHighestBombTarget();
    return GetBlockingItem();
}

ZandorItem* ZandorSpecialItemHandler::GetBlockingItem()
{
    const PetGrid& grid = _context.GetPetGrid();
    const PlayerPetItem& pet = _pet.PlayerPet();
    for (GridCoordinate place = pet.GetCoordinate(); grid.Get(place); place = place + pet.GetDirection())
    {
        const PetCell& cell = *grid.Get(place);
        if (ZandorItem* item = FindPathTarget(cell, false))
            return &Book(*item);
        if (cell.Below && !cell.Below->IsHidden() && !IsOverbooked(*cell.Below))
            return &Book(*cell.Below);
        if (CanHitPet(cell))
            return &Book(*cell.Pet);
    }
    return GetBackupTarget();
}

ZandorItem* ZandorSpecialItemHandler::GetHighestVerticalTarget()
{
    const PetGrid& grid = _context.GetPetGrid();
    const int row = static_cast<int>(_pet.PlayerPet().Position.y);
    const PetCell* best = nullptr;
    int bestScore = -1;
    for (int x = FirstColumn(); grid.IsInside(x); x += _pet.PlayerPet().GetDirection().X)
        if (const int score = FetchMaxTargetsHitOnCell(x, row); score > bestScore)
        {
            bestScore = score;
            best = grid.Get(x, row);
        }
    if (ZandorItem* item = FindPathTarget(*best, true))
        return &Book(*item);
    for (ZandorItem* item : {best->Below, best->Above})
        if (item && !IsOverbooked(*item))
            return &Book(*item);
    return GetBackupTarget();
}

ZandorItem* ZandorSpecialItemHandler::GetHighestBombTarget()
{
    const PetGrid& grid = _context.GetPetGrid();
    const int row = static_cast<int>(_pet.PlayerPet().Position.y);
    const int petColumn = static_cast<int>(_pet.PlayerPet().Position.x);
    const PetCell* best = nullptr;
    int bestScore = -1;
    int bestDistance = 0;
    for (int x = FirstColumn(); grid.IsInside(x); x += _pet.PlayerPet().GetDirection().X)
    {
        int score = FetchMaxTargetsHitOnCell(x, row);
        for (int reach = 1; reach <= bombReach && score > 0; ++reach)
            score += FetchMaxTargetsHitOnCell(x - reach, row) + FetchMaxTargetsHitOnCell(x + reach, row);
        const int distance = std::abs(x - petColumn);
        if (score > bestScore || (score == bestScore && distance < bestDistance))
        {
            bestScore = score;
            bestDistance = distance;
            best = grid.Get(x, row);
        }
    }
    if (ZandorItem* item = FindPathTarget(*best, true))
        return &Book(*item);
    if (best->Below)
        return &Book(*best->Below);
    return CanHitPet(*best) ? &Book(*best->Pet) : GetBackupTarget();
}

// Totems and claws are worth a hit wherever they are.
ZandorItem* ZandorSpecialItemHandler::GetBackupTarget() const
{
    const auto items = _context.GetPetItemManager().ItemCache().GetItems();
    const auto found = std::ranges::find_if(items,
                                            [](const ZandorItem* item)
                                            {
                                                return item->Type == PetItemType::Totem ||
                                                       item->Type == PetItemType::ClawObstacle ||
                                                       item->Type == PetItemType::ClawPet;
                                            });
    return found == items.end() ? nullptr : *found;
}

bool ZandorSpecialItemHandler::IsOverbooked(const ZandorItem& item) const
{
    const auto booked = _bookedDamage.find(&item);
    return booked != _bookedDamage.end() && item.WillDieFromMissileHit(booked->second);
}

bool ZandorSpecialItemHandler::CanHitPet(const PetCell& cell) const
{
    return cell.Pet && cell.Pet->CanBeHit() && !IsOverbooked(*cell.Pet);
}

ZandorItem* ZandorSpecialItemHandler::FindPathTarget(const PetCell& cell, bool allowHidden) const
{
    const auto isTarget = [&](const ZandorItem* item)
    { return item && item->CanBeHit() && (allowHidden || !item->IsHidden()) && !IsOverbooked(*item); };
    const auto found = std::ranges::find_if(cell.PathItems, isTarget);
    return found == cell.PathItems.end() ? nullptr : *found;
}

ZandorItem& ZandorSpecialItemHandler::Book(ZandorItem& item)
{
    _bookedDamage[&item] += missileDamage;
    return item;
}

int ZandorSpecialItemHandler::FetchMaxTargetsHitOnCell(int x, int y) const
{
    const PetCell* cell = _context.GetPetGrid().Get(x, y);
    if (!cell)
        return 0;
    const PlayerPetItem& pet = _pet.PlayerPet();
    const bool isAhead = (x - pet.GetCoordinate().X) * pet.GetDirection().X >= 0;
    auto targets = std::ranges::count_if(cell->PathItems, [this](const ZandorItem* item)
                                         { return item && item->CanBeHit() && !IsOverbooked(*item); });
    if (cell->Below && !IsOverbooked(*cell->Below))
        ++targets;
    targets += CanHitPet(*cell);
    return static_cast<int>(targets) * (isAhead ? inFrontOfPetWeight : behindPetWeight);
}

int ZandorSpecialItemHandler::FirstColumn() const
{
    return _pet.PlayerPet().GetDirection().X > 0 ? 0 : GetWidth() - 1;
}

// --- What they do there

void ZandorSpecialItemHandler::ClearBookkeeping(ZandorItem& target)
{
    const auto booked = _bookedDamage.find(&target);
    if (booked != _bookedDamage.end() && (booked->second -= missileDamage) <= 0)
        _bookedDamage.erase(booked);
}

void ZandorSpecialItemHandler::DamageMissileTarget(ZandorItem& target)
{
    _context.Send(target, {.Op = PetItemOp::Damage, .Data = missileDamage});
}

bool ZandorSpecialItemHandler::CanMissileHit(const ZandorItem& target) const
{
    return !target.IsStateSet(PetItemState::Removed) && !target.IsHidden() && target.CanBeHit();
}

bool ZandorSpecialItemHandler::IsShield(const ZandorItem& item) const
{
    return item.Type == PetItemType::BasicShield;
}

Engine::Vec2f ZandorSpecialItemHandler::GetPosition(const ZandorItem& item) const
{
    return item.Position;
}

void ZandorSpecialItemHandler::OpenLock(ZandorItem& lock)
{
    _context.Send(lock, {.Op = PetItemOp::Interact});
}

void ZandorSpecialItemHandler::ReturnMole(int health)
{
    const MoleHolePetItem* hole = MolePetItem::FetchBestMoleHole(_context.GetPetGrid(), _context.GetRandom());
    if (!hole)
        return;
    auto& mole = static_cast<MolePetItem&>(
        _context.GetItemFactory().Create(PetItemType::Mole, GridColor::None, PetItemConfig::SwitcherMole));
    mole.Health = health;
    _context.CreateItemInGrid(hole->GetCoordinate(), mole);
}

} // namespace Vorsk::Switcher
