#pragma once

#include "game/views/GridItemView.h"
#include "switcher/board/GridCoordinate.h"

namespace Vorsk::Game
{

class VorskParticle;

// A coloured piece: it swells under a finger, stretches while it falls, shrinks in a match, and slides to
// where its match makes a power-up.
class PieceGridItemView : public GridItemView
{
public:
    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
    void OnTap() override;

    // Every frame, after the host has placed the view.
    void UpdateFallingVisuals();

    // From now on it flies above everything, for others that use a piece as decoration.
    void MakeSpriteParticle();

private:
    void Explode();
    void MoveToPowerUpTarget(Switcher::GridCoordinate target);
    void Shrink();
    void Highlight();
    void Kill();

    Engine::Ref<VorskParticle> _highlight; // shown in place of the piece
};
BOOST_DESCRIBE_STRUCT(PieceGridItemView, (GridItemView), ())

} // namespace Vorsk::Game
