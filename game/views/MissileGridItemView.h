#pragma once

#include "game/views/PowerUpGridItemView.h"
#include "switcher/board/GridItem.h"

#include <array>
#include <optional>

namespace Vorsk::Switcher
{
class ZandorItem;
}

namespace Vorsk::Game
{

// A small craft that drifts up from its cell and flies a bent way to wherever it hits. The level names the
// time of each flight; a new target bends the way that it is on.
class MissileGridItemView final : public PowerUpGridItemView
{
public:
    Engine::Ref<Engine::Object> Propeller;
    // What it carries: a bomb, a line blast along a row, one along a column.
    Engine::Ref<Engine::Object> Bomb;
    Engine::Ref<Engine::Object> Horizontal;
    Engine::Ref<Engine::Object> Vertical;
    Engine::Ref<Engine::Object> ComboGlow; // around it

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;

    void OnAnimate() override;

private:
    using Curve = std::array<Engine::Vec2f, 4>;

    Effects OwnEffects() const override
    {
        return {ParticleView::MissileCreate, ParticleView::MissileHighlight};
    }
    void Kill() override;

    void ShowCargo(Switcher::GridItemType type) const;
    void TakeOff(Switcher::GridCoordinate cell);
    // At something on either board.
    void Aim(const Switcher::GridItem* target, const Switcher::ZandorItem* petTarget = nullptr);
    std::optional<Engine::Vec2f> TargetPlace() const;
    void FollowTarget(); // which may move meanwhile
    void FlyTo(int ticks, Engine::Vec2f end);
    void Redirect(int ticks, Switcher::GridCoordinate cell, Switcher::GridCoordinate previous);
    void Fly(Curve way, int ticks);
    Engine::Vec2f Destination(Switcher::GridCoordinate cell) const;
    // To one side of the way between the two.
    Engine::Vec2f BendingPoint(Engine::Vec2f start, Engine::Vec2f end) const;

    bool _isSpinning = false;
    bool _isFlying = false;
    bool _isRedirected = false;
    float _spin = 0; // of the propeller
    float _time = 0;
    float _duration = 0;
    Curve _way{};
    Engine::Ref<GridItemView> _target;
    const Switcher::ZandorItem* _petTarget = nullptr;
    Engine::Ref<VorskParticle> _trail;
};
BOOST_DESCRIBE_STRUCT(MissileGridItemView, (PowerUpGridItemView),
                      (Propeller, Bomb, Horizontal, Vertical, ComboGlow))

} // namespace Vorsk::Game
