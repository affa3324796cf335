#pragma once

#include "game/views/PowerUpGridItemView.h"
#include "switcher/board/GridCoordinate.h"

namespace Vorsk::Game
{

class BombGridItemView final : public PowerUpGridItemView
{
public:
    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;

private:
    Effects OwnEffects() const override { return {ParticleView::BombCreate, ParticleView::BombHighlight}; }

    const Engine::Object* StreakStart() const override;

    void Explode();
    void ExplodeOnPetBoard(Switcher::GridCoordinate cell) const;
    // Two bombs become one that swells until it bursts.
    void BuildUp();
    void SendShockWave(Switcher::GridCoordinate cell, bool isBig) const;
    // A colour bomb has made it, with many others that go off at the same time.
    bool IsOneOfMany() const;
};
BOOST_DESCRIBE_STRUCT(BombGridItemView, (PowerUpGridItemView), ())

} // namespace Vorsk::Game
