/*
 * Animates items that roll over the pet board. The base class handles what they share: moving on,
 * being healed, being trapped and catching the pet. The barrel and the snowball supply their own
 * spawning and their fall into the match-3 board, and each connects the signal with which its item
 * catches the pet. Their Initialize calls that of the base class first, which sets the item that
 * OnHeal reads.
 */
#include "game/petviews/RollingPetItemView.h"

#include "core/Random.h"
#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "engine/stage/motion/Skeleton.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/PetViewUserInterface.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/VorskParticle.h"
#include "switcher/petboard/RollingPetItem.h"
#include "switcher/simulation/SwitcherSimulation.h"

namespace Vorsk::Game
{

namespace
{

using Audio::AudioEvents;
using Switcher::GridCoordinate;

constexpr float rollSeconds = 0.35f;
constexpr int ordersBeforePet = 30;
// How far the pet's order lies below that of its catcher: at 60, a pet without an offset gets 55.
constexpr int ordersOfPetBehind = 5;

} // namespace

void RollingPetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    PetItemView::Initialize(item, container);
    _rolling = &dynamic_cast<Switcher::RollingPetItem&>(item);
    Follow(*_rolling);
    Listen(_rolling->OnHeal, [this](int amount) { OnHeal(amount); });
    // OnSpawn, OnTrap and OnFallIntoSwitcher are virtual, so these listeners reach the versions of
    // the derived class.
    Listen(_rolling->OnSpawn, [this](float duration) { OnSpawn(duration); });
    Listen(_rolling->OnMove, [this](GridCoordinate cell) { OnMove(cell); });
    Listen(_rolling->OnTrap, [this](GridCoordinate cell) { OnTrap(cell); });
    Listen(_rolling->OnFallIntoSwitcher,
           [this](GridCoordinate target, int ticks) { OnFallIntoSwitcher(target, ticks); });
}

void RollingPetItemView::OnMove(GridCoordinate cell)
{
    Unstack();
    PlayThen("Rotation", "Idle");
    // Added to the current order, so each signal has to stand for a move of one row; a repeated
    // one would lift the item too far forward.
    SetSortOrder(SortOrder() + PetBoardView::OrdersPerRow);
    // Set at once, while the item itself takes 0.35 seconds to get there.
    SetRestingPlace(PlaceOf(cell));
    Engine::MoveTo(Owner(), PlaceOf(cell), rollSeconds).Ease(Engine::Ease::OutQuad);
}

// Whatever falls off it later comes down here.
void RollingPetItemView::OnTrap(GridCoordinate cell)
{
    // Stops a roll where it is, unlike Catch, which brings it to its end.
    Engine::KillTweens(Owner());
    SetRestingPlace(PlaceOf(cell));
}

void RollingPetItemView::Catch(const Switcher::ZandorItem& pet, GridCoordinate cell, bool hasRolled)
{
    FeelHit();
    // An item that the pet ran into keeps its order; only one that rolled there moves up by 30.
    if (hasRolled)
        SetSortOrder(SortOrder() + ordersBeforePet);
    Engine::FinishTweens(Owner());
    Engine::FinishTweens(*ViewTransform); // turns in a hurry don't wait until it has landed
    // Set outright, so that the item is in the cell even if no tween was leading there. The pet is
    // pulled up only after this.
    Owner().LocalPosition = PlaceOf(cell);
    SetRestingPlace(PlaceOf(cell));
    ShowHold();
    // The board may have no view for this pet; then the item just takes its place.
    if (PetItemView* view = Board().GetPetItemView(pet))
    {
        PullUp(*view);
        // The pet's own offset is taken off, so that it doesn't lift the pet in front of what
        // holds it.
        view->SetSortOrder(SortOrder() - ordersOfPetBehind - view->SortOrderOffset);
    }
}

void RollingPetItemView::ShowHold()
{
    ShowEffect(ParticleView::SmokePuffHit);
}

// Another one of its kind has rolled into it.
void RollingPetItemView::OnHeal(int amount)
{
    // Without a gain in health only the hold is shown again, with its puff.
    if (amount > 0)
    {
        FeelHit();
        UserInterface->ShowProgress(_rolling->Health, _rolling->MaxHealth);
        ShowEffect(ParticleView::PetMushroomHit);
        BounceFromHit();
    }
    ShowHold();
}

// --- Smoke barrel

void SmokeBarrelPetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    RollingPetItemView::Initialize(item, container);
    Listen(dynamic_cast<Switcher::SmokeBarrelPetItem&>(item).OnSmokePet,
           [this](Switcher::ZandorItem& pet, GridCoordinate cell, bool hasRolled)
           { Catch(pet, cell, hasRolled); });
}

// The given duration isn't used: the blow is felt when the landing animation completes, however
// long that takes.
void SmokeBarrelPetItemView::OnSpawn(float)
{
    const auto landing = Figure->Play("Landning", false);
    Keep(landing->Completed.Connect([this] { FeelHit(); }));
    Figure->Queue("Idle", true);
}

