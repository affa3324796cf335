#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/EventSystem.h"

#include <optional>

namespace Engine
{

// A window on a larger content, which the player drags and flings.
class ScrollView : public CanvasWindow, public IPointerTarget
{
public:
    Ref<Rect> Content;
    bool IsHorizontal = false;
    bool IsVertical = true;
    Vec2f Velocity; // of the fling, in units a second

    Event<> DragStarted;

    // From 0, the bottom or left end, to 1, the top or right end. A content that fits shows its top and left.
    Vec2f Position() const;
    void SetPosition(Vec2f position);
    // Brings a part of the content to the middle, as far as its ends allow.
    void ScrollTo(const Object& part);

    void OnDeactivate() override { Velocity = {}; } // or it would glide on when the player is back
    bool OnTouchInside() override;
    bool OnDragStart(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent& event) override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDrawTree(DrawPlace& place) override;

private:
    // By how much the content reaches beyond the view: on the left and below, on the right and above.
    struct Excess
    {
        Vec2f Low;
        Vec2f High;
    };

    Excess Hidden() const;
    Vec2f Along(Vec2f offset) const;
    void Move(Vec2f offset);
    void StayInside();

    std::optional<int> _finger; // that drags; others only hold the content
    Vec2f _formerVelocity;      // a frame ago
};
BOOST_DESCRIBE_STRUCT(ScrollView, (), (Content, IsHorizontal, IsVertical))

} // namespace Engine
