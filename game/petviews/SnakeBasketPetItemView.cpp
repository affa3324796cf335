/*
 * Turns the events of a snake basket into animation: activation moves the UI anchor and wakes the
 * snake, and hiding loops the closed pose.
 */
#include "game/petviews/SnakeBasketPetItemView.h"

#include "engine/stage/motion/Skeleton.h"
#include "switcher/petboard/SnakeBasketPetItem.h"

namespace Vorsk::Game
{

void SnakeBasketPetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    PetItemView::Initialize(item, container);
    auto& basket = dynamic_cast<Switcher::SnakeBasketPetItem&>(item);
    _basket = &basket;
    Follow(basket);
    Listen(basket.OnActivate,
           [this]
           {
               FeelHit();
               UIAnchor = AwakeAnchor;
               PlayThen("Snake_Wake", "Snake_Idle");
           });
    Listen(basket.OnHide, [this] { Figure->Play("Snake_Closed_Idle", true); });
}

void SnakeBasketPetItemView::OnKill()
{
    // Chosen before the base class handles the kill; a basket that isn't active keeps its
    // KillEffect.
    if (_basket->Active)
        KillEffect = ActiveKillEffect;
    PetItemView::OnKill();
}

} // namespace Vorsk::Game
