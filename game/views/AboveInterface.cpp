/*
 * On each late update, moves and scales its owner so that one unit below it covers as much of the
 * canvas as one world unit does through Camera.
 */
#include "game/views/AboveInterface.h"

#include "engine/stage/Canvas.h"
#include "engine/stage/Stage.h"

namespace Vorsk::Game
{

void AboveInterface::OnLateUpdate()
{
    const auto onCanvas = [this](Engine::Vec3f world)
    { return Engine::Canvas::FromScreen(Stage().Screen, Camera->ToScreen(world)); };
    const Engine::Vec2f middle = onCanvas({});
    // If world x 0 and 1 land at 400 and 480 on the canvas, the scale is 80.
    const float size = onCanvas({1, 0, 0}).x - middle.x;
    Owner().SetWorldPosition({middle.x, middle.y, 0});
    Owner().LocalScale = {size, size, 1};
}

} // namespace Vorsk::Game
