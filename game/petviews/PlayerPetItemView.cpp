/*
 * Turns the signals of the pet's simulation item into animator triggers, steps within the cell,
 * overlays, sounds and effects. Construct stores the factory that ChoosePet uses, so it has to run
 * before Initialize, which picks the pet, reads its settings and connects the listeners. From then
 * on SetVisualState is the hub: it places the pet in its cell, sends the trigger and, for a walk,
 * selects the move whose speed curve OnUpdate plays frame by frame. Fleeing runs beside that as a
 * coroutine.
 */
#include "game/petviews/PlayerPetItemView.h"

#include "economy/WorldToGameContext.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "game/petviews/PetBoardView.h"
#include "game/views/GridItemView.h"
#include "game/views/VorskParticle.h"
#include "people/pets/PetFactory.h"
#include "switcher/petboard/PlayerPetItem.h"
#include "switcher/petboard/ZandorSimulation.h"

#include <chrono>
#include <cstddef>

namespace Vorsk::Game
{

namespace
{

using Shared::PetAnimationTrigger;
using Switcher::PetVisualStates;

constexpr float halfTurn = 180;
constexpr int restingOrder = 40;
// For changes of state without a walk; a walk takes the duration of its own move instead.
constexpr float stepSeconds = 0.12f;
constexpr float placeAtStart =
    0.35f; // further on in its cell, so that the screen's edge doesn't cut its tail

// In the middle of what holds it.
bool IsCaught(PetVisualStates state)
{
    return state == PetVisualStates::Stuck || state == PetVisualStates::Smoked ||
           state == PetVisualStates::Frozen || state == PetVisualStates::MoleStuck;
}

} // namespace

void PlayerPetItemView::Construct(PetBoardView& board, const Shared::PetFactory& pets)
{
    PetItemView::Construct(board);
    _pets = &pets;
}

void PlayerPetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    // Has to come before whatever reaches through _petView: the animator, the overlays and the
    // listeners below.
    ChoosePet(container);
    PetItemView::Initialize(item, container);
    auto& pet = dynamic_cast<Switcher::PlayerPetItem&>(item);
    // _activeMove points into this member, so it must not be replaced while the pet walks.
    _moves = Board().Simulation().GetSettings().PlayerPetSettings;
    if (pet.ModeType == Switcher::ZandorModeType::Lure)
        Owner().LocalRotation.y += halfTurn;
    _petView->GetAnimator().Initialise(pet.ModeType);
    ClearVisualModifier();
    SetTrigger(PetAnimationTrigger::Idle);
    Listen(pet.SetVisualState, [this](PetVisualStates state, int index) { SetVisualState(state, index); });
    // This signal has no index. With -1 the lookup of a move would throw, so it must not bring one
    // of the two walking states.
    Listen(pet.TrySetVisualState, [this](PetVisualStates state) { SetVisualState(state, -1); });
    Listen(pet.ClearVisualModifier, [this](PetVisualStates) { ClearVisualModifier(); });
    // From a mushroom it comes down here.
    Listen(pet.OnStuck, [this](Switcher::GridCoordinate cell) { SetRestingPlace(PlaceOf(cell)); });
    Listen(pet.OnThreat, [this] { SetTrigger(PetAnimationTrigger::ThreatScare); });
    Listen(pet.ResetSortOrder, [this] { SetSortOrder(restingOrder); });
    Listen(pet.SetSortOrder, [this](int order) { SetSortOrder(order); });
}

// The dog stands in for three cases: there is no target, the target has no pet, or the factory
// returns null for it.
void PlayerPetItemView::ChoosePet(const SharedViewContainer& container)
{
    constexpr Shared::Online::PlayerPet anyDog{
        .type = Shared::Online::PetType::Dog, .patternId = 2, .colorId = 1};
    const auto& target = container.WorldContext.SaveLureTarget;
    if (target && target->pet)
        _petView = _pets->GetWorldPet(*target->pet, *Stand);
    if (!_petView)
        _petView = _pets->GetWorldPet(anyDog, *Stand);
    // Read before any tween moves Stand, since SetVisualState later sends the pet back to this x.
    _back = Stand->LocalPosition.x;
    // Reaches the drawables that are in the tree now; one that is added later has to get the layer
    // by itself.
    for (Engine::Drawable* part : _petView->Owner().AllInTree<Engine::Drawable>())
        part->SortingLayer = PetBoardLayer;
}

