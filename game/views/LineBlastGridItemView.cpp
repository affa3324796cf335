/*
 * Turns the events of a line blast item into effects, sounds and rockets. StartBlast announces the
 * blast, SpawnBlast records an entry for each ray, PlaceBlasts moves the rockets between ticks and
 * DestroyBlast ends one by its index. That index is a position in _blasts, so entries are emptied
 * but not taken out. Together with a bomb, JoinBomb shows Combined, which stays until the first
 * ray is spawned.
 */
#include "game/views/LineBlastGridItemView.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "game/views/LineblastParticle.h"
#include "game/views/RippleController.h"
#include "game/views/ScreenShake.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/SwitcherInGameBoosterView.h"
#include "game/views/TileHighlighter.h"
#include "game/views/VfxFactory.h"
#include "switcher/items/LineBlastGridItem.h"

#include <iterator>

namespace Vorsk::Game
{

namespace
{

using Switcher::GridCoordinate;
using Switcher::LineBlastType;

constexpr float joiningSeconds = 0.45f;
constexpr int triggerMilliseconds = 500;
constexpr float burstingScale = 1.3f; // until the rockets leave
constexpr float burstingSeconds = 0.06f;
constexpr float petBoardOffset = 0.2f;

} // namespace

void LineBlastGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                       bool fromSim)
{
    PowerUpGridItemView::Initialize(item, container, fromSim);
    _lineBlast = &dynamic_cast<Switcher::LineBlastGridItem&>(item);
    Listen(_lineBlast->StartLineBlast, [this](bool withBomb) { StartBlast(withBomb); });
    // This signal wants an answer, the index by which DestroySingleBlast later names the ray. If
    // SpawnBlast does not get to return one, the answer stays -1, which DestroyBlast ignores.
    Keep(_lineBlast->SpawnLineBlasts.Connect(
        [this](Engine::Vec2f start, Switcher::DirectionBlast& ray)
        {
            int index = -1;
            Engine::Guard([&] { index = SpawnBlast(start, ray); });
            return index;
        }));
    Listen(_lineBlast->DestroySingleBlast, [this](int index, bool hit) { DestroyBlast(index, hit); });
    Listen(_lineBlast->SpawnLineBlastLineBlast,
           [this] { ShowEffect(ParticleView::LineBlastLineBlastEffect, Owner().WorldPosition()); });
    Listen(_lineBlast->SpawnLineBlastBomb, [this] { JoinBomb(); });
    Listen(_lineBlast->SpawnLineBlastBombSpawnEffect,
           [this](int isHorizontal, bool)
           {
               ShowEffect(isHorizontal != 0 ? ParticleView::BombLineBlastHorizontal
                                            : ParticleView::BombLineBlastVertical,
                          Owner().WorldPosition());
           });
    Listen(_lineBlast->TriggerSmallShake, [this] { Container().ScreenShake.SmallShake(); });
    Listen(_lineBlast->TravelHaptic, [this] { Container().Haptics.LightHaptic(); });
    Listen(_lineBlast->InvokeTileHiqhlight,
           [this](GridCoordinate cell, bool isVertical, float) { LightUp(cell, isVertical); });
    Listen(_lineBlast->AttachViewToInGameBooster,
           [this](LineBlastType) { Container().BoosterView.LaunchRocket(Container()); });
    Listen(_lineBlast->OnPetSpawn, [this](GridCoordinate from, GridCoordinate to, int, Switcher::PetItemType)
           { FlyFromPetBoard(from, to); });
}

const Engine::Object* LineBlastGridItemView::StreakStart() const
{
    return Container().BoosterView.LineBlastStart.Get();
}

PowerUpGridItemView::Effects LineBlastGridItemView::OwnEffects() const
{
    return Item().Type == Switcher::GridItemType::LineblastHorizontal
               ? Effects{ParticleView::LineBlastHorizontalCreate, ParticleView::LineBlastHorizonHighlight}
               : Effects{ParticleView::LineBlastVerticalCreate, ParticleView::LineBlastVerticalHighlight};
}

void LineBlastGridItemView::PlaceBlasts(float alpha) const
{
    // Blends the last two positions of the simulation: with alpha 0.25, a ray that went from y 3
    // to y 4 is drawn at 3.25. Entries without a rocket are unseen, already ended, or had no
    // effect to show.
    for (const Blast& blast : _blasts)
        if (blast.Rocket)
            blast.Rocket->Owner().LocalPosition = GridView().Layout().GetLocalPosition(
                blast.Ray->Position * alpha + blast.Ray->PreviousPosition * (1 - alpha));
}

void LineBlastGridItemView::StartBlast(bool withBomb)
{
    StopEffects();
    if (withBomb)
    {
        Container().Haptics.HeavyHaptic();
        Container().Audio.PlayEvent(Audio::AudioEvents::LineblastBombStart);
        Engine::ScaleTo(*Combined, burstingScale, burstingSeconds);
    }
    else
        Container().Audio.PlayEvent(_lineBlast->InGameType == LineBlastType::Horizontal
                                        ? Audio::AudioEvents::LineblastHorizontalStart
                                        : Audio::AudioEvents::LineblastStart);
}

