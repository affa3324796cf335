/*
 * Draws a coloured piece and reacts to what its item reports. A match comes as a swelling followed
 * by an explosion, and an explosion without the swelling counts as a blast. A colour bomb first
 * highlights the piece and later kills it, and the highlight kept in between tells Kill that a
 * blast is due. Tweens on the owner move and size the whole piece, while those on the foreground
 * picture only make it punch or tremble. A piece can also change into its cousin, which swaps the
 * sprites and the highlight.
 */
#include "game/views/PieceGridItemView.h"

#include "economy/WorldToGameContext.h"
#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "engine/stage/motion/Particles.h"
#include "game/views/SwitcherGameSettings.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/VfxFactory.h"
#include "game/views/VorskParticle.h"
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

constexpr float swollen = 1.18f;
constexpr float swollenLight = 1.2f;

// A piece that a colour bomb has hit waits for its end, bright and trembling.
constexpr float hitSize = 1.08f;
constexpr float hitLight = 1.16f;
constexpr float trembling = 0.03f;
constexpr float tremblingSeconds = 5; // longer than any wait

// A piece dresses up unseen.
constexpr std::chrono::milliseconds wrapped{660};
constexpr std::chrono::milliseconds unwrapping{220};

// By colour.
constexpr std::array bursts = {ParticleView::RedPieceDestroy, ParticleView::BluePieceDestroy,
                               ParticleView::GreenPieceDestroy, ParticleView::YellowPieceDestroy};
// In a blast, which has a light of its own.
constexpr std::array blasts = {ParticleView::RedPieceBlasted, ParticleView::BluePieceBlasted,
                               ParticleView::GreenPieceBlasted, ParticleView::YellowPieceBlasted};
constexpr std::array highlights = {ParticleView::RedPieceHighlight, ParticleView::BluePieceHighlight,
                                   ParticleView::GreenPieceHighlight, ParticleView::YellowPieceHighlight};
// Only red and green have a highlight of their own here; blue and yellow keep the usual one.
constexpr std::array partyHighlights = {ParticleView::RedCousinHighlight, ParticleView::BluePieceHighlight,
                                        ParticleView::GreenCousinHighlight,
                                        ParticleView::YellowPieceHighlight};

// No other colour has effects.
ParticleView EffectOf(std::span<const ParticleView> effects, Switcher::GridColor color)
{
    // The colour's number is the index, so the tables must keep the order of the colours. With
    // four entries, 3 still finds an effect and 4 gives None. A negative number turns into a huge
    // index and gives None too.
    const auto index = static_cast<std::size_t>(color);
    return index < effects.size() ? effects[index] : ParticleView::None;
}

// No cell at all counts as out of sight, and so does one under a cover or a curtain.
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
    Listen(piece.ShrinkItem, [this] { Swell(); });
    Listen(piece.Highlight, [this] { Highlight(); });
    if (fromSim && container.WorldContext.CousinsAvailable.contains(item.Color))
        UpdateViewToCousin();
}

void PieceGridItemView::OnTap()
{
    Engine::Object& picture = Foreground->Owner();
    // Brings the last punch to its end first, so that quick taps start from the true size and do
    // not add up.
    Engine::FinishTweens(picture);
    Engine::PunchScale(picture, {0.4f, 0.4f, 0}, 0.35f, 5, 0.4f);
}

void PieceGridItemView::UpdateViewToCousin()
{
    Foreground->Picture = Cousin;
    Shadow->Picture = ShadowCousin;
    _isCousin = true;
}

Engine::Task<> PieceGridItemView::ChangeToCousinAsync()
{
    // Where nobody can see the piece, it changes without the effect or the wait.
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
    // The sprites are swapped while both are switched off, 660 milliseconds in. The task ends 220
    // later, after 880 in all, so a caller that awaits it also waits for the unwrapping.
    co_await clock.DelayAsync(wrapped);
    if (!self)
        co_return;
    UpdateViewToCousin();
    Foreground->SetEnabled(true);
    Shadow->SetEnabled(true);
    // Nothing of the view is used after this wait, so it needs no second look at self.
    co_await clock.DelayAsync(unwrapping);
}

