/*
 * Fits a canvas to the screen or to a texture of its own, and passes order, target, fading and
 * clipping down the tree through the DrawPlace. The OnDrawTree methods change the place that they
 * are given, so nested groups multiply and nested windows narrow each other.
 */
#include "engine/stage/Canvas.h"

#include "engine/stage/Rect.h"
#include "engine/stage/RenderQueue.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Texture.h"

#include <algorithm>

namespace Engine
{

Vec2f Canvas::FromScreen(const Screen& screen, Vec2f pixels)
{
    return pixels * screen.UnitsPerPixel();
}

Vec2f Canvas::ToScreen(const Screen& screen, Vec2f units)
{
    return units * (1 / screen.UnitsPerPixel());
}

void Canvas::OnCreate()
{
    // The picture has to exist before FillScreen, which takes the size from it or from the screen.
    if (DrawsInto != Vec2f())
        _picture = std::make_shared<Texture>(int(DrawsInto.x), int(DrawsInto.y));
    FillScreen();
    _resized = Stage().Screen.Resized.Connect([this] { FillScreen(); });
}

void Canvas::FillScreen()
{
    Rect& area = Owner().Get<Rect>();
    area.AnchorMin = area.AnchorMax = {0, 0};
    area.Pivot = {0.5f, 0.5f};
    area.SizeDelta = _picture ? DrawsInto : FromScreen(Stage().Screen, Stage().Screen.Size);
    // The pivot is in the middle, so half the size puts the lower left corner at the world's
    // origin.
    Owner().SetWorldPosition({area.SizeDelta.x / 2, area.SizeDelta.y / 2, 0});
}

void Canvas::OnDrawTree(DrawPlace& place)
{
    place.CanvasOrder = Order;
    place.CanvasTarget = _picture.get();
}

void Canvas::OnDraw(RenderQueue& queue, const DrawPlace&)
{
    if (_picture)
        queue.AddCanvasTarget(*_picture);
}

void CanvasGroup::OnDrawTree(DrawPlace& place)
{
    place.Alpha *= Alpha;
}

void CanvasWindow::OnDrawTree(DrawPlace& place)
{
    const Box view = BoundsOf(MakeQuad(place.World, place.Area(), {}, White));
    const Box outer = place.Clip.value_or(view);
    // Keeps what both windows show. Where they don't overlap, Min ends up beyond Max.
    place.Clip = Box{{std::max(view.Min.x, outer.Min.x), std::max(view.Min.y, outer.Min.y)},
                     {std::min(view.Max.x, outer.Max.x), std::min(view.Max.y, outer.Max.y)}};
}

} // namespace Engine
