/*
 * Plays the flights of a key between the pet board and the floor. Appear shows it at its lock,
 * FlyIn carries it to a cell, and GoHome makes it jump back and then has the registry destroy the
 * view. Each of them sets DisableUpdate and lifts the view; only a completed FlyIn undoes both.
 */
#include "game/views/LockObstacleKeyGridItemView.h"

#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "game/views/PetBoardFlight.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/items/LockObstacleKeyGridItem.h"
#include "switcher/petboard/ZandorItem.h"

namespace Vorsk::Game
{

using Switcher::GridCoordinate;

void LockObstacleKeyGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                             bool fromSim)
{
    GridItemView::Initialize(item, container, fromSim);
    auto& key = dynamic_cast<Switcher::LockObstacleKeyGridItem&>(item);
    _key = &key;
    Listen(key.OnPreSpawn, [this](GridCoordinate lock) { Appear(lock); });
    Listen(key.OnSpawn, [this](GridCoordinate from, GridCoordinate to, int ticks, bool hasTurned)
           { FlyIn(from, to, ticks, hasTurned); });
    Listen(key.OnFlyAway, [this] { GoHome(); });
}

void LockObstacleKeyGridItemView::Appear(GridCoordinate lock)
{
    DisableUpdate = true;
    Lift();
    PlaceOnPetBoard(*this, lock);
    Key->Play("Appear");
}

void LockObstacleKeyGridItemView::FlyIn(GridCoordinate from, GridCoordinate to, int ticks, bool hasTurned)
{
    DisableUpdate = true;
    Lift();
    // A key that turns in mid-flight goes on from where it is; placing it at its start again would
    // make it jump back.
    if (!hasTurned)
        PlaceOnPetBoard(*this, from);
    (hasTurned ? FlyOnToCell(*this, to, ticks) : FlyToCell(*this, to, ticks))
        .Ease(Engine::Ease::InQuad)
        .OnComplete(
            [this]
            {
                DisableUpdate = false;
                PutBack();
            });
}

void LockObstacleKeyGridItemView::GoHome()
{
    constexpr int jumpTicks = 24;
    constexpr float jumpHeight = 0.75f;
    constexpr float swelling = 0.3f;
    // Has to come first: a flight that ran on would, on landing, clear DisableUpdate and put the
    // view back in the middle of the jump.
    Engine::KillTweens(Owner()); // the rest of a flight here that took a turn
    DisableUpdate = true;
    Lift();
    const float seconds = SecondsOf(jumpTicks);
    Key->Play("GoHome");
    // With home at its own position, such a key jumps up and lands where it was. Home is worked
    // out once, before the jump, so the callback needs nothing from the item.
    Engine::PunchScale(*ViewTransform, {swelling, swelling, 0}, seconds, 0).Ease(Engine::Ease::InOutQuad);
    // A key that the level has placed itself belongs to no lock.
    const Engine::Vec3f home = _key->Parent
                                   ? GridView().TransformPetCoordToWorld(_key->Parent->GetCoordinate())
                                   : Owner().WorldPosition();
    // The view ends itself here, so it has to outlive the item's removal from the board until the
    // jump is over.
    Engine::JumpWorldTo(Owner(), home, jumpHeight, 1, seconds)
        .Ease(Engine::Ease::OutQuad)
        .OnComplete([this] { GridView().Views.RemoveKeptAliveView(*this); });
}

} // namespace Vorsk::Game
