#pragma once

#include "game/views/CoinSwitcherSpawnHandle.h"
#include "game/views/GridItemView.h"

namespace Vorsk::Game
{

// Falls with the pieces, and flies away from the floor.
class CuckooGridItemView : public GridItemView
{
public:
    void Construct(CoinSwitcherSpawnHandle& collector) { _collector = &collector; }
    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
    void OnTapUp() override { Wobble(); }

private:
    void FlyAway();

    CoinSwitcherSpawnHandle* _collector = nullptr;
};
BOOST_DESCRIBE_STRUCT(CuckooGridItemView, (GridItemView), ())

} // namespace Vorsk::Game
