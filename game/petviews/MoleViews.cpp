#include "game/petviews/MoleViews.h"

#include "engine/stage/Object.h"
#include "engine/stage/motion/Skeleton.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/PetViewUserInterface.h"
#include "switcher/petboard/MoleHolePetItem.h"
#include "switcher/petboard/MolePetItem.h"

namespace Vorsk::Game
{

namespace
{

constexpr int ticksToRock = 45;
constexpr int ticksToSwing = 30; // of those

} // namespace

// --- The hole

void MoleHolePetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    PetItemView::Initialize(item, container);
    auto& hole = dynamic_cast<Switcher::MoleHolePetItem&>(item);
    Listen(hole.OnHit, [this, &hole](int damage) { OnHit(damage, hole.Health, hole.MaxHealth); });
    Listen(hole.OnHide, [this] { OnHide(); });
    Listen(hole.OnShow, [this] { ViewTransform->SetActive(true); });
    Listen(hole.OnTrap,
           [this]
           {
               FeelHit();
               Front->SetActive(true);
           });
}

void MoleHolePetItemView::OnHit(int damage, int health, int maxHealth)
{
    PlayThen("Hit", "Idle");
    PetItemView::OnHit(damage, health, maxHealth);
}

// It stays for a mole that may open it again.
void MoleHolePetItemView::OnHide()
{
    Burst();
    Front->SetActive(false);
    ViewTransform->SetActive(false);
}

// --- The mole

void MolePetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    PetItemView::Initialize(item, container);
    auto& mole = dynamic_cast<Switcher::MolePetItem&>(item);
    Follow(mole);
    Listen(mole.OnThrow, [this] { Start(ThrowAsync()); });
    Listen(mole.OnMove, [this](Switcher::GridCoordinate cell) { Start(MoveAsync(cell)); });
    Listen(mole.OnHide, [this] { Start(HideAsync()); });
}

void MolePetItemView::OnHit(int damage, int health, int maxHealth)
{
    if (!_animating)
    {
        PlayThen("Hit", "Idle");
        return PetItemView::OnHit(damage, health, maxHealth);
    }
    FeelHit();
    UserInterface->OnHit(damage, health, maxHealth);
}

Engine::Task<> MolePetItemView::ThrowAsync()
{
    _animating = true;
    co_await PlayIn(ticksToSwing, "CollectRock")->Completed;
    PlaySound(Audio::AudioEvents::WhooshGeneric);
    co_await PlayIn(ticksToRock - ticksToSwing, "ThrowRock")->Completed;
    Figure->Play("Idle", true);
    _animating = false;
}

// Turns in a hurry let it throw again on the way, which must not keep it in its old hole.
Engine::Task<> MolePetItemView::MoveAsync(Switcher::GridCoordinate cell)
{
    _animating = true;
    SetRestingPlace(PlaceOf(cell));
    co_await Clock().DelayAsync(Engine::FrameClock::Seconds(Figure->Play("Hide", false)->Duration));
    Unstack();
    Owner().LocalPosition = PlaceOf(cell);
    SetSortOrder(Board().SortOrderOfRow(cell.Y));
    co_await Figure->PlayAndWaitAsync("Show");
    _animating = false;
    Figure->Play("Idle", true);
}

Engine::Task<> MolePetItemView::HideAsync()
{
    _animating = true;
    co_await Figure->PlayAndWaitAsync("Hide");
    PropagateBounce(KillBounceForce, KillBounceDuration, false);
    Remove();
}

} // namespace Vorsk::Game
