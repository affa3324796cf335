/*
 * Fits the camera on its object to the height of the canvas, at creation and whenever the screen
 * is resized.
 */
#include "ui/screen/CanvasCamera.h"

#include "engine/stage/Camera.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"

namespace Vorsk::Shared
{

void CanvasCamera::OnCreate()
{
    FitScreen();
    _resized = Stage().Screen.Resized.Connect([this] { FitScreen(); });
}

void CanvasCamera::FitScreen()
{
    const Engine::Screen& screen = Stage().Screen;
    // Size is half the height of the view: at 0.01 units a pixel, a canvas 1920 high gives 1920 *
    // 0.01 / 2 = 9.6.
    Owner().Get<Engine::Camera>().Size =
        Engine::Canvas::FromScreen(screen, screen.Size).y * Engine::UnitsPerPixel / 2;
}

} // namespace Vorsk::Shared
