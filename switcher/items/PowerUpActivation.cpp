/*
 * Turns a tap or a swap into activation operations on the power-ups involved. Each activation is
 * started and not awaited, so these functions can return while the effects still run. For most
 * pairs one item leads and gets the other as its partner, with the two cells as start and target.
 * What a missile needs to know for its take-off is set before it is activated.
 */
#include "switcher/items/PowerUpActivation.h"

#include "switcher/board/CellGrid.h"
#include "switcher/items/IInteractionContext.h"
#include "switcher/items/MissileGridItem.h"

#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr float colorBombStart = 1.1f;
constexpr int ticksBetweenMissiles = 4;

void Activate(GridItem& item, GridCoordinate from, GridItem* partner, GridCoordinate target,
              IInteractionContext& context)
{
    context.Start(item.InteractAsync({GridItemOp::Activation, from, partner, target, -1, {}}, context));
}

// Three missiles take off from one cell, and only the first blasts it.
void ActivateMissiles(const PowerUpPair& pair, IInteractionContext& context)
{
    const GridCoordinate cell = pair.TargetCoordinate;
    Activate(*pair.Target, cell, nullptr, cell, context);
    // The pair holds two missiles, so the third is created outside the grid and starts from the
    // same cell.
    GridItem* const followers[] = {pair.Dragged, &context.CreateItemOutsideGrid(cell, GridItemType::Missile)};
    int ticks = 0;
    for (GridItem* follower : followers)
    {
        auto& missile = dynamic_cast<MissileGridItem&>(*follower);
        missile.DisableTakeOffBlast = true;
        // Adds up over the loop: the first follower waits 4 ticks, the second 8.
        missile.TickWaiting = ticks += ticksBetweenMissiles;
        Activate(missile, cell, nullptr, cell, context);
    }
}

// Of two kinds the higher one leads.
int GetRank(GridItemType type)
{
    switch (type)
    {
    case GridItemType::Colorbomb:
        return 3;
    case GridItemType::Missile:
        return 2;
    case GridItemType::Bomb:
        return 0;
    // Line blasts end up here, which gives the order colour bomb 3, missile 2, line blast 1, bomb
    // 0.
    default:
        return 1;
    }
}

} // namespace

void ActivatePowerUp(GridItem& item, GridCoordinate coordinate, GridCoordinate swappedCoordinate,
                     IInteractionContext& context)
{
    if (item.Type != GridItemType::Colorbomb)
    {
        Activate(item, coordinate, nullptr, coordinate, context);
        return;
    }
    GridItem* other = context.GetCellGrid().GetItem(swappedCoordinate);
    context.PreventIdleState(colorBombStart);
    // A piece on the swapped cell becomes the partner; an empty cell or another kind of item gives
    // null.
    Activate(item, coordinate, other && other->IsPiece() ? other : nullptr, swappedCoordinate, context);
    context.PreventIdleState(1);
}

void ActivateCombo(const PowerUpPair& pair, IInteractionContext& context)
{
    const auto& [target, targetCell, dragged, draggedCell] = pair;
    switch (GetPowerUpCombo(target->Type, dragged->Type))
    {
    case PowerUpComboType::None:
    case PowerUpComboType::AnyCombo:
        break;
    case PowerUpComboType::MissileMissile:
        ActivateMissiles(pair, context);
        break;
    case PowerUpComboType::LineblastLineblast:
        Activate(*target, draggedCell, dragged, targetCell, context);
        break;
    case PowerUpComboType::ColorbombColorbomb:
        // The dragged colour bomb gets no activation of its own, so its view is told to go here.
        dynamic_cast<PowerUpGridItem&>(*dragged).KillItem.Raise();
        context.PreventIdleState(colorBombStart);
        Activate(*target, targetCell, dragged, draggedCell, context);
        break;
    case PowerUpComboType::BombBomb:
        Activate(*target, targetCell, dragged, draggedCell, context);
        break;
    case PowerUpComboType::LineblastBomb:
    {
        // The line blast leads whichever of the two was dragged, and the start and target cells
        // are the same either way.
        const bool leadsTarget = target->Type != GridItemType::Bomb;
        Activate(leadsTarget ? *target : *dragged, draggedCell, leadsTarget ? dragged : target, targetCell,
                 context);
        break;
    }
    default: // a colour bomb or a missile takes the other one along
        // A missile dragged onto a bomb has 2 against 0 and leads; dragged onto a colour bomb it
        // has 2 against 3 and becomes the partner.
        if (GetRank(target->Type) < GetRank(dragged->Type))
        {
            Activate(*dragged, draggedCell, target, targetCell, context);
            break;
        }
        if (auto* missile = dynamic_cast<MissileGridItem*>(target))
            missile->TakeOffCoordinate = targetCell;
        Activate(*target, targetCell, dragged, draggedCell, context);
    }
}

} // namespace Vorsk::Switcher
