#include "game/hud/TopBarMask.h"

#include "engine/stage/Canvas.h"
#include "engine/stage/Stage.h"

namespace Vorsk::Game
{

void TopBarMask::OnLateUpdate()
{
    const auto inWorld = [this](Engine::Vec2f corner)
    {
        const Engine::Vec3f place = topBarBackground->Owner().World().Point({corner.x, corner.y});
        return Camera->ToWorld(Engine::Canvas::ToScreen(Stage().Screen, {place.x, place.y}));
    };
    const Engine::Vec3f lowerLeft = inWorld(topBarBackground->LowerLeft());
    const Engine::Vec3f upperRight = inWorld(topBarBackground->UpperRight());
    Owner().SetWorldPosition((lowerLeft + upperRight) * 0.5f);
    Owner().LocalScale = {upperRight.x - lowerLeft.x, upperRight.y - lowerLeft.y, 1};
}

} // namespace Vorsk::Game
