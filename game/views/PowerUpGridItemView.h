#pragma once

#include "game/views/GridItemView.h"

namespace Vorsk::Game
{

// What all power-ups show alike. Their views stay when the item leaves the board, until its effect is over.
class PowerUpGridItemView : public GridItemView
{
public:
    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;

protected:
    virtual void Kill();
};
BOOST_DESCRIBE_STRUCT(PowerUpGridItemView, (GridItemView), ())

} // namespace Vorsk::Game
