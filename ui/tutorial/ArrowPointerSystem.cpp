#include "ui/tutorial/ArrowPointerSystem.h"

#include "engine/stage/Camera.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Stage.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Shared
{

namespace
{

void PointAt(Engine::Vec2f pixel, Engine::Object& arrow, const Engine::Camera& cam, Engine::Vec2f offset)
{
    // On wide screens nothing is larger than on a phone of 9:16.
    const float width = std::min(cam.PixelSize().x, cam.PixelSize().y * 9 / 16);
    const Engine::Vec2f place =
        Engine::Canvas::FromScreen(arrow.Stage().Screen, pixel - offset * (width / 1920));
    arrow.SetWorldPosition({place.x, place.y, 0});
}

} // namespace

void ArrowPointerSystem::ShowArrowPointerWorldToScreen(Engine::Object& go, const Engine::Camera& cam,
                                                       Engine::Vec2f offset, float angle)
{
    EnableArrow(
        [&arrow = _tutorialArrowView.self->Owner(), target = Engine::Ref(go), &cam, offset]
        {
            if (target)
                PointAt(cam.ToScreen(target->WorldPosition()), arrow, cam, offset);
        },
        angle);
}

void ArrowPointerSystem::ShowArrowPointerOnScreen(Engine::Object& go, const Engine::Camera& cam,
                                                  Engine::Vec2f offset, float angle)
{
    EnableArrow(
        [&arrow = _tutorialArrowView.self->Owner(), target = Engine::Ref(go), &cam, offset]
        {
            if (!target)
                return;
            const Engine::Vec3f place = target->WorldPosition();
            PointAt(Engine::Canvas::ToScreen(target->Stage().Screen, {place.x, place.y}), arrow, cam, offset);
        },
        angle);
}

void ArrowPointerSystem::EnableArrow(std::function<void()> follow, float angle)
{
    _showingArrow = true;
    _tutorialArrowView.Owner().SetActive(true);
    _tutorialArrowView.self->Owner().LocalRotation = {0, 0, -angle};
    _tutorialArrowView.Follow = std::move(follow);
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
