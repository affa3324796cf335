#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <vector>

namespace Vorsk::Switcher
{

class GridItem;
class IPetItemContext;
class PlayerPetManager;
class ProjectileManager;
class ZandorItem;
class ZandorSpecialItemHandler;

// Gives the pet board its turn after each move of the player: once everything that the move sent there has
// arrived, the items that act take their step, and then the pet.
class PetInputHandler
{
public:
    PetInputHandler(IPetItemContext& context, const ProjectileManager& projectiles,
                    const ZandorSpecialItemHandler& powerUps, PlayerPetManager& pet);

    // The turn waits until the projectile has ended, or the power-up has struck.
    void RegisterIntentItem(const ZandorItem& projectile) { _projectileIntents.push_back(&projectile); }
    void RegisterIntentItem(const GridItem& powerUp) { _powerUpIntents.push_back(&powerUp); }
    // Nothing is on its way any more.
    void TestClearIntent();
    bool HasIntent() const { return IntentReceived() || _waitingTurns > 0; }

    // Drops the intents that have arrived.
    void Tick();
    void OnPlayerInput();
    // The last move is over. A turn for which it sent nothing is played now, as no other move will make up
    // for it.
    void OnLastMoveOver() { _isLastMoveOver = true; }

    Engine::Event<> OnIntentResolved;

private:
    bool IntentReceived() const { return !_projectileIntents.empty() || !_powerUpIntents.empty(); }
    Engine::Task<> PlayTurnAsync();
    void InvokeTurn();

    IPetItemContext& _context;
    const ProjectileManager& _projectiles;
    const ZandorSpecialItemHandler& _powerUps;
    PlayerPetManager& _pet;

    std::vector<const ZandorItem*> _projectileIntents;
    std::vector<const GridItem*> _powerUpIntents;
    int _waitingTurns = 0;
    bool _isLastMoveOver = false;
};

} // namespace Vorsk::Switcher
