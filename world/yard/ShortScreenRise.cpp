/*
 * Lifts its owner by a share of Height that grows as the screen gets shorter, on creation and
 * again at each resize.
 */
#include "world/yard/ShortScreenRise.h"

#include "engine/stage/Canvas.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"

#include <algorithm>

namespace Vorsk::World
{

void ShortScreenRise::OnCreate()
{
    Rise();
    _resized = Stage().Screen.Resized.Connect([this] { Rise(); });
}

void ShortScreenRise::Rise()
{
    constexpr float longPhone = Engine::ReferenceScreen.x * 19.5f / 9;
    const float height = Engine::Canvas::FromScreen(Stage().Screen, Stage().Screen.Size).y;
    const float missing = (longPhone - height) / (longPhone - Engine::ReferenceScreen.y);
    // Halfway between the two heights, a Height of 2 lifts by 1.
    Owner().LocalPosition.y = Height * std::clamp(missing, 0.0f, 1.0f);
}

} // namespace Vorsk::World
