#pragma once

#include "engine/stage/Tween.h"
#include "game/views/PowerUpGridItemView.h"
#include "switcher/board/GridItem.h"

#include <vector>

namespace Vorsk::Game
{

// Spins and shoots a spark at every piece of a colour. Two of them glide to the middle of the board and sweep
// it.
class ColorBombGridItemView final : public PowerUpGridItemView
{
public:
    // Of the glide.
    float EasingTime = 0.75f;
    Engine::Ease EaseType = Engine::Ease::Linear;

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;

    void OnAnimate() override;

private:
    struct Shot
    {
        Engine::Ref<VorskParticle> Spark;
        Engine::Ref<GridItemView> Target;
        Engine::Vec3f End; // the target's last place
        float SecondsLeft;
    };

    Effects OwnEffects() const override { return {ParticleView::ColorBombCreate, ParticleView::None}; }
    void Kill() override;
    const Engine::Object* StreakStart() const override;

    void Begin(Switcher::GridItemType partner);
    void Spin(bool isMerging);
    void Shoot(const Switcher::GridItem& target);
    void ClearShots();

    Engine::Ref<VorskParticle> _spinning;
    std::vector<Shot> _shots;
};
BOOST_DESCRIBE_STRUCT(ColorBombGridItemView, (PowerUpGridItemView), (EasingTime, EaseType))

} // namespace Vorsk::Game
