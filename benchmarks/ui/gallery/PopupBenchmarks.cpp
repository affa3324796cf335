/*
 * Fills a popup from the kit with rewards until it has 200 objects, then makes, shows and destroys
 * copies of it. What counts is the slowest single frame of all rounds, taken with a clock of its
 * own. The library's own time covers a whole round of thirty frames.
 */
#include "ThreadClock.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Content.h"
#include "engine/stage/Rect.h"
#include "engine/stage/RenderQueue.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Text.h"
#include "ui/gallery/KitGallery.h"
#include "ui/popups/Popup.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

namespace Vorsk::Shared
{

// A popup with 200 objects, from its template until it rests. The slowest frame is to stay under 4 ms of this
// thread's time.
static void OpenFullPopup(benchmark::State& state)
{
    KitGallery kit(Engine::ContentFolder());
    Engine::Stage& stage = kit.Gallery().Stage;
    Engine::Assets& assets = kit.Gallery().Assets;
    Engine::Object& canvas = stage.Root().AddChild("Popups");
    canvas.Add<Engine::Rect>();
    canvas.Add<Engine::Canvas>().Order = 20;
    Engine::Object& model = stage.Instantiate(assets.Load<Engine::Template>("kit/StatusPopup"), canvas);
    Engine::Object& content = *model.Get<Popup>().Content;
    // Items are added whole, so the count may end a little above 200.
    while (model.AllInTree<Engine::Rect>().size() < 200)
        stage.Instantiate(assets.Load<Engine::Template>("kit/RewardItem"), content);

    Engine::RenderQueue queue;
    ThreadClock::duration slowest{};
    for (auto _ : state)
    {
        // Starts before the copy is made, so the first frame includes making and showing it.
        ThreadClock::time_point before = ThreadClock::now();
        Popup& popup = stage.Instantiate(model, canvas).Get<Popup>();
        popup.Show();
        // Thirty frames are 480 ms of stage time for the popup to come to rest.
        for (int frame = 0; frame < 30; ++frame)
        {
            stage.Step(std::chrono::milliseconds(16));
            queue.Clear();
            stage.Draw(queue);
            queue.Sort();
            slowest = std::max(slowest, ThreadClock::now() - before);
            before = ThreadClock::now();
        }
        // Lies after the last look at the clock, so it isn't part of any frame of this popup.
        popup.Owner().Destroy();
    }
    state.counters["slowest frame, ms"] = ThreadClock::Milliseconds(slowest);
}
BENCHMARK(OpenFullPopup)->Unit(benchmark::kMicrosecond)->Iterations(50);

} // namespace Vorsk::Shared
