#include "engine/stage/interface/ScrollView.h"

#include "engine/stage/RenderQueue.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/Layout.h"

#include <algorithm>
#include <cmath>
#include <utility>

// Everything here is measured in canvas units, whatever the scale of the view.
namespace Engine
{

namespace
{

// What is left of a fling's speed after a second, and when it rests.
constexpr float slowness = 0.12f;
constexpr float rest = 10;
// Who touches a content that is faster wants to stop it, and can't have aimed at anything on it.
constexpr float aimable = 200;

Box WorldBox(const Rect& area)
{
    const Affine world = area.Owner().World();
    const Vec2f low = area.LowerLeft();
    const Vec2f high = area.UpperRight();
    const Vec3f min = world.Point({low.x, low.y, 0});
    const Vec3f max = world.Point({high.x, high.y, 0});
    return {{min.x, min.y}, {max.x, max.y}};
}

} // namespace

ScrollView::Excess ScrollView::Hidden() const
{
    const Box view = WorldBox(Owner().Get<Rect>());
    const Box content = WorldBox(*Content);
    return {view.Min - content.Min, content.Max - view.Max};
}

Vec2f ScrollView::Position() const
{
    const auto [low, high] = Hidden();
    const Vec2f all = low + high;
    return {all.x > 0 ? low.x / all.x : 0, all.y > 0 ? low.y / all.y : 1};
}

void ScrollView::SetPosition(Vec2f position)
{
    LayOutNow(Content->Owner());
    Velocity = {};
    const auto [low, high] = Hidden();
    const Vec2f all = low + high;
    Move({low.x - all.x * position.x, low.y - all.y * position.y});
    StayInside();
}

void ScrollView::ScrollTo(const Object& part)
{
    LayOutNow(Content->Owner());
    Velocity = {};
    const Box view = WorldBox(Owner().Get<Rect>());
    const Vec3f place = part.WorldPosition();
    Move((view.Min + view.Max) * 0.5f - Vec2f{place.x, place.y});
    StayInside();
}

void ScrollView::Move(Vec2f offset)
{
    Object& content = Content->Owner();
    const Vec2f way = Along(offset);
    content.SetWorldPosition(content.WorldPosition() + Vec3f{way.x, way.y, 0});
}

// The part of it by which the player can scroll.
Vec2f ScrollView::Along(Vec2f offset) const
{
    return {IsHorizontal ? offset.x : 0, IsVertical ? offset.y : 0};
}

void ScrollView::StayInside()
{
    const auto [low, high] = Hidden();
    Vec2f back;
    if (low.x < 0 || low.x + high.x <= 0)
        back.x = low.x;
    else if (high.x < 0)
        back.x = -high.x;
    if (high.y < 0 || low.y + high.y <= 0)
        back.y = -high.y;
    else if (low.y < 0)
        back.y = low.y;
    if (back == Vec2f())
        return;
    Move(back);
    if (back.x != 0)
        Velocity.x = 0;
    if (back.y != 0)
        Velocity.y = 0;
}

bool ScrollView::OnTouchInside()
{
    return std::exchange(Velocity, {}).Length() > aimable;
}

bool ScrollView::OnDragStart(const PointerEvent& event)
{
    if (!_finger)
        _finger = event.Finger;
    DragStarted.Raise();
    return true;
}

void ScrollView::OnDrag(const PointerEvent& event)
{
    if (!_finger)
        _finger = event.Finger; // takes over from one that was lifted
    if (event.Finger != _finger)
        return;
    Move(event.Moved);
    const float seconds = Stage().RealClock.DeltaSeconds();
    if (seconds <= 0)
        return;
    const Vec2f speed = Along(event.Moved) * (1 / seconds);
    _formerVelocity = Velocity;
    Velocity += (speed - Velocity) * std::min(1.0f, seconds * 20);
}

void ScrollView::OnDragEnd(const PointerEvent& event)
{
    if (event.Finger != _finger)
        return;
    _finger.reset();
    // It has moved for a part of this frame only.
    if (_formerVelocity.Length() > Velocity.Length())
        Velocity = _formerVelocity;
}

void ScrollView::OnUpdate()
{
    if (_finger || Velocity == Vec2f())
        return;
    const float seconds = Stage().RealClock.DeltaSeconds();
    Move(Velocity * seconds);
    Velocity *= std::pow(slowness, seconds);
    if (Velocity.Length() < rest)
        Velocity = {};
}

void ScrollView::OnLateUpdate()
{
    if (Content)
        StayInside();
}

void ScrollView::OnDrawTree(DrawPlace& place)
{
    if (Content)
        StayInside(); // layouts have changed its size since
    CanvasWindow::OnDrawTree(place);
}

} // namespace Engine
