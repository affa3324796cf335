/*
 * Takes a colour bomb from its trigger to its last hit. InteractAsync lets a bomb start once and
 * then sends it one of two ways. Two colour bombs sweep the whole board in ColorBombMerge;
 * otherwise ColorBombOtherMerge picks a colour, ShootAsync shoots its pieces, and Fire sets off
 * what they turned into. The work spreads over many ticks while the board keeps moving, so cells
 * and targets are looked up again after waits. TargetedByColorBomb on the items and the counters
 * in the special registers keep several colour bombs out of each other's way.
 */
#include "switcher/items/ColorBombGridItem.h"

#include "core/Random.h"
#include "switcher/board/BoardQueries.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/BombExplosionPatterns.h"
#include "switcher/items/IPetInteractionContext.h"
#include "switcher/items/ItemReactions.h"
#include "switcher/items/MissileGridItem.h"
#include "switcher/items/PieceGridItem.h"
#include "switcher/items/PowerUpTargets.h"
#include "switcher/items/SpecialItemRegisters.h"

#include <algorithm>
#include <functional>
#include <unordered_set>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

// Swaps a random one of the first `count` items into the last of these places, then shrinks the
// range. An empty or single-item list draws no random number.
void Shuffle(std::vector<GridItem*>& items, Core::RandomSource& random)
{
    for (int count = static_cast<int>(items.size()); count > 1; --count)
        std::swap(items[count - 1], items[Core::PickIndex(random, count)]);
}

// What the sweep hits in a cell. A cuckoo is spared, and the tile under it is hit.
GridItem* GetSweepTarget(const GridCell& cell)
{
    if (cell.NotTargetable())
        return nullptr;
    // An overlay takes the hit in place of what it covers. Below it the result may still be null,
    // when the cell has nothing to hit.
    if (cell.Overlay)
        return cell.Overlay;
    return cell.Item && !cell.Item->IsPushDownBlocker() ? cell.Item : cell.Base;
}

} // namespace

ColorBombGridItem::ColorBombGridItem(GridItemConfig config)
    : PowerUpGridItem(GridItemType::Colorbomb, config)
{
}

Engine::Task<> ColorBombGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    const bool isActivation = operation.Op == GridItemOp::Activation;
    const bool isHit = operation.Op == GridItemOp::Damage;
    // A running bomb ignores further triggers, and one marked for activation ignores damage,
    // because its own activation is still to come.
    if ((!isActivation && !isHit && operation.Op != GridItemOp::ColorBombActivation) ||
        IsStateSet(GridItemState::Active) || (isHit && IsStateSet(GridItemState::MarkedForActivation)))
        co_return;
    // Set before the first wait, so that operations arriving during the waits find the bomb
    // already running.
    context.GetCellGrid().SetStateOnItem(*this, GridItemState::Active);
    context.GetCellGrid().ClearStateOnItem(*this, GridItemState::MarkedForActivation);
    if (isActivation)
        context.GetCellGrid().SetStateOnItem(*this, GridItemState::Intent);

    // Only an activation has a partner. A bomb set off by damage or by another colour bomb goes
    // off alone, even if the operation names an item.
    GridItem* other = isActivation ? operation.InteractingItem : nullptr;
    if (other)
        if (IPetInteractionContext* pet = context.GetPetInteractionContext())
            pet->RegisterIntent(*this);

    if (other && other->Type == GridItemType::Colorbomb)
    {
        // Noted before the merge, which takes this bomb off the grid.
        const GridCoordinate cell = ToGridCoord(Position);
        co_await ColorBombMerge(context, operation.InteractingCoordinate, operation.TargetCoordinate);
        DealAdjacentDamage(context, cell);
        co_await context.WaitFor(0.2f);
        // The merge removed the bomb with its view kept, so the view is ended only now.
        KillItem.Raise();
        co_return;
    }
    Partner partner;
    if (other)
    {
        // The partner's colour is taken over because neighbours such as coloured boxes compare the
        // colour of the item that hits them.
        Color = other->Color;
        partner = {other->Type, other->Color, operation.InteractingCoordinate, operation.TargetCoordinate};
    }
    else
        co_await WaitForTurnAsync(context);
    // Read after the wait for a turn, during which the bomb may have moved.
    const GridCoordinate cell = ToGridCoord(Position);
    co_await ColorBombOtherMerge(context, partner);
    DealAdjacentDamage(context, cell);
}

