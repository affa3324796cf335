/*
 * Turns the events of a colour bomb item into sounds, vibration, effects and flying sparks.
 * Initialize links each event to a handler, and the handlers share two pieces of state. The
 * spinning effect is held from one Spin to the next, or until the view is killed. Each Shoot adds
 * a spark to the list of shots, OnAnimate moves the sparks on every frame, and ClearShots gives
 * back what still flies and empties the list.
 */
#include "game/views/ColorBombGridItemView.h"

#include "core/VorskHaptics.h"
#include "engine/stage/Object.h"
#include "game/views/RippleController.h"
#include "game/views/ScreenShake.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/SwitcherInGameBoosterView.h"
#include "game/views/TileHighlighter.h"
#include "game/views/VorskParticle.h"
#include "switcher/board/CellGrid.h"
#include "switcher/items/ColorBombGridItem.h"

#include <algorithm>

namespace Vorsk::Game
{

namespace
{

using Switcher::GridCoordinate;
using Switcher::GridItemType;

// Each shot counts down from this, so near and far targets are reached after the same time.
constexpr float flightSeconds = 0.35f;
constexpr int buildUpMilliseconds = 1950;
constexpr int highlightMilliseconds = 5;

} // namespace

void ColorBombGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                       bool fromSim)
{
    PowerUpGridItemView::Initialize(item, container, fromSim);
    auto& colorBomb = dynamic_cast<Switcher::ColorBombGridItem&>(item);
    Listen(colorBomb.StartingColorBomb, [this](GridItemType partner) { Begin(partner); });
    Listen(colorBomb.TriggerSpinning, [this](bool isMerging) { Spin(isMerging); });
    // The number that comes with the event is not used: the flight lasts flightSeconds.
    Listen(colorBomb.ShootEffect, [this](Switcher::GridItem& target, float) { Shoot(target); });
    Listen(colorBomb.ClearAllShootEffects, [this] { ClearShots(); });
    Listen(colorBomb.TriggerDeathEffect,
           [this] { ShowEffect(ParticleView::ColorBombDestroyEffect, Owner().WorldPosition()); });
    Listen(colorBomb.ShakeTrigger,
           [this]
           {
               Container().ScreenShake.BigShake();
               ShowEffect(ParticleView::ColorbombColorbombBlast, Owner().WorldPosition());
           });
    Listen(colorBomb.TileHighlight, [this](GridCoordinate cell)
           { Container().Highlighter.PlayHighlightWithDelay(cell, highlightMilliseconds); });
}

const Engine::Object* ColorBombGridItemView::StreakStart() const
{
    return Container().BoosterView.ColorBombStart.Get();
}

void ColorBombGridItemView::Begin(GridItemType partner)
{
    StopEffects();
    // With any other partner the bomb stays where it is, and only the sounds start. The loop goes
    // on until ClearShots stops it.
    if (partner != GridItemType::Colorbomb)
    {
        PlaySound(Audio::AudioEvents::ColorbombLoop);
        PlaySound(Audio::AudioEvents::ColorbombStart);
        return;
    }
    Container().Haptics.MediumBuildupVibrationOverTime(buildUpMilliseconds);
    PlaySound(Audio::AudioEvents::ColorbombColorbombStart);
    DisableUpdate = true;
    const Switcher::CellGrid& grid = GridView().Grid();
    // Whole division: a board 9 wide gives column 4, its true middle, and one 8 wide also gives 4,
    // the higher of the two middle columns.
    const GridCoordinate middle(grid.Width() / 2, grid.Height() / 2);
    Engine::MoveTo(Owner(), GridView().Layout().GetLocalPosition(middle), EasingTime).Ease(EaseType);
}

void ColorBombGridItemView::Spin(bool isMerging)
{
    StopEffects();
    // The effect of an earlier Spin goes back first, as the reference to it may be overwritten
    // below.
    Return(_spinning);
    const Engine::Ref<VorskParticle> effect =
        Attach(isMerging ? ParticleView::ColorbombColorbombEffect : ParticleView::ColorbombSpinning);
    // The still picture is hidden only if there is an effect to take its place. Otherwise the bomb
    // would vanish.
    Foreground->Owner().SetActive(!effect);
    if (isMerging)
        Shadow->Owner().SetActive(false); // the effect ends by itself
    else
        _spinning = effect;
}

void ColorBombGridItemView::Shoot(const Switcher::GridItem& target)
{
    // An item without a view gets no spark, as there would be no place to fly to.
    GridItemView* view = GridView().Views.GetGridItemView(target);
    if (!view)
        return;
    // The place of the target is stored at once, so that the spark has an end even if the target's
    // view goes before the next frame.
    const Engine::Ref<VorskParticle> spark = Attach(ParticleView::ColorBombShootEffect);
    if (spark)
        _shots.push_back({spark, *view, view->Owner().WorldPosition(), flightSeconds});
}

void ColorBombGridItemView::OnAnimate()
{
    const float seconds = Clock().DeltaSeconds();
    for (Shot& shot : _shots)
    {
        if (!shot.Spark)
            continue;
        if (shot.Target)
            shot.End = shot.Target->Owner().WorldPosition();
        // As fast as it must be to arrive in time, however its target moves.
        const Engine::Vec3f place = shot.Spark->Owner().WorldPosition();
        // The share of the remaining way for this frame. With 0.35 seconds left, a frame of 0.07
        // covers a fifth. The next has 0.28 left and covers a quarter of the rest, which is the
        // same distance. The limit of 1 keeps a long last frame from overshooting.
        const float part = std::min(seconds / shot.SecondsLeft, 1.0f);
        shot.Spark->Owner().SetWorldPosition(place + (shot.End - place) * part);
        shot.SecondsLeft -= seconds;
        // Only the spark is given back here. Its entry stays in the list until ClearShots, so the
        // loop does not change the list that it walks through.
        if (shot.SecondsLeft <= 0)
        {
            Container().Haptics.LightHaptic();
            Return(shot.Spark); // the target itself lights up
        }
    }
}

void ColorBombGridItemView::ClearShots()
{
    Container().RippleController.AddColorBombRipplePoint(Switcher::ToGridCoord(Item().Position));
    PlaySound(Audio::AudioEvents::ColorbombEnd);
    StopSound(Audio::AudioEvents::ColorbombLoop);
    for (Shot& shot : _shots)
        Return(shot.Spark);
    _shots.clear();
}

void ColorBombGridItemView::Kill()
{
    // Asked before the effect is given back. A merging bomb does not store its effect in
    // _spinning, so Spin has left nothing here for it to flash about.
    if (_spinning)
        ShowEffect(ParticleView::LightningHitEffect, Owner().WorldPosition());
    Return(_spinning);
    PowerUpGridItemView::Kill();
}

} // namespace Vorsk::Game
