/*
 * Opens the gallery page with the people on it and times its frames: step, draw and sort, without
 * a renderer. The counters describe the last frame, which is still in the queue after the loop.
 */
#include "engine/stage/Content.h"
#include "engine/stage/RenderQueue.h"
#include "engine/stage/Stage.h"
#include "engine/stage/gallery/GalleryPages.h"
#include "ui/gallery/AvatarPages.h"
#include "ui/gallery/KitGallery.h"

#include <benchmark/benchmark.h>

#include <chrono>

namespace Vorsk::Shared
{

// Sixty of them are to stay under 3 ms a frame, so a hundred under 5.
static void WatchHundredPeople(benchmark::State& state)
{
    KitGallery kit(Engine::ContentFolder());
    Engine::Stage& stage = kit.Gallery().Stage;
    Engine::GalleryPages& pages = kit.Gallery().Pages();
    // Opens page after page until the right one is in the tree, so its place in the gallery may
    // change. One of the pages has to have it.
    for (int page = 0; !stage.Root().FindInTree<PeoplePage>(); ++page)
        pages.Open(page);

    Engine::RenderQueue queue;
    for (auto _ : state)
    {
        stage.Step(std::chrono::milliseconds(16));
        queue.Clear();
        stage.Draw(queue);
        queue.Sort();
    }
    state.counters["pictures"] = static_cast<double>(queue.Vertices().size()) / 4;
    state.counters["calls"] = static_cast<double>(queue.Pieces().size());
}
BENCHMARK(WatchHundredPeople)->Unit(benchmark::kMicrosecond);

} // namespace Vorsk::Shared