// Colour bombs that go off by themselves start one after the other, so that each picks a colour of its own.
Engine::Task<> ColorBombGridItem::WaitForTurnAsync(IInteractionContext& context)
{
    const int spacing = context.GetSettings().ColorBombWaitBetweenSingleColorBombTicks;
    // Holds the tick at which the next bomb may start. With a spacing of 10 and three bombs at
    // tick 100, the first starts at once and sets 110, the second waits 10 ticks and sets 120, and
    // the third waits 20.
    int& next = context.GetSpecialItemRegisters().ColorBombLastActivationTick;
    const int wait = next - context.GetTick();
    if (wait <= 0)
    {
        next = context.GetTick() + spacing;
        co_return;
    }
    // Moved on before the wait, so a bomb that arrives meanwhile queues behind this one.
    next += spacing;
    TriggerSpinning.Raise(false);
    co_await context.WaitForTicks(wait);
}

Engine::Task<> ColorBombGridItem::ColorBombOtherMerge(IInteractionContext& context, Partner partner)
{
    context.PreventIdleState(2);
    const bool hasPowerUp = partner.Type != GridItemType::None && partner.Type != GridItemType::Piece;
    const GridItemType convertTo = hasPowerUp ? partner.Type : GridItemType::None;
    // A swapped piece decides the colour. A power-up partner or none leaves it to the most common
    // colour on the board.
    PickedColor =
        partner.Type == GridItemType::Piece ? partner.Color : GetMostCommonColor(context.GetCellGrid());
    // With no colour to shoot a lone bomb simply disappears. With a power-up it goes on, since its
    // own cell still turns into one.
    if (PickedColor == GridColor::None && !hasPowerUp)
    {
        TriggerDeathEffect.Raise();
        context.Start(context.RemoveItemAsync(*this));
        co_return;
    }
    StartingColorBomb.Raise(convertTo);
    TriggerSpinning.Raise(false);

    SpecialItemRegisters& registers = context.GetSpecialItemRegisters();
    // Kept in a local, because another combo may raise the counter during the waits below.
    const int bombIndex = registers.ColorBombBombIndex;
    if (hasPowerUp)
    {
        // A dragged colour bomb is drawn on its partner's cell already and moves there now.
        if (partner.OwnCell == GridCoordinate(Position))
            context.RemoveItemInstant(partner.Cell);
        else
            context.RemoveAndSwapItems(partner.OwnCell, partner.Cell);
    }
    if (convertTo == GridItemType::Bomb)
    {
        ++registers.ColorBombBombIndex;
        // An empty list of hit cells, which the bombs of this combo fill together.
        registers.ColorBombBombTargets[bombIndex] = {};
    }

    Conversions conversions = co_await ShootAsync(context, convertTo);
    context.PreventIdleState(0.4f);
    co_await context.WaitFor(0.35f);
    ClearAllShootEffects.Raise();
    // The replacement below goes by the position, so the bomb must have come to rest in a cell.
    co_await context.WaitUntil([this] { return !IsFalling(); });
    TriggerDeathEffect.Raise();

    std::vector<GridItem*> items;
    if (hasPowerUp)
    {
        // The colour bomb's own cell also yields a power-up of the partner's kind, which goes off
        // with the converted pieces.
        GridItem& own = context.ReplaceItem(ToGridCoord(Position), convertTo, GridItemConfig::Default,
                                            GridItemState::TargetedByColorBomb);
        if (auto* missile = dynamic_cast<MissileGridItem*>(&own))
            missile->DisableTakeOffBlast = true;
        items.push_back(&own);
    }
    else
        context.Start(context.RemoveItemAsync(*this));
    // The shots were started one after another and may still be under way. Waiting for them all
    // lets their results go off together; a conversion that failed or gave no item is left out.
    for (Engine::Task<GridItem*>& conversion : conversions)
    {
        co_await conversion.WhenDone();
        if (conversion.HasFailed())
            continue;
        if (GridItem* item = co_await std::move(conversion))
            items.push_back(item);
    }
    Fire(context, std::move(items), convertTo, bombIndex);

    if (IPetInteractionContext* pet = context.GetPetInteractionContext())
    {
        co_await context.WaitForTicks(5);
        pet->RemoveIntentItem(*this);
    }
}

