#include "game/views/PieceGridItemView.h"

#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "game/views/SwitcherGameSettings.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/VfxFactory.h"
#include "switcher/items/PieceGridItem.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <cmath>

namespace Vorsk::Game
{

namespace
{

constexpr float gatheringDistance = 0.1f; // short of the cell where the power-up appears

constexpr ParticleView bursts[] = {ParticleView::RedPieceDestroy, ParticleView::BluePieceDestroy,
                                   ParticleView::GreenPieceDestroy, ParticleView::YellowPieceDestroy};

float SignOf(int value)
{
    return static_cast<float>((value > 0) - (value < 0));
}

} // namespace

void PieceGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                   bool fromSim)
{
    GridItemView::Initialize(item, container, fromSim);
    auto& piece = dynamic_cast<Switcher::PieceGridItem&>(item);
    Listen(piece.PieceExplosion, [this] { Explode(); });
    Listen(piece.PieceMoveToPowerUpTarget,
           [this](Switcher::GridCoordinate target) { MoveToPowerUpTarget(target); });
    Listen(piece.KillItem, [this] { GridView().Views.RemoveKeptAliveView(*this); });
    Listen(piece.ShrinkItem, [this] { Shrink(); });
}

void PieceGridItemView::UpdateFallingVisuals()
{
    if (LandingJobActive || !Item().IsFalling())
        return;
    const float speed = std::abs(Item().Velocity.y) / GridView().Simulation().GetSettings().MaxVelocity;
    const float stretch = Container().Settings.GravityStretchCurve.At(speed);
    ViewTransform->LocalScale = {1 - stretch, 1 + stretch, 1};
}

void PieceGridItemView::Explode()
{
    Container().VfxFactory.CreateAndForget(bursts[static_cast<std::size_t>(Item().Color)],
                                           Owner().WorldPosition(), *Owner().Parent());
}

void PieceGridItemView::MoveToPowerUpTarget(Switcher::GridCoordinate target)
{
    const Switcher::GridCoordinate cell(Item().Position);
    const Engine::Vec2f end = GridView().Layout().GetLocalPosition(target);
    const Engine::Vec3f gathering{end.x + gatheringDistance * SignOf(cell.X - target.X),
                                  end.y + gatheringDistance * SignOf(cell.Y - target.Y), 0};
    Engine::MoveTo(Owner(), gathering, GridView().Simulation().GetSettings().PiecesSpawnPowerUpTime)
        .Ease(Engine::Ease::InCubic);
}

void PieceGridItemView::Shrink()
{
    Engine::ScaleTo(Owner(), 0, GridView().Simulation().GetSettings().SwitcherPieceMatchShrink);
}

} // namespace Vorsk::Game
