#pragma once

#include "game/views/PowerUpGridItemView.h"
#include "switcher/board/GridCoordinate.h"

#include <vector>

namespace Vorsk::Switcher
{
class DirectionBlast;
class LineBlastGridItem;
} // namespace Vorsk::Switcher

namespace Vorsk::Game
{

// Comes apart into rockets, one for each ray of its blast that is seen.
class LineBlastGridItemView final : public PowerUpGridItemView
{
public:
    Engine::Ref<Engine::Object> Combined; // what it becomes together with a bomb

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;

    // Every frame: the rockets are where their rays are between two ticks.
    void PlaceBlasts(float alpha) const;

private:
    struct Blast
    {
        const Switcher::DirectionBlast* Ray;
        Engine::Ref<VorskParticle> Rocket;
    };

    Effects OwnEffects() const override;
    void Kill() override;
    const Engine::Object* StreakStart() const override;

    void StartBlast(bool withBomb);
    int SpawnBlast(Engine::Vec2f start, const Switcher::DirectionBlast& ray);
    bool IsSeen(Engine::Vec2f start, const Switcher::DirectionBlast& ray) const;
    Engine::Ref<VorskParticle> MakeRocket(Engine::Vec2f start, const Switcher::DirectionBlast& ray) const;
    void DestroyBlast(int index, bool hit);
    void JoinBomb();
    void LightUp(Switcher::GridCoordinate cell, bool isVertical) const;

    Switcher::LineBlastGridItem* _lineBlast = nullptr;
    std::vector<Blast> _blasts;
};
BOOST_DESCRIBE_STRUCT(LineBlastGridItemView, (PowerUpGridItemView), (Combined))

} // namespace Vorsk::Game