// It stays shut.
void SmokeBarrelPetItemView::ShowHold()
{
    const auto shut = Figure->Play("LockInPet", false);
    // Jumps to the end of the animation, so the barrel is closed at once and doesn't shut a second
    // time.
    shut->Time = shut->Duration;
    RollingPetItemView::ShowHold();
}

void SmokeBarrelPetItemView::OnTrap(GridCoordinate cell)
{
    constexpr int maximalLean = 30; // degrees
    constexpr float seconds = 0.35f;
    constexpr int vibrato = 5;
    constexpr float elasticity = 0.5f;
    Figure->Play("LockInPet", false);
    RollingPetItemView::OnTrap(cell);
    // An index below 60, less 30, leans it between -30 and 29 degrees, to either side.
    const int lean = Core::PickIndex(Container().Random, 2 * maximalLean) - maximalLean;
    // The rotation is put back when the tween is killed, so that no tilt remains if it is cut
    // short.
    Engine::PunchRotation(*ViewTransform, {0, 0, static_cast<float>(lean)}, seconds, vibrato, elasticity)
        .OnKill([this] { ViewTransform->LocalRotation = {}; });
}

void SmokeBarrelPetItemView::OnFallIntoSwitcher(GridCoordinate target, int ticks)
{
    Unstack();
    Figure->Play("Rotation", true);
    Lift();
    Engine::MoveTo(Owner(), Board().PlaceOfBoardCell(target), SecondsOf(ticks))
        .Ease(Engine::Ease::InQuad)
        .OnComplete(
            [this]
            {
                FeelHit();
                ShowDebris(ParticleViewOf(KillEffect));
                // Comes last, since the blow and the debris still need this view.
                Remove();
            });
}

// --- Snowball

void SnowballPetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    RollingPetItemView::Initialize(item, container);
    Listen(dynamic_cast<Switcher::SnowballPetItem&>(item).OnIcePet,
           [this](Switcher::ZandorItem& pet, GridCoordinate cell, bool hasRolled)
           {
               PlaySound(AudioEvents::ObstacleSnowBallFreeze);
               Catch(pet, cell, hasRolled);
               // Only the skeleton is switched off; the view stays and keeps hold of the pet.
               Figure->SetEnabled(false);
           });
}

void SnowballPetItemView::OnSpawn(float duration)
{
    constexpr float height = 3;
    constexpr float squash = -0.1f;
    constexpr float squashSeconds = 0.2f;
    PlayThen("Landning", "Idle");
    // Read before the ball is raised, since this is where the fall has to end.
    const Engine::Vec3f place = ViewTransform->LocalPosition;
    ViewTransform->LocalPosition.y += height;
    Engine::MoveTo(*ViewTransform, place, duration)
        .Ease(Engine::Ease::InQuad)
        .OnComplete(
            [this]
            {
                // Restores the plain scale, so that a squash that is cut short doesn't leave the
                // ball deformed.
                const auto recover = [this] { ViewTransform->LocalScale = {1, 1, 1}; };
                Engine::PunchScale(*ViewTransform, {squash, 0, 0}, squashSeconds).OnKill(recover);
                FeelHit();
                PlaySound(AudioEvents::ObstacleSnowBall);
                ShowEffect(ParticleView::SnowBallSpawn, Owner().WorldPosition());
            });
}

void SnowballPetItemView::OnTrap(GridCoordinate cell)
{
    PlaySound(AudioEvents::ObstacleSnowBallFreeze);
    RollingPetItemView::OnTrap(cell);
}

// One hop; each ends with a block of ice.
void SnowballPetItemView::OnFallIntoSwitcher(GridCoordinate target, int ticks)
{
    constexpr float growth = 0.15f;
    constexpr float secondsAwake = 0.1f;
    // Asked for anew with each hop, as one request covers just 0.1 seconds.
    Container().GridView.Simulation().PreventIdleState(secondsAwake);
    Lift();
    Figure->Play("Rotation", false);
    const float seconds = SecondsOf(ticks);
    // Remembered so that the second half returns to exactly this size. In a hop of 0.4 seconds, a
    // scale of 1 grows to 1.15 in 0.2 seconds and shrinks back in the other 0.2.
    const Engine::Vec3f size = Owner().LocalScale;
    Engine::Sequence(Owner())
        .Then(Engine::ScaleTo(Owner(), size + Engine::Vec3f{growth, growth, growth}, seconds / 2))
        .Then(Engine::ScaleTo(Owner(), size, seconds / 2))
        .Play();
    // Runs alongside the sequence and as long as both its halves, so the ball has its old size
    // again on landing.
    Engine::MoveTo(Owner(), Board().PlaceOfBoardCell(target), seconds)
        .OnComplete(
            [this, target]
            {
                // Unlike the barrel, the ball isn't removed here, since another hop may follow.
                FeelHit();
                PlaySound(AudioEvents::ObstacleSnowBall);
                // One of two looks, chosen at random, shown at the cell of the match-3 board
                // rather than at the ball.
                ShowEffect(Core::PickIndex(Container().Random, 2) == 0
                               ? ParticleView::IceBlockerCreated
                               : ParticleView::IceBlockerCreatedAlternateVersion,
                           Container().GridView.Layout().GetWorldPosition(target));
            });
}

} // namespace Vorsk::Game
