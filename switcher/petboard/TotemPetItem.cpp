/*
 * Counts the player's moves to turn the totem between a closed face that absorbs damage and an
 * open one that loses health and may throw something back. A move reaches it as an Activation that
 * it sends to itself one tick later, and IsDownState, flipped by TakeTurn, decides what the next
 * Damage does. The totem's colour decides what is thrown.
 */
#include "switcher/petboard/TotemPetItem.h"

#include "core/Random.h"
#include "switcher/petboard/IPetItemContext.h"

namespace Vorsk::Switcher
{

namespace
{

constexpr int health = 20;
constexpr int turnsUntilSwap = 2;
constexpr int hardHit = 5;
constexpr int throwTicks = 45;

constexpr GridItemType thrownByBlue[] = {GridItemType::LineblastHorizontal, GridItemType::Bomb};
constexpr GridItemType thrownByRed[] = {GridItemType::Stone};

std::span<const GridItemType> GetThrownItems(GridColor color)
{
    switch (color)
    {
    case GridColor::Blue:
        return thrownByBlue;
    case GridColor::Red:
        return thrownByRed;
    default:
        return {};
    }
}

} // namespace

TotemPetItem::TotemPetItem(PetItemConfig config, GridColor color)
    : BreakablePetItem(PetItemType::Totem, config, color, health)
    , IsDownState(config == PetItemConfig::DownState)
{
}

Engine::Task<> TotemPetItem::OnPlayerInputInvocation(IPetItemContext& context)
{
    co_await context.WaitForTicks(1);
    context.Send(*this, {.Op = PetItemOp::Activation});
}

Engine::Task<bool> TotemPetItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    if (operation.Op == PetItemOp::Activation)
        TakeTurn();
    if (operation.Op != PetItemOp::Damage)
        co_return false;
    if (IsDownState)
    {
        OnAbsorb.Raise();
        co_return true;
    }
    // TakeHit comes first, so the hit that destroys the totem throws nothing. One that it survives
    // throws from 5 damage on, not at 4.
    if (!TakeHit(operation, context) && std::get<int>(operation.Data) >= hardHit)
        ThrowItem(context);
    co_return true;
}

void TotemPetItem::TakeTurn()
{
    // The first move makes the count 1 and changes nothing; the second makes it 2, which resets it
    // and flips the face.
    if (++_turnsPlayed < turnsUntilSwap)
        return;
    _turnsPlayed = 0;
    IsDownState = !IsDownState;
    OnTurn.Raise();
}

void TotemPetItem::ThrowItem(IPetItemContext& context)
{
    const auto items = GetThrownItems(Color);
    if (items.empty())
        return;
    Core::RandomSource& random = context.GetRandom();
    GridItemType thrown =
        items.size() == 1 ? items[0] : items[PickIndex(random, static_cast<int>(items.size()))];
    // With even draws, a blue totem throws a bomb half the time and either line blast a quarter of
    // the time.
    if (thrown == GridItemType::LineblastHorizontal && PickIndex(random, 2) != 0)
        thrown = GridItemType::LineblastVertical;
    context.OnSpawnSwitcherItem(thrown, GetCoordinate(), 0,
                                GridItemSpawnFromPetData{nullptr, Type, throwTicks, {0, 0}});
}

} // namespace Vorsk::Switcher