void PlayerPetItemView::Reset()
{
    // Needed besides the Idle state, which switches off the ice and the stun but leaves the barrel
    // overlay as it is.
    ClearVisualModifier();
    SetVisualState(PetVisualStates::Idle, -1);
}

bool PlayerPetItemView::IsAtStart() const
{
    // The plain cast relies on Initialize, where the dynamic cast throws for an item of another
    // type. Cells are compared, not exact positions.
    const auto& pet = static_cast<const Switcher::PlayerPetItem&>(Item());
    return Switcher::ToGridCoord(pet.Position) == pet.StartPosition;
}

void PlayerPetItemView::ClearVisualModifier() const
{
    for (Engine::Object* overlay :
         {&_petView->PetFrozen(), &_petView->PetStunned(), &_petView->PetBarrelHit()})
        overlay->SetActive(false);
}

void PlayerPetItemView::SetTrigger(PetAnimationTrigger trigger) const
{
    _petView->GetAnimator().SetTrigger(trigger);
}

void PlayerPetItemView::SetVisualState(PetVisualStates state, int index)
{
    constexpr int longestWalk = 2;
    const bool isWalking = state == PetVisualStates::MovingSlow || state == PetVisualStates::MovingFast;
    // A walk needs an index that CellMoveData has, otherwise at() throws before anything has
    // changed.
    const float seconds =
        isWalking ? _moves.CellMoveData.at(static_cast<std::size_t>(index)).moveDuration : stepSeconds;
    Engine::KillTweens(*Stand); // an earlier step may take longer
    // A caught pet goes to 0, one that stands in its starting cell to 0.35, any other to _back. A
    // walk leads to _back even if the item still counts as being in its starting cell.
    Engine::MoveXTo(*Stand, IsCaught(state) ? 0 : !isWalking && IsAtStart() ? placeAtStart : _back, seconds);
    if (IsCaught(state))
        PlaySound(Audio::AudioEvents::BlockerGeneric);
    _timeElapsed = 0;
    // Only the walking cases set it again, so in any other state OnUpdate leaves the animator's
    // speed alone.
    _activeMove = nullptr;
    // These two states leave both overlays as they are, so a frozen pet that gets stuck keeps its
    // ice. The others show the one that fits and switch the other off.
    if (state != PetVisualStates::Stuck && state != PetVisualStates::MoleStuck)
    {
        _petView->PetFrozen().SetActive(state == PetVisualStates::Frozen);
        _petView->PetStunned().SetActive(state == PetVisualStates::Stunned);
    }
    // A state without a case sends no trigger, though the steps above have already moved the pet
    // and ended its walk.
    switch (state)
    {
    case PetVisualStates::MovingSlow:
    case PetVisualStates::MovingFast:
        StepDown();
        // Running goes by the state alone. A slow move with index 0 or 1 is a walk, from 2 on it
        // is a walk with a jump.
        SetTrigger(state == PetVisualStates::MovingFast ? PetAnimationTrigger::Run
                   : index < longestWalk                ? PetAnimationTrigger::Walk
                                                        : PetAnimationTrigger::WalkJump);
        _activeMove = &_moves.CellMoveData.at(static_cast<std::size_t>(index));
        break;
    case PetVisualStates::Idle:
        return SetTrigger(PetAnimationTrigger::Idle);
    case PetVisualStates::Stuck:
    case PetVisualStates::Smoked:
        return SetTrigger(PetAnimationTrigger::Sad);
    case PetVisualStates::Hypnotized:
        return SetTrigger(PetAnimationTrigger::Scared);
    case PetVisualStates::Celebrate:
        return Celebrate();
    case PetVisualStates::Frozen:
        return SetTrigger(PetAnimationTrigger::Freezing);
    case PetVisualStates::Flee:
        StepDown();
        SetTrigger(PetAnimationTrigger::Flee);
        return Start(FleeStart());
    case PetVisualStates::MoleStuck:
        return SetTrigger(PetAnimationTrigger::InMoleHole);
    case PetVisualStates::Stunned:
        return SetTrigger(PetAnimationTrigger::Dizzy);
    }
}

