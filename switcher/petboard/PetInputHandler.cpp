/*
 * Plays the pet board's turn for a move of the player as a task that waits until what the move
 * sent has landed. Senders register intents, Tick drops those that are no longer under way, and
 * the waiting task sees the lists fill and run empty. Then the listening items act in a fixed
 * order and the pet comes last. Tick has to keep running, or a turn with an intent would not end
 * by itself.
 */
#include "switcher/petboard/PetInputHandler.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/MatchProjectilePetItem.h"
#include "switcher/petboard/PetItemManager.h"
#include "switcher/petboard/PlayerPetManager.h"
#include "switcher/petboard/ProjectileManager.h"
#include "switcher/petboard/ZandorSpecialItemHandler.h"

#include <algorithm>

namespace Vorsk::Switcher
{

namespace
{

// The result is a list of its own, so items may enter or leave the cache while a caller walks it.
std::vector<ZandorItem*> GetInputListeners(IPetItemContext& context)
{
    std::vector<ZandorItem*> items = context.GetPetItemManager().ItemCache().GetItems();
    std::erase_if(items,
                  [](const ZandorItem* item) { return !item->HasItemAttribute(PetItemType::InputListener); });
    return items;
}

} // namespace

PetInputHandler::PetInputHandler(IPetItemContext& context, const ProjectileManager& projectiles,
                                 const ZandorSpecialItemHandler& powerUps, PlayerPetManager& pet)
    : _context(context)
    , _projectiles(projectiles)
    , _powerUps(powerUps)
    , _pet(pet)
{
}

void PetInputHandler::Tick()
{
    // An intent is compared by address with the list of what is still flying. A projectile
    // therefore has to be in that list by the next Tick after it is registered, or it counts as
    // arrived.
    const auto hasGone = [](const auto& flying)
    { return [&flying](const auto* item) { return std::ranges::find(flying, item) == flying.end(); }; };
    std::erase_if(_projectileIntents, hasGone(_projectiles.Projectiles()));
    std::erase_if(_powerUpIntents, hasGone(_powerUps.Powerups()));
}

void PetInputHandler::OnPlayerInput()
{
    // Left set from an earlier move, this would let the new turn pass its first wait before
    // anything was sent.
    _isLastMoveOver = false;
    _context.Start(PlayTurnAsync());
}

void PetInputHandler::TestClearIntent()
{
    _projectileIntents.clear();
    _powerUpIntents.clear();
}

Engine::Task<> PetInputHandler::PlayTurnAsync()
{
    // The last move has sent nothing that its turn could end with: both turns go with what this one sends.
    if (_waitingTurns > 0)
    {
        // This frees an earlier turn that waits for its intents to land. One that has seen none
        // goes on waiting and shares those of this move, yet each of the two still plays its own
        // turn.
        TestClearIntent();
        co_await _context.WaitForTicks(1);
    }
    ++_waitingTurns;
    for (ZandorItem* item : GetInputListeners(_context))
        item->PrePlayerInputInvocation();
    // Two waits are needed: the lists are empty at first, so waiting just for empty lists would
    // end the turn before the move had sent anything.
    co_await _context.WaitUntil([this] { return IntentReceived() || _isLastMoveOver; });
    co_await _context.WaitUntil([this] { return !IntentReceived(); });
    OnIntentResolved.Raise();
    InvokeTurn();
    // Counted down after the turn has been started, so HasIntent stays true while the listeners of
    // the event and the items are called.
    --_waitingTurns;
}

void PetInputHandler::InvokeTurn()
{
    if (_pet.PetInGoal)
        return;
    std::vector<ZandorItem*> items = GetInputListeners(_context);
    // Lower rows act first, and within a row the smaller x: an item at x 4 in row 0 comes before
    // one at x 0 in row 1. The stable sort leaves items at the same position in cache order.
    std::ranges::stable_sort(items,
                             [](const ZandorItem* a, const ZandorItem* b) {
                                 return a->Position.y != b->Position.y ? a->Position.y < b->Position.y
                                                                       : a->Position.x < b->Position.x;
                             });
    for (ZandorItem* item : items)
        _context.Start(item->OnPlayerInputInvocation(_context));
    _pet.OnPlayerInput();
}

} // namespace Vorsk::Switcher
