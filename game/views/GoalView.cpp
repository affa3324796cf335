/*
 * Fills the display of one goal: its icon, put together from one or more pictures, and its count,
 * which gives way to the done mark at zero.
 */
#include "game/views/GoalView.h"

#include "engine/stage/Object.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/Tween.h"
#include "game/views/GridItemView.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Game
{

namespace
{

constexpr int aboveItsPanel = 110;

} // namespace

void GoalView::AddPicture(Engine::Asset<Engine::Sprite> look, Engine::Vec2f middle, float size)
{
    // The longer side in world units. A sprite of 200 by 100 pixels at 100 per unit is 2 long, so
    // a size of 1 scales it by 0.5 and keeps its proportions.
    const float own = std::max(look->Size.x, look->Size.y) / look->PixelsPerUnit;
    Engine::Object& icon = Picture->AddChild("Icon");
    icon.LocalPosition = {middle.x, middle.y, 0};
    icon.LocalScale = Engine::Vec3f{1, 1, 1} * (size / own);
    auto& picture = icon.Add<Engine::SpriteRenderer>();
    picture.Picture = std::move(look);
    picture.SortingLayer = ParticlesLayer;
    picture.SortingOrder = aboveItsPanel;
}

void GoalView::SetCount(int missing)
{
    const std::string count = std::to_string(missing);
    // An unchanged count returns here, so repeated calls do not make the picture jump.
    if (Count->Content == count)
        return;
    Count->Content = count;
    Engine::FinishTweens(*Picture);
    Engine::PunchScale(*Picture, {0.24f, 0.24f, 0}, 0.3f, 4, 0.3f);
    Count->Owner().SetActive(missing > 0);
    Done->SetActive(missing <= 0);
}

} // namespace Vorsk::Game