// One shot after the other, in passes, until the time is up and no piece of the colour is left; pieces that
// fall in meanwhile are shot as well.
Engine::Task<ColorBombGridItem::Conversions> ColorBombGridItem::ShootAsync(IInteractionContext& context,
                                                                           GridItemType convertTo)
{
    const SwitcherSimulationSettings& settings = context.GetSettings();
    const int duration = settings.ColorbombActivationDuration.Ticks;
    const int ticksPerShot = settings.CeiledTicks(settings.ColorbombDelayBetweenShoot.Seconds);
    const bool isLineBlast =
        convertTo == GridItemType::LineblastHorizontal || convertTo == GridItemType::LineblastVertical;
    // Pieces already marked are passed over, so a new pass finds only those that no colour bomb
    // has shot yet.
    const auto findTargets = [&]
    {
        return GetItemsWhereInvertedX(context.GetCellGrid(),
                                      [this](const GridItem& item)
                                      {
                                          return item.Color == PickedColor && item.IsPiece() &&
                                                 !item.IsStateSet(GridItemState::TargetedByColorBomb);
                                      });
    };
    Conversions conversions;
    // With a duration of 50 and 3 ticks per shot, four pieces use 12 ticks and the end of the pass
    // 1 more. From tick 13 on, passes without targets cost a single tick each.
    for (int ticks = 0; ticks < duration;)
    {
        std::vector<GridItem*> targets = findTargets();
        Shuffle(targets, context.GetRandom());
        GridItemType lineBlast = GridItemType::LineblastVertical;
        for (; !targets.empty(); targets.pop_back())
        {
            GridItem& target = *targets.back();
            // Another colour bomb at the same colour was faster.
            if (target.IsStateSet(GridItemState::TargetedByColorBomb))
                continue;
            // Marked before the shot's wait, so that other colour bombs and later passes leave the
            // piece alone.
            context.GetCellGrid().SetStateOnItem(target, GridItemState::TargetedByColorBomb);
            ShootEffect.Raise(target, settings.ColorbombArmThreshold.Seconds);
            auto* piece = dynamic_cast<PieceGridItem*>(&target);
            // A target that is about to be removed still gets its shot effect and uses up shot
            // time, but is not converted.
            if (piece && !piece->IsStateSet(GridItemState::MarkedForRemoval))
                conversions.push_back(piece->ReplacePieceWithPowerUp(
                    context, settings.ColorbombArmThreshold.Ticks, isLineBlast ? lineBlast : convertTo));
            // Line blasts alternate between vertical and horizontal with each shot, beginning with
            // vertical in every pass. Targets skipped above do not turn the direction.
            lineBlast = lineBlast == GridItemType::LineblastVertical ? GridItemType::LineblastHorizontal
                                                                     : GridItemType::LineblastVertical;
            context.PreventIdleState(0.2f);
            co_await context.WaitForTicks(ticksPerShot);
            ticks += ticksPerShot;
        }
        // Waits even after a pass without targets, so the loop lets the board move on while it
        // watches for new pieces.
        co_await context.WaitForTicks(1);
        ++ticks;
        // Pieces left at the end win another pass: at tick 63 of 60 the count goes back to 59. The
        // shooting ends only when a pass leaves none.
        if (ticks >= duration && !findTargets().empty())
            ticks = duration - 1;
    }
    co_return conversions;
}

// The top row first, each row from the left.
void ColorBombGridItem::Fire(IInteractionContext& context, std::vector<GridItem*> items,
                             GridItemType convertedTo, int bombIndex)
{
    const int width = context.GetCellGrid().Width();
    std::ranges::stable_sort(items, std::greater(),
                             [width](const GridItem* item)
                             { return ToGridCoord(item->Position).GetIndexInvertedX(width); });
    // Missiles are split between the two boards only when there is a pet board.
    const bool sharesMissiles = convertedTo == GridItemType::Missile && context.GetPetInteractionContext();
    for (int i = 0; i < static_cast<int>(items.size()); ++i)
    {
        ColorBombTriggerActivationData data{.bombBombIndex = bombIndex};
        if (sharesMissiles)
        {
            // Missile i starts i ticks late and the even ones are flagged for the pet board: of
            // five, numbers 0, 2 and 4.
            data.Delay = i;
            data.petMissile = i % 2 == 0;
        }
        const GridCoordinate cell = ToGridCoord(items[i]->Position);
        context.Start(
            items[i]->InteractAsync({GridItemOp::ColorBombActivation, cell, this, cell, -1, data}, context));
    }
}

