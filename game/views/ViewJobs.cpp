/*
 * Runs animations that concern the whole board: ordered groups of jobs, the squash of a landing
 * piece, and the fall of the pieces into a new level. LiftItems has to come before
 * DropInItemsAsync, since the second takes away the same height that the first has added. Each
 * piece that ends its fall starts its own landing.
 */
#include "game/views/ViewJobs.h"

#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/CellGrid.h"

#include <map>
#include <optional>
#include <utility>

namespace Vorsk::Game
{

Engine::Task<> ExecuteJobsAsync(SwitcherGridView& view, std::vector<ViewJob> jobs)
{
    // The map sorts by order: jobs with 2, 0, 2 run as the 0 alone, then both 2s together. It
    // lives until the last group has ended, and with it whatever the functions of the jobs have
    // captured.
    std::map<int, std::vector<ViewJob>> groups;
    for (ViewJob& job : jobs)
        groups[job.ExecutionOrder].push_back(std::move(job));
    for (const auto& [order, group] : groups)
    {
        std::vector<Engine::Task<>> tasks;
        for (const ViewJob& job : group)
            tasks.push_back(job.ExecuteAsync(view));
        co_await Engine::WhenAll(std::move(tasks));
    }
}

Engine::Task<> LandItemAsync(SwitcherGridView& view, const Switcher::GridItem& item, float duration)
{
    struct Pose
    {
        float Width;
        float Height;
        float Y;
    };
    // The first offset is half the lost height, (1 - 0.9275) / 2 = 0.03625, so a piece one unit
    // high and drawn around its middle keeps its foot in place. Each pose takes half the duration:
    // 0.12 seconds give 0.18 in all.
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
        // The three tweens take equally long, so waiting for one is enough.
        const Engine::Tween move = Engine::MoveYTo(visual, pose.Y, duration / 2);
        co_await move;
        // The view may have gone during the wait, so it is asked again before each further use.
        if (!landed)
            co_return;
    }
    landed->LandingJobActive = false;
}

namespace
{

// The sign turns with the board, so on one that is upside down the pieces enter from the opposite
// end.
float EntryHeight(const SwitcherGridView& view)
{
    const auto height = static_cast<float>(view.Grid().Height());
    return view.IsZandor() ? -height : height;
}

// Lifting and dropping share this choice, so that they move the same pieces. Static items and
// those under an overlay stay where they are.
template <class Action>
void ForItemsThatDropIn(SwitcherGridView& view, Action action)
{
    const Switcher::CellGrid& grid = view.Grid();
    for (int y = 0; y < grid.Height(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
        {
            const Switcher::GridCell& cell = *grid.Get(x, y);
            GridItemView* item = cell.Item && !cell.Item->IsStatic() && !cell.Overlay
                                     ? view.Views.GetGridItemView(*cell.Item)
                                     : nullptr;
            if (item)
                action(*cell.Item, *item->ViewTransform);
        }
}

} // namespace

void LiftItems(SwitcherGridView& view)
{
    ForItemsThatDropIn(view, [height = EntryHeight(view)](const Switcher::GridItem&, Engine::Object& visual)
                       { visual.LocalPosition.y += height; });
}

Engine::Task<> DropInItemsAsync(SwitcherGridView& view)
{
    constexpr float fallSeconds = 0.28f;
    constexpr float rowDelay = 0.035f;
    constexpr float columnDelay = 0.012f;
    constexpr float landingSeconds = 0.12f;

    std::optional<Engine::Tween> last;
    ForItemsThatDropIn(view,
                       [&, height = EntryHeight(view)](const Switcher::GridItem& item, Engine::Object& visual)
                       {
                           // A piece at column 3 of row 2 starts after 0.07 + 0.036 = 0.106
                           // seconds.
                           const float delay = rowDelay * item.Position.y + columnDelay * item.Position.x;
                           last = Engine::MoveYTo(visual, visual.LocalPosition.y - height, fallSeconds)
                                      .After(delay)
                                      .Ease(Engine::Ease::InQuad)
                                      .OnComplete([&view, &item]
                                                  { view.Start(LandItemAsync(view, item, landingSeconds)); });
                       });
    // Empty when no piece drops. Otherwise this waits for the fall of the piece visited last; the
    // landings run on by themselves.
    if (last)
        co_await *last;
}

} // namespace Vorsk::Game
