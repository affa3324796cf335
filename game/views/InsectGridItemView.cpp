/*
 * Moves the views of butterflies and ladybugs when they fly in, settle and leave. During a flight
 * DisableUpdate keeps the host from writing the view's place, and the view is lifted above the
 * board; Settle gives both back and lets the wings finish their flap. FlyAway either hands the
 * visual to the collector or, with a pet on the board, sends the view out past a side. The two
 * kinds differ in which events of their item start these steps.
 */
#include "game/views/InsectGridItemView.h"

#include "core/Random.h"
#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "game/views/PetBoardFlight.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/CellGrid.h"
#include "switcher/items/ButterflyGridItem.h"
#include "switcher/items/LadybugGridItem.h"

namespace Vorsk::Game
{

using Switcher::GridCoordinate;

void InsectGridItemView::TakeOff()
{
    DisableUpdate = true;
    Lift();
    Wings->Play();
}

void InsectGridItemView::Settle()
{
    PutBack();
    DisableUpdate = false;
    Start(FoldWingsAsync());
}

// The flap that is on ends first.
Engine::Task<> InsectGridItemView::FoldWingsAsync()
{
    // With a clip of 0.5 seconds that stands at 0.2, this waits another 0.3.
    co_await Clock().DelayAsync(Engine::FrameClock::Seconds(Wings->Length() - Wings->Time()));
    if (DisableUpdate) // it has flown up again
        co_return;
    // Back to the first frame before stopping, so that the wings rest in their starting pose.
    Wings->SetTime(0);
    Wings->Stop();
}

void InsectGridItemView::FlyIn(GridCoordinate from, GridCoordinate to, int ticks)
{
    // The view must be free of the host before it is placed. Otherwise the next frame would put it
    // back at its item's cell.
    TakeOff();
    PlaceOnPetBoard(*this, from);
    FlyToCell(*this, to, ticks).OnComplete([this] { Settle(); });
}

void InsectGridItemView::FlyAway()
{
    PlaySound(Audio::AudioEvents::BlockerButterfly);
    ShowEffect(ParticleView::GenericPositiveFeedbackEffect, Owner().WorldPosition());
    if (GridView().IsZandor())
        return FlyOffBoard();
    // The collector is given the visual while the view still stands; only then is the view given
    // up.
    _collector->SpawnItemToBeCollected(Item(), *ViewTransform);
    GridView().Views.RemoveKeptAliveView(*this);
}

// Past the nearer side.
void InsectGridItemView::FlyOffBoard()
{
    constexpr float shortestFlight = 0.6f; // seconds
    constexpr float longestFlight = 1.2f;
    Core::RandomSource& random = Container().Random;

    TakeOff();
    const int width = GridView().Grid().Width();
    // On a board 9 wide the half is 4. From column 5 the end at 10 is five cells away and the one
    // at -1 six, so it leaves to the right; from column 4 it is the other way round.
    const bool isOnRight = Item().Position.x > static_cast<float>(width / 2);
    const Engine::Vec3f end = GridView().Layout().GetLocalPosition(
        Engine::Vec2f{static_cast<float>(isOnRight ? width + 1 : -1),
                      Item().Position.y + 2 + static_cast<float>(Core::PickIndex(random, 3))});
    // A sample of 0.5 gives 0.9 seconds. The distance plays no part, so speeds differ.
    const float seconds =
        shortestFlight + (longestFlight - shortestFlight) * static_cast<float>(random.Sample());
    // An earlier movement of the same object would pull it towards another end.
    Engine::KillTweens(Owner());
    // The view has to stay until the flight is over, so its removal waits for the end of the
    // tween.
    Engine::MoveTo(Owner(), end, seconds)
        .Ease(Engine::Ease::InSine)
        .OnComplete([this] { GridView().Views.RemoveKeptAliveView(*this); });
}

void ButterflyGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                       bool fromSim)
{
    InsectGridItemView::Initialize(item, container, fromSim);
    auto& butterfly = dynamic_cast<Switcher::ButterflyGridItem&>(item);
    Listen(butterfly.OnHit,
           [this]
           {
               // There is no health to look at: any hit sends it away.
               FeelHit();
               FlyAway();
           });
    Listen(butterfly.OnSpawn,
           [this](GridCoordinate from, GridCoordinate to, int ticks) { FlyIn(from, to, ticks); });
}

void LadybugGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                     bool fromSim)
{
    InsectGridItemView::Initialize(item, container, fromSim);
    auto& ladybug = dynamic_cast<Switcher::LadybugGridItem&>(item);
    // One that starts with less than 2 health has been hit already. It is shown open, and a later
    // hit doesn't play the opening sound.
    _isHit = ladybug.Health < 2;
    ShowOpen(_isHit);
    Listen(ladybug.OnHit, [this] { OnHit(); });
    Listen(ladybug.OnRemove, [this] { FlyAway(); });
    Listen(ladybug.OnSpawn,
           [this](GridCoordinate from, GridCoordinate to, int ticks) { FlyIn(from, to, ticks); });
}

void LadybugGridItemView::ShowOpen(bool isOpen) const
{
    Open->SetActive(isOpen);
    Closed->SetActive(!isOpen);
}

void LadybugGridItemView::TakeOff()
{
    ShowOpen(true);
    InsectGridItemView::TakeOff();
}

void LadybugGridItemView::Settle()
{
    InsectGridItemView::Settle();
    // The flight has opened it in any case. One that was never hit closes again, one that was hit
    // stays open.
    ShowOpen(_isHit);
}

void LadybugGridItemView::OnHit()
{
    FeelHit();
    // Tested before the flag is set, so the sound comes with the first hit only.
    if (!_isHit)
        PlaySound(Audio::AudioEvents::BlockerGeneric);
    _isHit = true;
    ShowOpen(true);
    if (!IsOnBoard()) // it has found no item to settle on
        FlyAway();
}

} // namespace Vorsk::Game
