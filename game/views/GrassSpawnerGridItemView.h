#pragma once

#include "game/views/BlockGridItemView.h"

namespace Vorsk::Game
{

// A bush in a box that gets too small for it. Set free, it grows over the cells around.
class GrassSpawnerGridItemView : public BlockGridItemView
{
public:
    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;

private:
    void OnHit(int health, int hits);
};
BOOST_DESCRIBE_STRUCT(GrassSpawnerGridItemView, (BlockGridItemView), ())

} // namespace Vorsk::Game
