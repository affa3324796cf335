#pragma once

#include "engine/base/Event.h"
#include "game/views/MatchEffects.h"
#include "switcher/board/GridCoordinate.h"

#include <vector>

namespace Vorsk::Switcher
{
class GridItem;
class SwitcherSimulation;
} // namespace Vorsk::Switcher

namespace Vorsk::Game
{

class CoinSwitcherSpawnHandle;
struct SharedViewContainer;

// Ties the views of a level's board to its simulation: they come and go with their items, and move between
// two ticks.
class SwitcherViewBridge
{
public:
    SwitcherViewBridge(Switcher::SwitcherSimulation& simulation, const SharedViewContainer& container,
                       CoinSwitcherSpawnHandle& coinSpawner);

    // From 0, the last tick but one, to 1, the last.
    void UpdateInterpolated(float alpha);

private:
    template <class... Args, class Handler>
    void Listen(const Engine::Event<Args...>& event, Handler handler);
    void MoveInFront(const Switcher::GridItem& item, Switcher::GridCoordinate target, float seconds) const;
    void PlaceItem(const Switcher::GridItem& item, float alpha) const;
    void UpdateHints() const;

    Switcher::SwitcherSimulation& _simulation;
    SwitcherGridView& _view;
    MatchEffects _matchEffects;
    std::vector<Engine::Connection> _connections;
};

} // namespace Vorsk::Game
