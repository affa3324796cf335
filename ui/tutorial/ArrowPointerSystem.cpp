/*
 * Both ways of showing the arrow differ only in how a world position becomes a pixel. EnableArrow
 * puts that conversion into the view's Follow, which runs once at once and then with each layout,
 * until hiding clears it or another target replaces it.
 */
#include "ui/tutorial/ArrowPointerSystem.h"

#include "engine/stage/Camera.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Stage.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Shared
{

void ArrowPointerSystem::ShowArrowPointerWorldToScreen(Engine::Object& go, const Engine::Camera& cam,
                                                       Engine::Vec2f offset, float angle)
{
    // The camera is held by reference, here and in Follow, so it must live until the arrow is
    // hidden or shown elsewhere.
    EnableArrow(
        go, [&cam](Engine::Vec3f place) { return cam.ToScreen(place); }, cam, offset, angle);
}

void ArrowPointerSystem::ShowArrowPointerOnScreen(Engine::Object& go, const Engine::Camera& cam,
                                                  Engine::Vec2f offset, float angle)
{
    const auto toPixel = [&screen = go.Stage().Screen](Engine::Vec3f place) {
        return Engine::Canvas::ToScreen(screen, {place.x, place.y});
    };
    EnableArrow(go, toPixel, cam, offset, angle);
}

void ArrowPointerSystem::EnableArrow(Engine::Object& go, std::function<Engine::Vec2f(Engine::Vec3f)> toPixel,
                                     const Engine::Camera& cam, Engine::Vec2f offset, float angle)
{
    Engine::Object& arrow = _tutorialArrowView.self->Owner();
    _showingArrow = true;
    _tutorialArrowView.Owner().SetActive(true);
    // Negated because callers count angles clockwise.
    arrow.LocalRotation = {0, 0, -angle};
    _tutorialArrowView.Follow = [&arrow, target = Engine::Ref(go), toPixel = std::move(toPixel), &cam, offset]
    {
        // With its target gone, the arrow stays where it was last.
        if (!target)
            return;
        // On wide screens nothing is larger than on a phone of 9:16.
        const float width = std::min(cam.PixelSize().x, cam.PixelSize().y * 9 / 16);
        // A view of 1080 by 1920 gives a width of 1080, so an offset of 192 becomes 192 * 1080 /
        // 1920 = 108 pixels.
        const Engine::Vec2f pixel = toPixel(target->WorldPosition()) - offset * (width / 1920);
        const Engine::Vec2f place = Engine::Canvas::FromScreen(arrow.Stage().Screen, pixel);
        arrow.SetWorldPosition({place.x, place.y, 0});
    };
    // Otherwise the arrow would stand in its old place until the next layout.
    _tutorialArrowView.Follow();
}

void ArrowPointerSystem::HideArrowPointer()
{
    if (!_showingArrow)
        return;
    _showingArrow = false;
    _tutorialArrowView.Follow = nullptr;
    _tutorialArrowView.Owner().SetActive(false);
}

} // namespace Vorsk::Shared
