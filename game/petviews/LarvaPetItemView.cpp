#include "game/petviews/LarvaPetItemView.h"

#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "engine/stage/motion/Skeleton.h"
#include "game/views/VorskParticle.h"
#include "switcher/petboard/LarvaActorPetItem.h"

#include <chrono>

namespace Vorsk::Game
{

void LarvaPetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    PetItemView::Initialize(item, container);
    auto& larva = dynamic_cast<Switcher::LarvaActorPetItem&>(item);
    Follow(larva);
    Listen(larva.OnMove, [this](Switcher::GridCoordinate cell) { OnMove(cell); });
    Listen(larva.OnRotate, [this] { OnRotate(); });
}

// It crawls out from under what stands on it.
void LarvaPetItemView::OnMove(Switcher::GridCoordinate cell)
{
    constexpr float windUp = 0.1f;
    constexpr float seconds = 0.35f;
    Unstack();
    PlayThen("walk", "idle");
    SetRestingPlace(PlaceOf(cell));
    Engine::MoveTo(Owner(), PlaceOf(cell), seconds).After(windUp).Ease(Engine::Ease::InQuad);
}

// The step back may cut the turn short.
void LarvaPetItemView::OnRotate()
{
    constexpr float halfTurn = 180;
    const auto turn = Figure->Play("turn", false);
    Keep(turn->Ended.Connect([this] { Figure->Owner().LocalRotation.y += halfTurn; }));
    Figure->Queue("idle", true);
}

void LarvaPetItemView::OnKill()
{
    constexpr float secondsToDie = 2;
    FeelHit();
    PlaySound(Audio::AudioEvents::ZandorItemDestroyed);
    Keep(Figure->Play("die", false)->Completed.Connect([this] { Owner().SetActive(false); }));
    Start(HideInCloudAsync());
    Remove(secondsToDie);
}

Engine::Task<> LarvaPetItemView::HideInCloudAsync()
{
    constexpr std::chrono::milliseconds delay{100};
    co_await Clock().DelayAsync(delay);
    PlaySound(Audio::AudioEvents::ActorDeathCloud);
    ShowEffect(ParticleView::ActorDeathCloud);
}

} // namespace Vorsk::Game
