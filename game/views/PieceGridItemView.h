#pragma once

#include "game/views/GridItemView.h"
#include "switcher/board/GridCoordinate.h"

namespace Vorsk::Game
{

// A coloured piece: it stretches while it falls, shrinks in a match, and slides to where its match makes a
// power-up.
class PieceGridItemView : public GridItemView
{
public:
    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;

    // Every frame, after the host has placed the view.
    void UpdateFallingVisuals();

private:
    void Explode();
    void MoveToPowerUpTarget(Switcher::GridCoordinate target);
    void Shrink();
};
BOOST_DESCRIBE_STRUCT(PieceGridItemView, (GridItemView), ())

} // namespace Vorsk::Game
