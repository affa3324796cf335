#pragma once

#include "game/views/GridItemView.h"

#include <vector>

namespace Vorsk::Game
{

// An obstacle over 2 x 2 cells. Its visual stands in their middle.
class BlockGridItemView : public GridItemView
{
public:
    // What hits take away, the last one first.
    std::vector<Engine::Ref<Engine::Object>> Parts;

    void OnTap() override { Wobble(); }
    Engine::Vec3f MissileTargetPos() const override;

protected:
    // Leaves so many parts. Answers where the last one was that went, in the world.
    Engine::Vec3f KeepParts(int count) const;
};
BOOST_DESCRIBE_STRUCT(BlockGridItemView, (GridItemView), (Parts))

} // namespace Vorsk::Game
