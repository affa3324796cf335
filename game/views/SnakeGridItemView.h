#pragma once

#include "engine/stage/Assets.h"
#include "game/views/GridItemView.h"
#include "switcher/board/GridCoordinate.h"

#include <vector>

namespace Engine
{
class Template;
}

namespace Vorsk::Switcher
{
class SnakeGridItem;
}

namespace Vorsk::Game
{

// One cell of a snake that lies across several. Its body is made of arms, each from the middle of a cell to
// the next cell, so that every bend joins up. The coil at its end has the head, which lies on the far end and
// comes home cell by cell.
class SnakeGridItemView : public GridItemView
{
public:
    std::vector<Engine::Ref<Engine::Object>> Arms; // to the right, up, left, down
    Engine::Ref<Engine::Object> Coil;
    Engine::Ref<Engine::Object> Spot; // the pattern in the middle of a cell
    Engine::Asset<Engine::Template> Head;

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
    void PostInitialize() override;
    void OnTap() override { Wobble(); }

private:
    Engine::Object& ArmTo(Switcher::GridDirection direction) const;
    // Only the part of an arm between two distances from the middle of the cell, 0 to 1.
    void CutArm(Switcher::GridDirection direction, float from, float to) const;
    SnakeGridItemView* FindSegment(Switcher::GridCoordinate cell) const;

    void PlaceHead();
    void MoveHead(Switcher::GridCoordinate target);
    void BreakCorner() const;
    void Vanish();

    Switcher::SnakeGridItem* _segment = nullptr;
    Engine::Ref<Engine::Object> _head; // of the coil's view only
    Switcher::GridCoordinate _headCell;
};
BOOST_DESCRIBE_STRUCT(SnakeGridItemView, (GridItemView), (Arms, Coil, Spot, Head))

} // namespace Vorsk::Game
