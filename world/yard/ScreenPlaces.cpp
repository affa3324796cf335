#include "world/yard/ScreenPlaces.h"

#include "engine/stage/Canvas.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"

#include <algorithm>

namespace Vorsk::World
{

void ScreenPlace::OnCreate()
{
    Place();
    _resized = Stage().Screen.Resized.Connect([this] { Place(); });
}

void ShortScreenRise::Place()
{
    constexpr float longPhone = Engine::ReferenceScreen.x * 19.5f / 9;
    const float height = Engine::Canvas::FromScreen(Stage().Screen, Stage().Screen.Size).y;
    const float missing = (longPhone - height) / (longPhone - Engine::ReferenceScreen.y);
    Owner().LocalPosition.y = Height * std::clamp(missing, 0.0f, 1.0f);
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
