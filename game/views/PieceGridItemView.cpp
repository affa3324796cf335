#include "game/views/PieceGridItemView.h"

#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "game/views/SwitcherGameSettings.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/VfxFactory.h"
#include "game/views/WorldToGameContext.h"
#include "switcher/board/CellGrid.h"
#include "switcher/items/PieceGridItem.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <span>

namespace Vorsk::Game
{

namespace
{

constexpr float gatheringDistance = 0.1f; // short of the cell where the power-up appears

constexpr float highlightLight = 1.35f;

// A piece dresses up unseen.
constexpr std::chrono::milliseconds wrapped{660};
constexpr std::chrono::milliseconds unwrapping{220};

// By colour.
constexpr std::array bursts = {ParticleView::RedPieceDestroy, ParticleView::BluePieceDestroy,
                               ParticleView::GreenPieceDestroy, ParticleView::YellowPieceDestroy};
constexpr std::array highlights = {ParticleView::RedPieceHighlight, ParticleView::BluePieceHighlight,
                                   ParticleView::GreenPieceHighlight, ParticleView::YellowPieceHighlight};

// No other colour has effects.
ParticleView EffectOf(std::span<const ParticleView> effects, Switcher::GridColor color)
{
    const auto index = static_cast<std::size_t>(color);
    return index < effects.size() ? effects[index] : ParticleView::None;
}

bool IsInSight(const Switcher::GridCell* cell)
{
    const Switcher::GridItem* overlay = cell ? cell->Overlay : nullptr;
    const bool isHidden = overlay && (overlay->IsCover() || overlay->Type == Switcher::GridItemType::Curtain);
    return cell && !cell->NotTargetable() && !isHidden;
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
    Listen(piece.KillItem, [this] { Kill(); });
    Listen(piece.ShrinkItem, [this] { Shrink(); });
    Listen(piece.Highlight, [this] { Highlight(); });
    if (fromSim && container.WorldContext.CousinsAvailable.contains(item.Color))
        UpdateViewToCousin();
}

void PieceGridItemView::OnTap()
{
    Engine::Object& picture = Foreground->Owner();
    Engine::FinishTweens(picture);
    Engine::PunchScale(picture, {0.4f, 0.4f, 0}, 0.35f, 5, 0.4f);
}

void PieceGridItemView::UpdateViewToCousin()
{
    Foreground->Picture = Cousin;
}

Engine::Task<> PieceGridItemView::ChangeToCousinAsync()
{
    if (!IsInSight(GridView().Grid().Get(Switcher::ToGridCoord(Item().Position))))
    {
        UpdateViewToCousin();
        co_return;
    }
    const Engine::Ref<PieceGridItemView> self(*this); // the piece may leave meanwhile
    Engine::FrameClock& clock = Clock();
    Foreground->SetEnabled(false);
    Shadow->SetEnabled(false);
    Container().VfxFactory.CreateAndForget(Item().Color == Switcher::GridColor::Red
                                               ? ParticleView::RedCousinTransformation
                                               : ParticleView::GreenCousinTransformation,
                                           Owner().WorldPosition(), Owner());
    co_await clock.DelayAsync(wrapped);
    if (!self)
        co_return;
    UpdateViewToCousin();
    Foreground->SetEnabled(true);
    Shadow->SetEnabled(true);
    co_await clock.DelayAsync(unwrapping);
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
    ShowEffect(EffectOf(bursts, Item().Color), Owner().WorldPosition());
}

void PieceGridItemView::MoveToPowerUpTarget(Switcher::GridCoordinate target)
{
    const Switcher::GridCoordinate cell(Item().Position);
    const Engine::Vec3f away{gatheringDistance * std::clamp(cell.X - target.X, -1, 1),
                             gatheringDistance * std::clamp(cell.Y - target.Y, -1, 1), 0};
    Engine::MoveTo(Owner(), GridView().Layout().GetLocalPosition(target) + away,
                   GridView().Simulation().GetSettings().PiecesSpawnPowerUpTime)
        .Ease(Engine::Ease::InCubic);
}

void PieceGridItemView::Shrink()
{
    Engine::ScaleTo(Owner(), 0, GridView().Simulation().GetSettings().SwitcherPieceMatchShrink);
}

void PieceGridItemView::Highlight()
{
    Foreground->Multiplier = highlightLight;
    _highlight = Attach(EffectOf(highlights, Item().Color));
}

void PieceGridItemView::Kill()
{
    if (_highlight)
        ShowEffect(ParticleView::LightningHitEffect, Owner().WorldPosition());
    Return(_highlight);
    GridView().Views.RemoveKeptAliveView(*this);
}

} // namespace Vorsk::Game
