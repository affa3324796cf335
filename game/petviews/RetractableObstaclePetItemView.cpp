/*
 * Shows a wall that grows and shrinks brick by brick. Each change plays an animation of the figure
 * and then goes through StepTo, which shifts the view and its sort order together. The view keeps
 * no count of bricks: it reads the item's children anew, and whether they include the brick in
 * question depends on the signal.
 */
#include "game/petviews/RetractableObstaclePetItemView.h"

#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "engine/stage/motion/Skeleton.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/PetViewUserInterface.h"
#include "game/views/VorskParticle.h"
#include "switcher/petboard/RetractableObstaclePetItem.h"

#include <string>

namespace Vorsk::Game
{

namespace
{

constexpr float cellsPerRow = 0.5f;
constexpr float stepSeconds = 0.35f;

// The names run one ahead of the count: no bricks give "idle_1", two give "idle_3".
std::string Idle(int bricks)
{
    return "idle_" + std::to_string(bricks + 1);
}

} // namespace

void RetractableObstaclePetItemView::Initialize(Switcher::ZandorItem& item,
                                                const SharedViewContainer& container)
{
    PetItemView::Initialize(item, container);
    auto& wall = dynamic_cast<Switcher::RetractableObstaclePetItem&>(item);
    _wall = &wall;
    // Has to be read before the view is moved, as FrontOf measures from here.
    _back = ViewTransform->LocalPosition;
    const int bricks = static_cast<int>(wall.Children.size());
    SortOrderOffset = bricks * PetBoardView::OrdersPerRow;
    ViewTransform->LocalPosition = FrontOf(bricks);
    Figure->Play(Idle(bricks), true);
    Listen(wall.OnHit,
           [this](int damage, int healthLeft)
           {
               FeelHit();
               Glow();
               constexpr int most = Switcher::RetractableObstaclePetItem::SegmentHealth;
               // A brick without health left is shown as a full one, so the bar stands for the
               // next brick instead of dropping to empty.
               UserInterface->OnHit(damage, healthLeft == 0 ? most : healthLeft, most);
           });
    Listen(wall.OnKill, [this] { OnKill(); });
    Listen(wall.OnExpand, [this] { OnExpand(); });
    Listen(wall.OnShrink, [this](int, const Switcher::ZandorItem& removed) { OnShrink(removed); });
}

// Some stand on the bricks at the back, and come forward.
void RetractableObstaclePetItemView::Stack(PetItemView& view, std::size_t index)
{
    // Read before the base class stacks the view, which may change it.
    const int order = view.SortOrder();
    PetItemView::Stack(view, index);
    view.SetSortOrder(order + 5);
}

void RetractableObstaclePetItemView::OnExpand()
{
    PlaySound(Audio::AudioEvents::ObstacleRetractableWallOut);
    // The new brick is already among the children: with two of them this plays "Prolong2to3", then
    // "idle_3".
    const int bricks = static_cast<int>(_wall->Children.size());
    PlayThen("Prolong" + std::to_string(bricks) + "to" + std::to_string(bricks + 1), Idle(bricks));
    StepTo(bricks);
}

// The brick that is hit still counts.
void RetractableObstaclePetItemView::OnShrink(const Switcher::ZandorItem& removed)
{
    PlaySound(Audio::AudioEvents::ObstacleRetractableWallIn);
    // The removed brick is still among the children, hence the minus one below: with two of them
    // it plays "Shorten3to2", then "idle_2".
    const int bricks = static_cast<int>(_wall->Children.size());
    PlayThen("Shorten" + std::to_string(bricks + 1) + "to" + std::to_string(bricks), Idle(bricks - 1));
    StepTo(bricks - 1);
    UnstackAtIndex(GetAnchorIndex(removed.GetCoordinate()));
}

Engine::Vec3f RetractableObstaclePetItemView::FrontOf(int bricks) const
{
    // Three bricks put the front 1.5 lower than the back.
    return _back - Engine::Vec3f{0, cellsPerRow * static_cast<float>(bricks), 0};
}

void RetractableObstaclePetItemView::StepTo(int bricks)
{
    SortOrderOffset = bricks * PetBoardView::OrdersPerRow;
    // Passes the same order again so that the changed offset takes effect.
    SetSortOrder(SortOrder());
    // The goal is measured from _back, not from the current place, so steps in quick succession
    // don't add up to a drift.
    Engine::MoveTo(*ViewTransform, FrontOf(bricks), stepSeconds);
}

} // namespace Vorsk::Game
