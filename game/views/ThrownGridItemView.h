#pragma once

#include "game/views/HealthGridItemView.h"
#include "switcher/board/GridCoordinate.h"
#include "switcher/board/PetItemType.h"

namespace Vorsk::Game
{

// An obstacle that may also come flying from the pet board. On its way an effect stands in for it.
class ThrownGridItemView : public HealthGridItemView
{
protected:
    // Leans at first, and is upright when it lands.
    void TakeOff(ParticleView look, float lean = 0, int ticks = 0);
    void Land(ParticleView effect);

private:
    Engine::Ref<VorskParticle> _flying;
};
BOOST_DESCRIBE_STRUCT(ThrownGridItemView, (HealthGridItemView), ())

// A rock that cracks before it breaks.
class StoneGridItemView : public ThrownGridItemView
{
public:
    Engine::Ref<Engine::Object> FlyingShadow;

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
    void OnTap() override { Wobble(); }

private:
    void FlyIn(Switcher::GridCoordinate from, Switcher::GridCoordinate to, int ticks,
               Switcher::PetItemType thrower);
    void CastShadow(bool fromLeft, int ticks) const;
};
BOOST_DESCRIBE_STRUCT(StoneGridItemView, (ThrownGridItemView), (FlyingShadow))

// Loses its lid, then its shell.
class WalnutGridItemView : public ThrownGridItemView
{
public:
    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
    void OnTapUp() override { Wobble(); }

private:
    void FlyIn(Switcher::GridCoordinate from, Switcher::GridCoordinate to, int ticks, bool hasTurned);
};
BOOST_DESCRIBE_STRUCT(WalnutGridItemView, (ThrownGridItemView), ())

} // namespace Vorsk::Game
