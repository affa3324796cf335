#pragma once

#include "engine/base/Event.h"
#include "engine/base/Vector.h"
#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"
#include "switcher/board/ItemOperation.h"
#include "switcher/simulation/FixedTime.h"

#include <vector>

namespace Vorsk::Switcher
{

class IPetInteractionContext;

// What the match-3 simulation needs of the pet board that is played beside it.
class IPetBoard
{
public:
    virtual ~IPetBoard() = default;

    virtual void Tick(FixedTime time) = 0;
    // A piece left the match-3 board, by the player's own move or not: a projectile of its colour takes off.
    virtual void PieceRemoved(GridCoordinate coordinate, GridColor color, bool intent) = 0;
    // The player made a move: the pet takes its turn.
    virtual void OnPlayerInput() = 0;
    virtual IPetInteractionContext& GetInteractionContext() = 0;
    // The pet stands still and no projectile flies. Waits that are still pending don't count.
    virtual bool IsIdleIgnorePending() const = 0;
    // Where the player's pet is drawn among the layers of the scene.
    virtual void SetPetSortOrder(int order) = 0;

    // The pet, the last projectile or the pet's turn has come to its end.
    Engine::Event<> CameToRest;

    // Requests that the match-3 simulation answers: an item thrown onto its board after some ticks, one over
    // an area, and where they may go.
    Engine::Event<GridItemType, GridCoordinate, int, OperationData> SpawnSwitcherItem;
    Engine::Event<GridItemType, GridCoordinate, Engine::Vec2f> SpawnSwitcherItems;
    Engine::Query<GridCoordinate(GridCoordinate, GridItemType, Engine::Vec2f, Engine::Vec2f)>
        GetSafeAreaForSpawnInSwitcher;
    Engine::Query<std::vector<GridCoordinate>(GridCoordinate)> GetSafeAreaForIceInSwitcher;
};

} // namespace Vorsk::Switcher
