/*
 * Makes a projectile for a piece that left the match-3 board, moves those in flight on each tick
 * and reports when the last one is gone.
 */
#include "switcher/petboard/ProjectileManager.h"

#include "switcher/items/PetSpace.h"
#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/MatchProjectilePetItem.h"
#include "switcher/petboard/PetItemFactory.h"

namespace Vorsk::Switcher
{

void ProjectileManager::SpawnProjectile(GridCoordinate coordinate, GridColor color, bool intent)
{
    if (!_isEnabled)
        return;
    const Engine::Vec2f position = ConvertToPetSpace(coordinate.ToVector2());
    auto& projectile = _context.GetItemFactory().Make<MatchProjectilePetItem>(position, color);
    _projectiles.push_back(&projectile);
    ProjectileCreated.Raise(position, projectile, intent);
    _isIdle = false;
}

void ProjectileManager::Tick()
{
    // Going backwards keeps the indices still to come valid after an erase.
    for (std::size_t i = _projectiles.size(); i-- > 0;)
    {
        MatchProjectilePetItem& projectile = *_projectiles[i];
        if (!projectile.Tick(_context))
            continue;
        // Listeners still find the projectile in Projectiles() during this event.
        ProjectileRemoved.Raise(projectile);
        _projectiles.erase(_projectiles.begin() + static_cast<std::ptrdiff_t>(i));
    }
    // The flag makes OnIdle come once after a busy stretch, not on each empty tick.
    if (!_isIdle && _projectiles.empty())
    {
        _isIdle = true;
        OnIdle.Raise();
    }
}

} // namespace Vorsk::Switcher
