/*
 * Plays a pet level without a player. Each turn reports one player move and one removed red piece,
 * sends hits to the items that are not removed yet, then runs 60 frames so that the level can
 * react. It ends as soon as the goals are completed, or after 40 turns.
 */
#include "tools/bot/PetRescue.h"

#include "switcher/petboard/BasicShieldPetItem.h"
#include "switcher/petboard/LampPetItem.h"
#include "switcher/petboard/ZandorLevel.h"

namespace Vorsk::Bot
{

using namespace Switcher;

namespace
{

constexpr int maxTurns = 40;
constexpr int ticksPerTurn = 60;
constexpr int damage = 1000;

void KnockDown(ZandorItem& item, ZandorSimulation& board)
{
    // A shield gets pieces of its own colour, as many as its health before the first one; the
    // count is copied, so later changes don't alter it.
    if (item.Type == PetItemType::LockObstacle)
        board.Send(item, {.Op = PetItemOp::Interact});
    else if (item.Type == PetItemType::BasicShield)
        for (int pieces = static_cast<BasicShieldPetItem&>(item).LogicHealth; pieces > 0; --pieces)
            board.Send(item, {.Op = PetItemOp::PieceCollected, .Data = CollectedPiece{{}, item.Color}});
    else // a lamp needs the most hits
        for (int hit = 0; hit < LampPetItem::HitsToLight && !item.IsStateSet(PetItemState::Removed); ++hit)
            board.Send(item, {.Op = PetItemOp::Damage, .Data = damage});
}

} // namespace

bool CanPetReachGoal(ZandorLevel& level)
{
    ZandorSimulation& board = level.PetBoard;
    for (int turn = 0; turn < maxTurns && !level.Goals.IsLevelCompleted(); ++turn)
    {
        board.OnPlayerInput();
        board.PieceRemoved({0, 0}, GridColor::Red, true);
        for (ZandorItem* item : board.GetPetItemManager().ItemCache().GetItems())
            if (!item->IsStateSet(PetItemState::Removed))
                KnockDown(*item, board);
        for (int tick = 0; tick < ticksPerTurn; ++tick)
            level.PlayFrame();
    }
    return level.Goals.IsLevelCompleted();
}

} // namespace Vorsk::Bot
