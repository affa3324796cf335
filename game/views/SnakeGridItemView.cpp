/*
 * Draws the cells of a snake and brings its head home while the body disappears. Each view listens
 * to its own segment and shows arms towards the neighbours of that segment. The view of the end
 * segment also creates the head, on the far end, and moves it from cell to cell; it finds the
 * views on the way through the grid and cuts their arms as the head passes. The links between the
 * segments must stand before Initialize, which reads them for the arms.
 */
#include "game/views/SnakeGridItemView.h"

#include "engine/stage/Stage.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/CellGrid.h"
#include "switcher/items/SnakeGridItem.h"

#include <algorithm>
#include <bit>

namespace Vorsk::Game
{

namespace
{

using Switcher::GridCoordinate;
using Switcher::GridDirection;
using Switcher::GridItemConfig;

constexpr float armLength = 65.0f / 128; // in cells, a little more than half of one, so that arms touch
constexpr float turnSeconds = 0.12f;

struct CornerDebris
{
    GridItemConfig Corner;
    ParticleView Effect;
};

// Corners are named sideways first and effects upwards first, so this table pairs them by hand.
constexpr CornerDebris cornerDebris[] = {
    {GridItemConfig::LeftUp, ParticleView::SnakeUpLeftDebrisDestroy},
    {GridItemConfig::LeftDown, ParticleView::SnakeDownLeftDebrisDestroy},
    {GridItemConfig::RightUp, ParticleView::SnakeUpRightDebrisDestroy},
    {GridItemConfig::RightDown, ParticleView::SnakeDownRightDebrisDestroy}};

// 0 is right, and every step a quarter turn to the left: the bits of the straight directions have that order.
int QuarterTurns(GridDirection direction)
{
    // Counts the zero bits below the one that is set: 1 gives 0, 2 gives 1, 4 gives 2 and 8 gives
    // 3. A value without a bit gives the width of the type, which Arms.at in ArmTo refuses with an
    // exception.
    return std::countr_zero(static_cast<unsigned>(direction));
}

GridCoordinate CellOf(const Switcher::GridItem& item)
{
    return Switcher::ToGridCoord(item.Position);
}

} // namespace

void SnakeGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                   bool fromSim)
{
    GridItemView::Initialize(item, container, fromSim);
    _segment = &dynamic_cast<Switcher::SnakeGridItem&>(item);
    Listen(_segment->MoveHead, [this](GridCoordinate target) { MoveHead(target); });
    // Each segment listens, but only the one with the head turns it. The half turn makes it look
    // away from the body: a body one quarter turn round gives 90 + 180 = 270 degrees.
    Listen(_segment->RotateHead,
           [this](GridDirection body)
           {
               if (_head)
                   Engine::RotateTo(*_head, {0, 0, 90.0f * static_cast<float>(QuarterTurns(body)) + 180},
                                    turnSeconds);
           });
    Listen(_segment->UpdateCorner, [this](GridDirection) { BreakCorner(); });
    Listen(_segment->KillItem, [this] { Vanish(); });

    // All arms go off first, so that a side without a neighbour stays bare.
    for (const Engine::Ref<Engine::Object>& arm : Arms)
        arm->SetActive(false);
    for (const Switcher::SnakeGridItem* neighbour : {_segment->BeforeItem, _segment->NextItem})
        if (neighbour)
            ArmTo(CellOf(item).GetDirectionTo(CellOf(*neighbour))).SetActive(true);
    Coil->SetActive(_segment->IsEnd());
    Spot->SetActive(!_segment->IsEnd());
}

void SnakeGridItemView::PostInitialize()
{
    // Waits for this step because SwitcherGridView scales a view only after creating it, and
    // PlaceHead copies that scale.
    if (_segment->IsEnd())
        PlaceHead();
}

Engine::Object& SnakeGridItemView::ArmTo(GridDirection direction) const
{
    // Views stay upright on a board that is upside down.
    const GridDirection seen = GridView().IsZandor() ? Switcher::GetOppositeDirection(direction) : direction;
    return *Arms.at(static_cast<std::size_t>(QuarterTurns(seen)));
}

