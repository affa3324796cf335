#pragma once

#include "game/views/GridItemView.h"

namespace Vorsk::Game
{

// A mole that has come over from the pet board. It takes hits without a sound, until it goes home.
class MoleSwitcherGridItemView : public GridItemView
{
public:
    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
    void OnTapUp() override { Wobble(); }

private:
    void OnHit(int health);
};
BOOST_DESCRIBE_STRUCT(MoleSwitcherGridItemView, (GridItemView), ())

} // namespace Vorsk::Game
