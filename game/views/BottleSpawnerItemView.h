#pragma once

#include "engine/base/Curve.h"
#include "engine/stage/Tween.h"
#include "game/views/GridItemView.h"
#include "switcher/board/GridCoordinate.h"

#include <vector>

namespace Vorsk::Switcher
{
class BottleSpawnerGridItem;
}

namespace Vorsk::Game
{

// A churn of milk. When the last hit has emptied it, bottles fly out.
class BottleSpawnerItemView : public GridItemView
{
public:
    // By how full it is; the first is empty or switched off.
    std::vector<Engine::Ref<Engine::Object>> HealthStates;
    // How often a bottle turns over, by how many cells it flies.
    Engine::Curve EndRotationCurve;

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
    void OnTap() override { Wobble(); }

private:
    void ShowHealth(int health) const;
    void OnHit();
    void OnSpawnBottle(Switcher::GridCoordinate from, Switcher::GridCoordinate to, int ticks);
    void OnSpawnBottleSnap(Switcher::GridCoordinate from, Switcher::GridCoordinate to, int ticks);
    Engine::Ref<VorskParticle> MakeBottle(Switcher::GridCoordinate from);
    void Land(VorskParticle& bottle, Engine::Tween flight) const;

    const Switcher::BottleSpawnerGridItem* _spawner = nullptr;
};
BOOST_DESCRIBE_STRUCT(BottleSpawnerItemView, (GridItemView), (HealthStates, EndRotationCurve))

} // namespace Vorsk::Game
