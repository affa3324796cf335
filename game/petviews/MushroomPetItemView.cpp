#include "game/petviews/MushroomPetItemView.h"

#include "engine/stage/Object.h"
#include "engine/stage/motion/Skeleton.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/RollingPetItemView.h"
#include "switcher/petboard/BigMushroomPetItem.h"
#include "switcher/petboard/MushroomPetItem.h"

namespace Vorsk::Game
{

template <class T>
void MushroomPetItemView::FollowMushroom(T& mushroom)
{
    Listen(mushroom.OnHit,
           [this, &mushroom](int damage) { OnHit(damage, mushroom.Health, mushroom.MaxHealth); });
    Listen(mushroom.OnHide, [this](Switcher::ZandorItem*) { GoDown(); });
    Listen(mushroom.NextTurnPop, [this] { Figure->Play(WarningAnimation, false); });
    Listen(mushroom.OnShow, [this] { PlayThen(ShowAnimation, ShowIdleAnimation); });
    Listen(mushroom.OnTrap, [this](Switcher::ZandorItem& caught) { Lift(caught); });
    Listen(mushroom.OnPetRelocated, [this] { Release(false); });
    Figure->Play(mushroom.Hidden ? HideIdleAnimation : ShowIdleAnimation, true);
}

void MushroomPetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    PetItemView::Initialize(item, container);
    auto& mushroom = dynamic_cast<Switcher::MushroomPetItem&>(item);
    FollowMushroom(mushroom);
    Listen(mushroom.OnShow, [this] { PlaySound(Audio::AudioEvents::ObstacleMushroomPopup); });
}

void BigMushroomPetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    PetItemView::Initialize(item, container);
    FollowMushroom(dynamic_cast<Switcher::BigMushroomPetItem&>(item));
}

void MushroomPetItemView::Lift(const Switcher::ZandorItem& caught)
{
    PlayThen(ShowAnimation, ShowIdleAnimation);
    PetItemView* view = Board().GetPetItemView(caught);
    if (!view)
        return;
    // A pet in a barrel comes along with it.
    if (auto* barrel = dynamic_cast<SmokeBarrelPetItemView*>(view->ParentItem()))
    {
        view = barrel;
        view->SetRestingPlace(view->Owner().LocalPosition);
    }
    PullUp(*view);
}

void MushroomPetItemView::GoDown()
{
    FeelHit();
    PlaySound(Audio::AudioEvents::ZandorItemDestroyed);
    const auto down = Figure->Play(HideAnimation, false);
    Keep(down->Completed.Connect([this] { Unstack(); }));
    Figure->Queue(HideIdleAnimation, true);
}

// It stays where it is itself, and so does the order of what it held.
void MushroomPetItemView::Release(bool falls)
{
    for (std::size_t index = 0; index < StackAnchors.size(); ++index)
        HandDown(index, false, falls);
}

} // namespace Vorsk::Game
