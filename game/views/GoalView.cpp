#include "game/views/GoalView.h"

#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "game/views/GridItemView.h"

#include <algorithm>

namespace Vorsk::Game
{

namespace
{

constexpr int aboveItsPanel = 110;

Engine::Box BoundsOf(const std::vector<Engine::Drawable*>& parts)
{
    Engine::Box all = parts.front()->Bounds();
    for (const Engine::Drawable* part : parts)
    {
        const Engine::Box box = part->Bounds();
        all.Min = {std::min(all.Min.x, box.Min.x), std::min(all.Min.y, box.Min.y)};
        all.Max = {std::max(all.Max.x, box.Max.x), std::max(all.Max.y, box.Max.y)};
    }
    return all;
}

} // namespace

void GoalView::AddPicture(const Engine::Object& look, Engine::Vec2f middle, float size)
{
    Engine::Object& picture = Stage().Instantiate(look, *Picture);
    const auto parts = picture.AllInTree<Engine::Drawable>(Engine::Inactive::Skip);
    if (parts.empty())
        return;
    for (Engine::Drawable* part : parts)
    {
        part->SortingLayer = ParticlesLayer;
        part->SortingOrder = std::clamp(part->SortingOrder, -5, 5) + aboveItsPanel;
        part->Masking = Engine::Masking::None;
    }

    const Engine::Affine place = Picture->World();
    const float cell = (place.Point({1, 0, 0}) - place.Origin).Length();
    const Engine::Box whole = BoundsOf(parts);
    const Engine::Vec2f own = whole.Max - whole.Min;
    picture.LocalScale = picture.LocalScale * (size * cell / std::max(own.x, own.y));
    const Engine::Box fitted = BoundsOf(parts);
    const Engine::Vec2f away = (fitted.Min + fitted.Max) * 0.5f;
    picture.SetWorldPosition(picture.WorldPosition() + place.Point({middle.x, middle.y, 0}) -
                             Engine::Vec3f{away.x, away.y, 0});
}

void GoalView::SetCount(int missing)
{
    const std::string count = std::to_string(missing);
    if (Count->Content == count)
        return;
    Count->Content = count;
    Engine::FinishTweens(*Picture);
    Engine::PunchScale(*Picture, {0.24f, 0.24f, 0}, 0.3f, 4, 0.3f);
    Count->Owner().SetActive(missing > 0);
    Done->SetActive(missing <= 0);
}

} // namespace Vorsk::Game