Engine::Task<> ColorBombGridItem::ColorBombMerge(IInteractionContext& context, GridCoordinate own,
                                                 GridCoordinate other)
{
    const CellGrid& grid = context.GetCellGrid();
    StartingColorBomb.Raise(GridItemType::Colorbomb);
    TriggerSpinning.Raise(true);
    context.Start(context.RemoveItemAsync(other));
    context.Start(context.RemoveItemAsync(own, KeepView));

    // One slot per cell index, holding the item to strike there. Empty slots are skipped.
    std::vector<GridItem*> targets(grid.CellCount());
    // What another colour bomb has marked stays marked: that one waits for it.
    std::unordered_set<GridItem*> marked;
    const auto release = [&marked, &context](GridItem* target)
    {
        // Erasing finds nothing for null or for an item that another colour bomb had marked, so
        // only marks set by this sweep are cleared.
        if (marked.erase(target) > 0)
            context.GetCellGrid().ClearStateOnItem(*target, GridItemState::TargetedByColorBomb);
    };
    const auto mark = [&](int index)
    {
        GridItem* target = GetSweepTarget(grid.GetAtIndex(index));
        if (!target)
            return;
        // The slot's earlier target gives up its mark before the present one is entered, as the
        // item in the cell may have changed.
        release(targets[index]);
        if (!target->IsStateSet(GridItemState::TargetedByColorBomb))
            marked.insert(target);
        context.GetCellGrid().SetStateOnItem(*target, GridItemState::TargetedByColorBomb);
        targets[index] = target;
    };
    const int ownIndex = own.GetIndex(grid.Width());
    const int otherIndex = other.GetIndex(grid.Width());
    // The two merging cells are left out while their bombs are being removed; the second round
    // after the pause includes them.
    for (int index = 0; index < grid.CellCount(); ++index)
        if (index != ownIndex && index != otherIndex)
            mark(index);
    // Covers the pause of 1.95 and five ring waits of 0.07, together 2.3.
    context.PreventIdleState(2.5f);
    co_await context.WaitFor(1.95f);
    ShakeTrigger.Raise();
    // The board has moved on meanwhile.
    for (int index = 0; index < grid.CellCount(); ++index)
        mark(index);

    // One index for the whole sweep, passed with each of its hits.
    context.BumpCurrentProcessIndex();
    const HitOptions hit{.IndexOverride = context.GetCurrentProcessIndex()};
    const auto strike = [&](int index)
    {
        // Emptying the slot lets the closing pass strike only the cells that the rings have not
        // reached.
        GridItem* target = std::exchange(targets[index], nullptr);
        if (!target)
            return;
        release(target);
        TileHighlight.Raise(GridCoordinate::GetCoord(index, grid.Width()));
        context.AddProcessRequest(own, this, *target, GridItemOp::Damage, hit);
    };
    // The five rings cover 11 x 11 cells around this point. On a board 12 wide the centre is
    // column 6 and the rings span columns 1 to 11, which leaves column 0 to the closing pass.
    const GridCoordinate center(grid.Width() / 2, grid.Height() / 2);
    for (const auto& ring : BombExplosionPatterns::Rings)
    {
        // Tested before the index is computed, since a cell off the board has no slot of its own.
        for (const GridCoordinate offset : ring)
            if (const GridCoordinate cell = center + offset; grid.IsInsideGrid(cell))
                strike(cell.GetIndex(grid.Width()));
        co_await context.WaitFor(0.07f);
    }
    for (int index = 0; index < grid.CellCount(); ++index)
        strike(index);

    IPetInteractionContext* pet = context.GetPetInteractionContext();
    if (!pet)
        co_return;
    co_await context.WaitForTicks(2);
    for (int x = 0; x < pet->GetWidth(); ++x)
        for (int y = 0; y < pet->GetHeight(); ++y)
            pet->DealDamageToCell({x, y}, {.Damage = pet->GetBoosterDamage(), .AffectAll = true}, *this);
    pet->RemoveIntentItem(*this);
}

// The bomb's cell takes full damage, its neighbours only the adjacent kind, as beside an ordinary
// match.
void ColorBombGridItem::DealAdjacentDamage(IInteractionContext& context, GridCoordinate cell)
{
    context.AddProcessRequest(cell, this, cell, GridItemOp::Damage);
    for (const GridCoordinate neighbour : GetAdjacentCoordinates(context.GetCellGrid(), cell))
        context.AddProcessRequest(neighbour, this, neighbour, GridItemOp::AdjacentDamage);
}

} // namespace Vorsk::Switcher
