/*
 * Places parts of the world when they become active and again at each resize, from sizes converted
 * to the canvas. ShortScreenFit goes by the missing height, AboveLowerEdge by the safe area.
 */
#include "world/yard/ScreenPlaces.h"

#include "engine/stage/Canvas.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"

#include <algorithm>
#include <cmath>

namespace Vorsk::World
{

void ScreenPlace::OnActivate()
{
    Place();
    _resized = Stage().Screen.Resized.Connect([this] { Place(); });
}

void ShortScreenFit::Place()
{
    constexpr float longPhone = Engine::ReferenceScreen.x * 19.5f / 9;
    const float height = Engine::Canvas::FromScreen(Stage().Screen, Stage().Screen.Size).y;
    // 0 from the long phone's height up, 1 from the reference height down. Halfway it is 0.5, and
    // a FeedingScale of 0.8 then gives a scale of 0.9.
    const float missing =
        std::clamp((longPhone - height) / (longPhone - Engine::ReferenceScreen.y), 0.0f, 1.0f);
    const float scale = _isFeeding ? std::lerp(1.0f, FeedingScale, missing) : 1;
    Owner().LocalPosition.y = (_isFeeding ? FeedingHeight : Height) * missing;
    Owner().LocalScale = {scale, scale, 1};
}

void AboveLowerEdge::Place()
{
    const Engine::Screen& screen = Stage().Screen;
    const float edge = Engine::Canvas::FromScreen(screen, screen.SafeMin - screen.Size * 0.5f).y;
    Engine::Vec3f place = Owner().WorldPosition();
    place.y = edge * Engine::UnitsPerPixel + Height;
    Owner().SetWorldPosition(place);
}

} // namespace Vorsk::World
