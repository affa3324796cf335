/*
 * Shows stones and walnuts that are thrown to a cell. During the flight the item's own picture is
 * hidden and a pooled effect, attached to the view, is seen in its place. TakeOff and Land belong
 * together: the first stops the interpolated placing so that tweens can move the view, the second
 * allows it again and gives the effect back. Both kinds listen to their item's spawn event, which
 * starts FlyIn; the landing hangs on the completion of its tween.
 */
#include "game/views/ThrownGridItemView.h"

#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "game/views/PetBoardFlight.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/VfxFactory.h"
#include "game/views/VorskParticle.h"
#include "switcher/board/CellGrid.h"
#include "switcher/items/StoneGridItem.h"
#include "switcher/items/WalnutGridItem.h"

namespace Vorsk::Game
{

using Switcher::GridCoordinate;

void ThrownGridItemView::TakeOff(ParticleView look, float lean, int ticks)
{
    DisableUpdate = true;
    ViewTransform->SetActive(false);
    if (_flying) // it turns to another cell
        return;
    _flying = Container().VfxFactory.CreateAndForget(look, Owner().WorldPosition(), Owner(), {0, 0, lean});
    // A leaning effect rights itself during the flight.
    if (_flying && lean != 0)
        Engine::RotateTo(_flying->Owner(), {}, SecondsOf(ticks));
}

void ThrownGridItemView::Land(ParticleView effect)
{
    DisableUpdate = false;
    ViewTransform->SetActive(true);
    if (_flying)
    {
        // The tween that rights the effect may still run, and must not go with it into the pool.
        Engine::KillTweens(_flying->Owner());
        Container().VfxFactory.ReturnParticleSystem(*_flying);
        _flying = {};
    }
    ShowEffect(effect, Owner().WorldPosition());
}

// --- Stone

void StoneGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                   bool fromSim)
{
    ThrownGridItemView::Initialize(item, container, fromSim);
    // A stone that is not on the board yet stays hidden until FlyIn shows it or its effect.
    ViewTransform->SetActive(IsOnBoard());
    auto& stone = dynamic_cast<Switcher::StoneGridItem&>(item);
    Listen(stone.OnSpawn, [this](GridCoordinate from, GridCoordinate to, int ticks,
                                 Switcher::PetItemType thrower) { FlyIn(from, to, ticks, thrower); });
    Listen(stone.OnAbsoluteKill, [this] { GridView().Views.RemoveKeptAliveView(*this); });
}

void StoneGridItemView::FlyIn(GridCoordinate from, GridCoordinate to, int ticks,
                              Switcher::PetItemType thrower)
{
    constexpr float leaning = 35;
    constexpr float jumpHeight = 1.5f;
    const bool fromLeft = from.X < to.X;
    // One tick less than the flight, so that the stone is upright shortly before it lands: with 10
    // ticks it turns for 9.
    const auto leave = [this, lean = fromLeft ? leaning : -leaning, ticks]
    { TakeOff(ParticleView::RockProjectileEffect, lean, ticks - 1); };
    const auto land = [this]
    {
        PlaySound(Audio::AudioEvents::ObstacleStoneThrow);
        Land(ParticleView::RockProjectileLandEffect);
        PutBack(); // when the effect has gone back to its pool, unchanged
    };

    // Undone by PutBack in the landing, so each flight must end there.
    Lift();
    PlaceOnPetBoard(*this, from);
    // A mole's stone is in the air at once, as an effect with a shadow. For other throwers the
    // stone itself is shown first, and the throw is handed the take-off to call, which hides it.
    if (thrower == Switcher::PetItemType::Mole)
    {
        leave();
        CastShadow(fromLeft, ticks - 1);
        JumpToCell(*this, to, jumpHeight, ticks).OnComplete(land);
        return;
    }
    ViewTransform->SetActive(true);
    ThrowToCell(*this, to, leave).OnComplete(land);
}

void StoneGridItemView::CastShadow(bool fromLeft, int ticks) const
{
    const Engine::Vec2f farthest{fromLeft ? 0.45f : -0.45f, -0.85f};
    Engine::Object& shadow = *FlyingShadow;
    shadow.SetActive(true);
    Engine::Tweens::Of(shadow)
        .Add(shadow, SecondsOf(ticks),
             [&shadow, farthest](float progress)
             {
                 // A parabola: 0 at both ends and 1 halfway, with 0.75 at a quarter of the way.
                 // Size and distance of the shadow both follow it, so it is largest and farthest
                 // at the top of the jump. The progress must stay linear, or the top would not
                 // fall in the middle.
                 const float height = 4 * progress * (1 - progress);
                 shadow.LocalScale = {height, height, 1};
                 shadow.LocalPosition = {farthest.x * height, farthest.y * height, 0};
             })
        .Ease(Engine::Ease::Linear)
        .OnComplete([&shadow] { shadow.SetActive(false); });
}

// --- Walnut

void WalnutGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                    bool fromSim)
{
    ThrownGridItemView::Initialize(item, container, fromSim);
    auto& walnut = dynamic_cast<Switcher::WalnutGridItem&>(item);
    Listen(walnut.OnPreSpawn, [this] { ViewTransform->SetActive(false); });
    Listen(walnut.OnSpawn, [this](GridCoordinate from, GridCoordinate to, int ticks, bool hasTurned)
           { FlyIn(from, to, ticks, hasTurned); });
}

void WalnutGridItemView::FlyIn(GridCoordinate from, GridCoordinate to, int ticks, bool hasTurned)
{
    // A walnut may also fly to a place outside the grid. It does not land there: its view is
    // removed on arrival.
    const bool hasPlace = GridView().Grid().IsInsideGrid(to);
    // A walnut that turns goes on from where it is, so it is not placed at its start again. Its
    // old flight ends first, or two tweens would pull at one object.
    if (hasTurned)
        Engine::KillTweens(Owner());
    else
        PlaceOnPetBoard(*this, from);
    // On a turn this keeps the effect that is already flying.
    TakeOff(ParticleView::WalnutProjectileEffect);
    (hasTurned && hasPlace ? FlyOnToCell(*this, to, ticks) : FlyToCell(*this, to, ticks))
        .Ease(Engine::Ease::InQuad)
        .OnComplete(
            [this, hasPlace]
            {
                if (hasPlace)
                    Land(ParticleView::WalnutLandEffect);
                else
                    GridView().Views.RemoveKeptAliveView(*this);
            });
}

} // namespace Vorsk::Game
