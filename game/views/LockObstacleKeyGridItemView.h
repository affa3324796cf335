#pragma once

#include "engine/stage/motion/Clip.h"
#include "game/views/GridItemView.h"
#include "switcher/board/GridCoordinate.h"

namespace Vorsk::Switcher
{
class LockObstacleKeyGridItem;
}

namespace Vorsk::Game
{

// Drops out of a lock of the pet board, and jumps back into it from the floor.
class LockObstacleKeyGridItemView : public GridItemView
{
public:
    Engine::Ref<Engine::ClipPlayer> Key; // with the clips "Appear" and "GoHome"

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
    void OnTapUp() override { Wobble(); }

private:
    void Appear(Switcher::GridCoordinate lock);
    void FlyIn(Switcher::GridCoordinate from, Switcher::GridCoordinate to, int ticks, bool hasTurned);
    void GoHome();

    const Switcher::LockObstacleKeyGridItem* _key = nullptr;
};
BOOST_DESCRIBE_STRUCT(LockObstacleKeyGridItemView, (GridItemView), (Key))

} // namespace Vorsk::Game
