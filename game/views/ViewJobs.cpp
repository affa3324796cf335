#include "game/views/ViewJobs.h"

#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "game/views/SwitcherGridView.h"

namespace Vorsk::Game
{

Engine::Task<> LandItemAsync(SwitcherGridView& view, const Switcher::GridItem& item, float duration)
{
    struct Pose
    {
        float Width;
        float Height;
        float Y;
    };
    static constexpr Pose poses[] = {{1.0725f, 0.9275f, -0.03625f}, {1, 1, 0.010875f}, {1, 1, 0}};

    const Engine::Ref<GridItemView> landed = view.Views.GetGridItemView(item);
    if (!landed)
        co_return;
    landed->LandingJobActive = true;
    for (const Pose& pose : poses)
    {
        Engine::Object& visual = *landed->ViewTransform;
        Engine::ScaleXTo(visual, pose.Width, duration / 2);
        Engine::ScaleYTo(visual, pose.Height, duration / 2);
        const Engine::Tween move = Engine::MoveYTo(visual, pose.Y, duration / 2);
        co_await move;
        if (!landed)
            co_return;
    }
    landed->LandingJobActive = false;
}

} // namespace Vorsk::Game
