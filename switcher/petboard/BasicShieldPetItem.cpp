/*
 * Runs a shield that answers each damage hit without losing health and wears down by collected
 * pieces of its own colour. Initialise sets all three health values from the settings for its
 * column, or to 20 if there are none. InteractAsync then counts a piece twice, before and after
 * its flight.
 */
#include "switcher/petboard/BasicShieldPetItem.h"

#include "switcher/board/MetaSettings.h"
#include "switcher/petboard/IPetItemContext.h"

#include <algorithm>

namespace Vorsk::Switcher
{

namespace
{

constexpr int defaultHealth = 20;
constexpr float pieceFlightDuration = 0.6f;

} // namespace

BasicShieldPetItem::BasicShieldPetItem(PetItemConfig config, GridColor color)
    : ZandorItem(PetItemType::BasicShield, config, color)
{
}

void BasicShieldPetItem::Initialise(IPetItemContext& context)
{
    const auto settings = context.GetMetaSettings().Get<ShieldSettings>();
    const auto column = std::ranges::find(settings.colums, GetCoordinate().X, &ShieldColumnSettings::index);
    UpdateMaxHealth(column == settings.colums.end() ? defaultHealth : column->amount);
}

Engine::Task<bool> BasicShieldPetItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    if (operation.Op == PetItemOp::Damage)
    {
        OnAbsorb.Raise();
        co_return true;
    }
    if (operation.Op != PetItemOp::PieceCollected)
        co_return false;
    const auto piece = std::get<CollectedPiece>(operation.Data);
    if (piece.Color != Color)
        co_return false;

    // With 20 left and three pieces in flight, LogicHealth is 17 while Health is still 20.
    --LogicHealth;
    OnHit.Raise(piece.Coordinate);
    co_await context.WaitFor(pieceFlightDuration);
    --Health;
    if (Health <= 0)
    {
        OnKill.Raise();
        LeaveBoard(context);
    }
    co_return true;
}

} // namespace Vorsk::Switcher