// Called once for each ray. The item's own picture and Combined are hidden here, since from now on
// the rockets stand for it.
int LineBlastGridItemView::SpawnBlast(Engine::Vec2f start, const Switcher::DirectionBlast& ray)
{
    Container().Haptics.MediumHaptic();
    StopEffects();
    ShowPicture(false);
    Combined->SetActive(false);
    // One that a missile has carried to the pet board has no place of its own.
    if (_blasts.empty() && !_lineBlast->ShowInGameBooster && _lineBlast->InGameType != LineBlastType::Big)
        ShowEffect(ParticleView::LineBlastStart, GridView().TransformSwitcherCoordToWorld(start));
    // An unseen ray gets an entry too, with an empty rocket, so that the indices still match.
    // IsSeen has to run before the entry is added, because it takes an empty _blasts as the sign
    // of the first ray.
    _blasts.push_back({&ray, IsSeen(start, ray) ? MakeRocket(start, ray) : Engine::Ref<VorskParticle>()});
    return static_cast<int>(_blasts.size()) - 1;
}

// A booster flies in from the edge of the board, so that only one of its rays crosses it. Of a column's two
// rays, which go the same way, the pet board ends the second one.
bool LineBlastGridItemView::IsSeen(Engine::Vec2f start, const Switcher::DirectionBlast& ray) const
{
    if (!_lineBlast->ShowInGameBooster)
        return true;
    // For a column, the first ray is seen where IsZandor is false and the second where it is true.
    // For a row, the ray that flies inwards is seen: from x -1 the one with direction x 1, and
    // from a start right of the board the one with direction x -1.
    return ray.IsVertical() ? _blasts.empty() != GridView().IsZandor()
                            : (start.x < 0) == (ray.GetDirection().x > 0);
}

Engine::Ref<VorskParticle> LineBlastGridItemView::MakeRocket(Engine::Vec2f start,
                                                             const Switcher::DirectionBlast& ray) const
{
    // Big is asked first, so it wins over the booster's effect.
    Engine::Ref<VorskParticle> effect = Container().VfxFactory.CreateParticleSystem(
        _lineBlast->InGameType == LineBlastType::Big ? ParticleView::BigLineBlast
        : _lineBlast->ShowInGameBooster              ? ParticleView::InGameVerticalBoosterEmptry
                                                     : ParticleView::LineBlastEffect);
    if (!effect)
        return effect;
    auto& rocket = dynamic_cast<LineblastParticle&>(*effect);
    Engine::Object& object = rocket.Owner();
    // The rocket becomes a sibling of this view, not its child. PlaceBlasts writes board positions
    // into LocalPosition, and these hold only in the parent's space.
    object.SetParent(*Owner().Parent(), Engine::Keep::Local);
    object.LocalPosition = GridView().Layout().GetLocalPosition(start);
    object.LocalScale = Owner().LocalScale;
    // Where IsZandor holds, the way on the screen is the reverse of the ray's direction.
    rocket.PointTo(GridView().IsZandor() ? ray.GetDirection() * -1 : ray.GetDirection());
    // Things on the pet board stand higher in their rows.
    rocket.Body->LocalPosition.y = GridView().IsZandor() && start.y < 0 ? petBoardOffset : 0;
    return effect;
}

// Does nothing for an index out of range, an unseen ray or a rocket that has ended already, so
// Kill can call it for all entries.
void LineBlastGridItemView::DestroyBlast(int index, bool hit)
{
    if (index < 0 || index >= std::ssize(_blasts))
        return;
    Engine::Ref<VorskParticle>& rocket = _blasts[static_cast<std::size_t>(index)].Rocket;
    if (!rocket)
        return;
    // Comes before the return of the particle, as the place of the impact is read from the rocket.
    if (hit)
        ShowEffect(ParticleView::PetLineblastImpact, rocket->Owner().WorldPosition());
    Container().VfxFactory.ReturnParticleSystem(*rocket);
    // Without this, PlaceBlasts would go on moving a particle that has been given back, and Kill
    // would return it a second time.
    rocket = {};
}

void LineBlastGridItemView::Kill()
{
    // Rockets are not children of this view, so those still in flight have to be returned one by
    // one.
    for (int index = 0; index < std::ssize(_blasts); ++index)
        DestroyBlast(index, false);
    PowerUpGridItemView::Kill();
}

void LineBlastGridItemView::JoinBomb()
{
    StopEffects();
    ShowPicture(false);
    Combined->SetActive(true);
    Combined->LocalScale = {0.5f, 0.5f, 1};
    Engine::ScaleTo(*Combined, 1, joiningSeconds).Ease(Engine::Ease::OutBack);
    // Comes 50 ms after the growth of 0.45 seconds has ended. The position is read when the effect
    // fires, not now.
    Start(CallLaterAsync(triggerMilliseconds, [this]
                         { ShowEffect(ParticleView::BombLineBlastTrigger, Owner().WorldPosition()); }));
}

// The items beside its path make way.
void LineBlastGridItemView::LightUp(GridCoordinate cell, bool isVertical) const
{
    // The ripple goes across the path: a vertical ray pushes its neighbours sideways, a horizontal
    // one up and down.
    Container().RippleController.AddSingleTileRipplePoint(cell, isVertical ? RippleType::HorizontalOnly
                                                                           : RippleType::VerticalOnly);
    Container().Highlighter.PlayHighlight(cell);
}

} // namespace Vorsk::Game
