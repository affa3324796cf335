#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Assets.h"
#include "game/views/GridItemView.h"
#include "switcher/board/GridCoordinate.h"

namespace Vorsk::Game
{

// A coloured piece: it swells under a finger, stretches while it falls, swells and bursts in a match, and
// slides to where its match makes a power-up.
class PieceGridItemView : public GridItemView
{
public:
    // The piece dressed up for a party.
    Engine::Asset<Engine::Sprite> Cousin;
    Engine::Asset<Engine::Sprite> ShadowCousin;

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
    void OnTap() override;

    // Dresses up at once, for good...
    void UpdateViewToCousin();
    // ...or out of a gift box, where the player can see it.
    Engine::Task<> ChangeToCousinAsync();

    // Every frame, after the host has placed the view.
    void UpdateFallingVisuals();

private:
    void Swell();
    void Explode();
    void ShowBlast() const;
    float MatchSeconds() const;
    void MoveToPowerUpTarget(Switcher::GridCoordinate target);
    void Highlight();
    void Kill();

    bool _isSwelling = false;
    bool _isCousin = false;
    Engine::Ref<VorskParticle> _highlight;
};
BOOST_DESCRIBE_STRUCT(PieceGridItemView, (GridItemView), (Cousin, ShadowCousin))

} // namespace Vorsk::Game