void PieceGridItemView::UpdateFallingVisuals()
{
    // A landing piece is left alone, so that two hands do not set its scale in the same frame.
    if (LandingJobActive || !Item().IsFalling())
        return;
    // The share of the top speed, whichever way the piece moves: 5 of 10 gives 0.5.
    const float speed = std::abs(Item().Velocity.y) / GridView().Simulation().GetSettings().MaxVelocity;
    const float stretch = Container().Settings.GravityStretchCurve.At(speed);
    // What the piece gains in height it loses in width: a stretch of 0.1 makes it 0.9 wide and 1.1
    // high.
    ViewTransform->LocalScale = {1 - stretch, 1 + stretch, 1};
}

// The level lets it burst after a third of the time that a match takes.
void PieceGridItemView::Swell()
{
    // Explode reads this to tell a match from a blast, so it has to be set before the explosion
    // comes.
    _isSwelling = true;
    Foreground->Multiplier = swollenLight;
    Engine::ScaleTo(Owner(), Owner().LocalScale * swollen, MatchSeconds() / 3);
}

void PieceGridItemView::Explode()
{
    if (!_isSwelling)
        return ShowBlast();
    ShowEffect(EffectOf(bursts, Item().Color), Owner().WorldPosition());
    // A match time of 0.4 seconds gives 0.3 for the shrinking.
    Engine::ScaleTo(Owner(), 0, MatchSeconds() * 0.75f).Ease(Engine::Ease::InQuad);
}

// The view goes at once, so the effect shows how the piece shrinks away.
void PieceGridItemView::ShowBlast() const
{
    // The effect hangs on the transform of all items, not on this piece, so that it outlives the
    // view.
    const auto blast = Container().VfxFactory.CreateAndForget(
        EffectOf(blasts, Item().Color), Owner().WorldPosition(), *GridView().ItemsTransform);
    // There may be no effect to dress. Otherwise its particles take the picture shown right now,
    // so a cousin bursts as a cousin.
    if (blast)
        blast->Owner().FindPath("Piece")->Get<Engine::ParticleSystem>().Effect.Pictures = {
            Foreground->Picture};
}

float PieceGridItemView::MatchSeconds() const
{
    return GridView().Simulation().GetSettings().SwitcherPieceMatchShrink;
}

void PieceGridItemView::MoveToPowerUpTarget(Switcher::GridCoordinate target)
{
    const Switcher::GridCoordinate cell(Item().Position);
    // Clamping leaves only the direction. From cell (5, 3) to target (3, 3) the difference of 2
    // becomes 1, which gives 0.1 across and nothing along the other axis. A piece already on the
    // target gets no offset.
    const Engine::Vec3f away{gatheringDistance * std::clamp(cell.X - target.X, -1, 1),
                             gatheringDistance * std::clamp(cell.Y - target.Y, -1, 1), 0};
    Engine::MoveTo(Owner(), GridView().Layout().GetLocalPosition(target) + away,
                   GridView().Simulation().GetSettings().PiecesSpawnPowerUpTime)
        .Ease(Engine::Ease::InCubic);
}

void PieceGridItemView::Highlight()
{
    Engine::Object& picture = Foreground->Owner();
    Foreground->Multiplier = hitLight;
    // Sizes the picture rather than the owner, whose scale belongs to the swelling and the
    // shrinking.
    Engine::ScaleTo(picture, picture.LocalScale * hitSize, 0.1f);
    Engine::ShakePosition(picture, {trembling, trembling, 0}, tremblingSeconds, 30, 90, false);
    _highlight = Attach(EffectOf(_isCousin ? partyHighlights : highlights, Item().Color));
}

void PieceGridItemView::Kill()
{
    // Only a piece that was highlighted shows the lightning and the blast; any other goes without
    // a display.
    if (_highlight)
    {
        ShowEffect(ParticleView::LightningHitEffect, Owner().WorldPosition());
        ShowBlast();
    }
    // Handed back after the check above, which needs it, and before the view goes.
    Return(_highlight);
    GridView().Views.RemoveKeptAliveView(*this);
}

} // namespace Vorsk::Game