// From here on it goes its own way, whatever is still on its way down with it.
void PlayerPetItemView::StepDown()
{
    constexpr float hop = 0.3f;
    constexpr float hopSeconds = 0.25f;
    // Asked before the loop, because afterwards no host is left to tell that the pet stood on
    // something.
    if (ParentItem())
        Bounce(hop, hopSeconds);
    // The host is looked up anew each round, so the loop ends only once unstacking has left the
    // pet without one.
    while (PetItemView* host = ParentItem())
        host->UnstackAtIndex(0);
    Engine::KillTweens(Owner());
}

void PlayerPetItemView::Celebrate() const
{
    constexpr int marks = 2;
    constexpr float size = 0.75f;
    SetTrigger(PetAnimationTrigger::Happy);
    for (int mark = 0; mark < marks; ++mark)
    {
        FeelHit();
        // ShowEffect may return nothing. Otherwise the mark shrinks to three quarters of the size
        // it came with.
        if (const auto shown = ShowEffect(ParticleView::Checkmark, Owner().WorldPosition()))
            shown->Owner().LocalScale = shown->Owner().LocalScale * size;
    }
}

// A puff hides where it goes.
Engine::Task<> PlayerPetItemView::FleeStart()
{
    constexpr float seconds = 0.125f;
    // The wait before the last of three tweens, so the puff lasts 3 * 0.125 + 0.15 = 0.525
    // seconds.
    constexpr float stays = 0.15f;
    const Engine::Object& source = _petView->FleeEffect->Owner();
    Engine::Object& puff = Stage().Instantiate(source, *_petView->Owner().Parent());
    // The size comes from the source, since the copy starts at zero and grows to it.
    const Engine::Vec3f size = source.LocalScale;
    puff.LocalScale = {};
    puff.SetActive(true);
    co_await Engine::ScaleTo(puff, size, seconds);
    co_await Engine::ScaleTo(puff, size * 0.6f, seconds).Ease(Engine::Ease::InQuad);
    co_await Engine::ScaleTo(puff, 0, seconds).After(stays).Ease(Engine::Ease::InQuad);
    puff.Destroy();
}

// It was hidden meanwhile.
Engine::Task<> PlayerPetItemView::FleeStop()
{
    constexpr float size = 0.4f;
    constexpr std::chrono::milliseconds stays{200};
    Engine::Object& puff =
        Stage().Instantiate(_petView->FleeEffect->Owner(), *Owner().Parent(), Owner().WorldPosition());
    puff.LocalScale = puff.LocalScale * size;
    puff.SetActive(true);
    co_await Clock().DelayAsync(stays);
    // The figure appears only after the wait, in the same step that removes the puff, so the puff
    // covers the change.
    ViewTransform->SetActive(true);
    puff.Destroy();
}

void PlayerPetItemView::OnUpdate()
{
    if (!_activeMove)
        return;
    _timeElapsed += Clock().DeltaSeconds();
    // The curve is read by the share of the move that has passed: 0.25 of 0.5 seconds reads it at
    // 0.5. The share isn't clamped and goes beyond 1 if the next state comes late; moveDuration
    // must not be 0.
    _petView->GetAnimator().SetSpeed(
        _activeMove->animationSpeedCurve.At(_timeElapsed / _activeMove->moveDuration));
}

} // namespace Vorsk::Game
