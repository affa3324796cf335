#include "ui/tutorial/ArrowPointerSystem.h"

#include "engine/stage/Camera.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Stage.h"

#include <algorithm>

namespace Vorsk::Shared
{

void ArrowPointerSystem::ShowArrowPointerWorldToScreen(const Engine::Object& go, const Engine::Camera& cam,
                                                       Engine::Vec2f offset, float angle)
{
    EnableArrow(cam.ToScreen(go.WorldPosition()), cam, offset, angle);
}

void ArrowPointerSystem::ShowArrowPointerOnScreen(const Engine::Object& go, const Engine::Camera& cam,
                                                  Engine::Vec2f offset, float angle)
{
    const Engine::Vec3f place = go.WorldPosition();
    EnableArrow(Engine::Canvas::ToScreen(go.Stage().Screen, {place.x, place.y}), cam, offset, angle);
}

void ArrowPointerSystem::EnableArrow(Engine::Vec2f pixel, const Engine::Camera& cam, Engine::Vec2f offset,
                                     float angle)
{
    Engine::Object& arrow = _tutorialArrowView.self->Owner();
    // On wide screens nothing is larger than on a phone of 9:16.
    const float width = std::min(cam.PixelSize().x, cam.PixelSize().y * 9 / 16);
    const Engine::Vec2f place =
        Engine::Canvas::FromScreen(arrow.Stage().Screen, pixel - offset * (width / 1920));
    _showingArrow = true;
    _tutorialArrowView.Owner().SetActive(true);
    arrow.LocalRotation = {0, 0, -angle};
    arrow.SetWorldPosition({place.x, place.y, 0});
}

void ArrowPointerSystem::HideArrowPointer()
{
    if (!_showingArrow)
        return;
    _showingArrow = false;
    _tutorialArrowView.Owner().SetActive(false);
}

} // namespace Vorsk::Shared
