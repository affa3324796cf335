#pragma once

#include "game/views/BlockGridItemView.h"

namespace Vorsk::Game
{

// A crate of bottles. Every hit takes one.
class SodaGridItemView : public BlockGridItemView
{
public:
    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;

private:
    void OnHit(int health);
};
BOOST_DESCRIBE_STRUCT(SodaGridItemView, (BlockGridItemView), ())

} // namespace Vorsk::Game