void SnakeGridItemView::CutArm(GridDirection direction, float from, float to) const
{
    Engine::Object& arm = ArmTo(direction);
    // A part without length is switched off and not just scaled to 0.
    arm.SetActive(to > from);
    arm.LocalScale.x = to - from;
    // The arm is shortened from its inner end, so it also has to move outwards by what is cut off.
    // With from at 0.5 that is half of armLength, about 0.25 cells.
    const Engine::Vec2f way = GridCoordinate().GetAdjacent(direction).ToVector2() *
                              (GridView().IsZandor() ? -armLength : armLength) * from;
    arm.LocalPosition = {way.x, way.y, 0};
}

SnakeGridItemView* SnakeGridItemView::FindSegment(GridCoordinate cell) const
{
    const Switcher::GridItem* item = GridView().Grid().GetItem(cell);
    // An empty cell, an item without a view and a view of another kind all give null, and MoveHead
    // then does not move the head.
    return item ? dynamic_cast<SnakeGridItemView*>(GridView().Views.GetGridItemView(*item)) : nullptr;
}

void SnakeGridItemView::PlaceHead()
{
    const Switcher::SnakeGridItem* last = _segment;
    // Follows the links to the far end. They must not form a ring, or this would not end.
    while (last->NextItem)
        last = last->NextItem;
    _headCell = CellOf(*last);
    // It belongs to the board rather than to this view, since it lies elsewhere and must not wobble with it.
    _head = Stage().Instantiate(Head, *Owner().Parent());
    _head->LocalPosition = GridView().Layout().GetLocalPosition(_headCell);
    _head->LocalScale = Owner().LocalScale;
    // The head looks on in the direction in which the body reaches it. A snake of a single segment
    // keeps the rotation of the template.
    if (last->BeforeItem)
        _head->LocalRotation.z =
            90.0f * static_cast<float>(QuarterTurns(CellOf(*last->BeforeItem).GetDirectionTo(_headCell)));
}

// The body vanishes under the head as it goes.
void SnakeGridItemView::MoveHead(GridCoordinate target)
{
    // The cell is noted before the checks, so even a move that is not shown leaves the next one
    // with the right start.
    const GridCoordinate start = std::exchange(_headCell, target);
    const GridDirection homeward = start.GetDirectionTo(target);
    const Engine::Ref<SnakeGridItemView> left = FindSegment(start);
    const Engine::Ref<SnakeGridItemView> entered = FindSegment(target);
    if (!_head || !left || !entered || homeward == GridDirection::None)
        return;
    PlaySound(Audio::AudioEvents::BlockerGeneric);
    left->Spot->SetActive(false);

    const Engine::Vec3f from = GridView().Layout().GetLocalPosition(start);
    const Engine::Vec3f way = GridView().Layout().GetLocalPosition(target) - from;
    const float seconds = SecondsOf(Switcher::SnakeGridItem::RemoveDuration);
    // Ends what still runs on the head, so that two moves do not write its position at once.
    Engine::FinishTweens(*_head);
    Engine::Tweens::Of(*_head)
        .Add(*_head, seconds,
             [head = _head.Get(), from, way, homeward, left, entered](float progress)
             {
                 head->LocalPosition = from + way * progress;
                 // The arm in the cell left behind goes in the first half of the way, from the
                 // middle outwards: at progress 0.25 only 0.5 to 1 of it is left. Both views are
                 // tested in each step, since the move outlasts this call.
                 if (left)
                     left->CutArm(homeward, std::min(2 * progress, 1.0f), 1);
                 // The arm that points back goes in the second half, from its outer end: it is
                 // whole up to progress 0.5, and at 0.75 only 0 to 0.5 is left.
                 if (entered)
                     entered->CutArm(Switcher::GetOppositeDirection(homeward), 0,
                                     std::min(2 - 2 * progress, 1.0f));
             })
        .Ease(Engine::Ease::InOutQuad);
}

void SnakeGridItemView::BreakCorner() const
{
    // A segment whose configuration is not in the table, such as a straight one, shows nothing.
    for (const CornerDebris& debris : cornerDebris)
        if (debris.Corner == _segment->ItemConfig)
            ShowEffect(debris.Effect, Owner().WorldPosition());
}

void SnakeGridItemView::Vanish()
{
    // Only one view of a snake has the head, so the sound and the basket debris come once and not
    // for each segment.
    if (_head)
    {
        PlaySound(Audio::AudioEvents::BlockerGeneric);
        ShowEffect(ParticleView::SnakeBasketDebris, Owner().WorldPosition());
        _head->Destroy();
    }
    GridView().Views.RemoveKeptAliveView(*this);
}

} // namespace Vorsk::Game
