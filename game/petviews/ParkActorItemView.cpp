#include "game/petviews/ParkActorItemView.h"

#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "engine/stage/motion/Skeleton.h"
#include "game/petviews/ParkActorAnimator.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/PetViewUserInterface.h"
#include "game/petviews/PlayerPetItemView.h"
#include "game/views/VfxFactory.h"
#include "game/views/VorskParticle.h"
#include "people/pets/PetView.h"
#include "switcher/petboard/ParkActorPetItem.h"

#include <chrono>

namespace Vorsk::Game
{

using Switcher::ParkActorPetItem;

void ParkActorItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    PetItemView::Initialize(item, container);
    auto& actor = dynamic_cast<ParkActorPetItem&>(item);
    _actor = &actor;
    Animator->Initialize(actor);
    Follow(actor);
    Listen(actor.OnLoadThrowing, [this] { Queue(ParkActorStates::LoadCoco); });
    Listen(actor.OnMove, [this](Switcher::GridCoordinate cell) { OnMove(cell); });
    Listen(actor.OnRotate, [this] { Queue(ParkActorStates::Turn); });
    Listen(actor.OnThrowAtPet, [this](Switcher::ZandorItem&) { Start(ThrowAtPetAsync()); });
    Listen(actor.OnThrowSwitcher, [this] { Throw(); });
    Listen(actor.OnRetractThrowing, [this] { Queue(ParkActorStates::RetractCoco); });
}

bool ParkActorItemView::IsLeft() const
{
    return _actor->Direction == ParkActorPetItem::Directions::Left;
}

void ParkActorItemView::Queue(ParkActorStates state)
{
    Animator->QueueAnimation(state, IsLeft());
}

void ParkActorItemView::Throw()
{
    Queue(ParkActorStates::Throw);
    PlaySound(Audio::AudioEvents::WhooshGeneric);
}

void ParkActorItemView::OnMove(Switcher::GridCoordinate cell)
{
    Queue(ParkActorStates::Move);
    SetRestingPlace(PlaceOf(cell));
    Engine::MoveTo(Owner(), PlaceOf(cell), SecondsOf(ParkActorPetItem::MoveDuration))
        .Ease(Engine::Ease::InQuad);
}

Engine::Task<> ParkActorItemView::ThrowAtPetAsync()
{
    constexpr std::chrono::milliseconds swing{150};
    constexpr float stunSeconds = 0.1f; // before the pet is stunned, the nut has hit it
    Throw();
    const Engine::Ref<PlayerPetItemView> pet = Board().GetPlayerPetView();
    co_await Clock().DelayAsync(swing);
    const Engine::Ref<VorskParticle> nut = pet ? ShowEffect(ParticleView::WalnutProjectileEffect) : nullptr;
    if (!nut)
        co_return;
    const float seconds = SecondsOf(ParkActorPetItem::ThrowPetDuration) -
                          std::chrono::duration<float>(swing).count() - stunSeconds;
    VfxFactory& effects = Container().VfxFactory;
    Engine::MoveWorldTo(nut->Owner(), pet->PetView().PetStunned().WorldPosition(), seconds)
        .Ease(Engine::Ease::InQuad)
        .OnComplete([&effects, nut] { effects.ReturnParticleSystem(*nut); });
}

// Nothing that it still wanted to do happens any more.
void ParkActorItemView::OnKill()
{
    StopListening();
    UserInterface->ShowProgress(0, _actor->MaxHealth);
    FeelHit();
    PlaySound(Audio::AudioEvents::ZandorItemDestroyed);
    Start(DisappearAsync());
}

Engine::Task<> ParkActorItemView::DisappearAsync()
{
    co_await Animator->PlayLastAsync(ParkActorStates::Disappear, IsLeft());
    Remove();
}

} // namespace Vorsk::Game
