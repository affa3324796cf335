#pragma once

#include "engine/base/Event.h"
#include "engine/base/Vector.h"
#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"

#include <vector>

namespace Vorsk::Switcher
{

class IPetItemContext;
class MatchProjectilePetItem;
class ZandorItem;

// Fires and moves the projectiles of a level.
class ProjectileManager
{
public:
    explicit ProjectileManager(IPetItemContext& context)
        : _context(context)
    {
    }

    // For a piece that left this cell of the match-3 board.
    void SpawnProjectile(GridCoordinate coordinate, GridColor color, bool intent);
    void Tick();

    // While the level opens, and once the pet is in its goal, pieces fire nothing.
    void DisableProjectileSpawn() { _isEnabled = false; }
    void EnableProjectileSpawn() { _isEnabled = true; }

    const std::vector<MatchProjectilePetItem*>& Projectiles() const { return _projectiles; }
    // No projectile flies, and this has been told.
    bool IsIdle() const { return _isIdle; }

    // With whether the pet's turn waits for the projectile.
    Engine::Event<Engine::Vec2f, ZandorItem&, bool> ProjectileCreated;
    Engine::Event<ZandorItem&> ProjectileRemoved;
    Engine::Event<> OnIdle;

private:
    IPetItemContext& _context;
    std::vector<MatchProjectilePetItem*> _projectiles; // the oldest first
    bool _isIdle = true;
    bool _isEnabled = true;
};

} // namespace Vorsk::Switcher
