/*
 * Shows what a bomb does on the board when the simulation announces it: effects, sound, haptics,
 * shakes, ripples and lit cells. Initialize ties each event of the bomb to its reaction. A single
 * bomb bursts in Explode and sends its wave from the cell that TileExplosionView names; a double
 * one first swells in BuildUp, and its wave goes out with BombExplode.
 */
#include "game/views/BombGridItemView.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Object.h"
#include "game/views/RippleController.h"
#include "game/views/ScreenShake.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/SwitcherInGameBoosterView.h"
#include "game/views/TileHighlighter.h"
#include "switcher/items/BombExplosionPatterns.h"
#include "switcher/items/BombGridItem.h"
#include "switcher/items/PetSpace.h"

namespace Vorsk::Game
{

namespace
{

using Switcher::GridCoordinate;

// By the index of the ring, the innermost entry of the pattern first.
constexpr int ringMilliseconds[] = {5, 125, 200};
constexpr int bigWaveDelay = 75;

// The count may be 3 at most, as ringMilliseconds has no more entries. A double bomb, with a delay
// of 75, lights its rings after 80, 200 and 275 milliseconds.
void HighlightRings(TileHighlighter& highlighter, GridCoordinate cell, int count, int delay)
{
    for (int ring = 0; ring < count; ++ring)
        for (const GridCoordinate offset : Switcher::BombExplosionPatterns::Rings[ring])
            highlighter.PlayHighlightWithDelay(cell + offset, delay + ringMilliseconds[ring]);
}

} // namespace

void BombGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                  bool fromSim)
{
    PowerUpGridItemView::Initialize(item, container, fromSim);
    // A cast to a reference throws std::bad_cast when the item is no bomb.
    auto& bomb = dynamic_cast<Switcher::BombGridItem&>(item);
    // Two bombs have shown their blast by now, and their view goes before the wave is announced.
    Listen(bomb.BombExplode,
           [this](bool isBig) { isBig ? SendShockWave(GridCoordinate(Item().Position), true) : Explode(); });
    Listen(bomb.TileExplosionView,
           [this](bool isBig, GridCoordinate cell)
           {
               if (!isBig)
                   SendShockWave(cell, false);
           });
    Listen(bomb.BombExplodePet, [this](GridCoordinate cell) { ExplodeOnPetBoard(cell); });
    Listen(bomb.HideItem,
           [this]
           {
               StopEffects();
               ViewTransform->SetActive(false);
           });
    Listen(bomb.BigBombAnimation, [this] { BuildUp(); });
    Listen(bomb.BigBombShakeTrigger, [this] { Container().ScreenShake.BigShake(); });
    Listen(bomb.OnPetSpawn, [this](GridCoordinate from, GridCoordinate to, int, Switcher::PetItemType)
           { FlyFromPetBoard(from, to); });
}

const Engine::Object* BombGridItemView::StreakStart() const
{
    return Container().BoosterView.BombStart.Get();
}

void BombGridItemView::Explode()
{
    Container().Haptics.HeavyHaptic();
    StopEffects();
    ShowPicture(false);
    ShowEffect(IsOneOfMany() ? ParticleView::BombSmall : ParticleView::BombEffect, Owner().WorldPosition());
}

bool BombGridItemView::IsOneOfMany() const
{
    return Item().IsStateSet(Switcher::GridItemState::TargetedByColorBomb);
}

// In the middle of the column that is hit.
void BombGridItemView::ExplodeOnPetBoard(GridCoordinate cell) const
{
    Container().Haptics.HeavyHaptic();
    // The hit is given in cells of the pet board, but the grid view transforms those of the
    // match-3 board.
    const GridCoordinate middle = Switcher::ConvertToSwitcherSpaceAbsolute({cell.X, 1});
    ShowEffect(ParticleView::BombEffect, GridView().TransformSwitcherCoordToWorld(middle));
}

void BombGridItemView::BuildUp()
{
    StopEffects();
    ShowPicture(false);
    ShowEffect(ParticleView::BombBombEffect, Owner().WorldPosition());
    Container().Audio.PlayEvent(Audio::AudioEvents::BombBombStart);
    Container().Haptics.MediumHaptic();
    // Both delays count from here, so the haptic follows 680 after the shake.
    Start(CallLaterAsync(820, [this] { Container().ScreenShake.SmallShake(); }));
    Start(CallLaterAsync(1500, [this] { Container().Haptics.HeavyHaptic(); }));
}

void BombGridItemView::SendShockWave(GridCoordinate cell, bool isBig) const
{
    Container().Audio.PlayEvent(Audio::AudioEvents::BombStart);
    Container().Highlighter.PlayHighlight(cell);
    if (isBig)
    {
        // No shake here: for a double bomb BigBombShakeTrigger brings it at its own moment.
        Container().RippleController.AddBombBombRipplePoint(cell);
        HighlightRings(Container().Highlighter, cell, 3, bigWaveDelay);
    }
    else
    {
        Container().RippleController.AddBombRipplePoint(cell);
        Container().ScreenShake.Shake();
        // The bomb's own cell has been lit above in either case; the two rings are left out for a
        // bomb that bursts among many.
        if (!IsOneOfMany())
            HighlightRings(Container().Highlighter, cell, 2, 0);
    }
}

} // namespace Vorsk::Game
