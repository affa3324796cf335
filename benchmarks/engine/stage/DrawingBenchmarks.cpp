/*
 * Builds a thousand sprites on three sorting layers, then moves them all in each round, steps the
 * stage and fills and sorts a render queue. The queue lives through all rounds and is cleared
 * before each draw, so it holds one frame at a time. Nothing is passed on to a renderer.
 */
#include "engine/stage/Object.h"
#include "engine/stage/RenderQueue.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/Stage.h"

#include <benchmark/benchmark.h>

#include <array>

namespace Engine
{

// All that the game itself does to draw a frame, before the graphics library takes over. To stay under 2 ms.
static void QueueThousandMovingSprites(benchmark::State& state)
{
    Stage stage;
    stage.SortingLayers = {"Back", "Items", "Overlay"};
    std::array<Asset<Sprite>, 3> pictures;
    for (auto& picture : pictures)
        picture = std::make_shared<Sprite>(Sprite{.Texture = std::make_shared<Texture>(1, 1)});
    std::vector<Object*> objects;
    for (std::size_t index = 0; index < 1000; ++index)
    {
        Object& object = stage.Root().AddChild("Sprite");
        auto& renderer = object.Add<SpriteRenderer>();
        // Six neighbours run through all pairs of layer and order: index 4 gets "Items" and 0,
        // index 5 "Overlay" and 1. The picture follows the layer, so a layer has just one.
        renderer.SortingLayer = stage.SortingLayers[index % 3];
        renderer.SortingOrder = static_cast<int>(index % 2);
        renderer.Picture = pictures[index % 3];
        objects.push_back(&object);
    }

    RenderQueue queue;
    float time = 0;
    for (auto _ : state)
    {
        time += 0.016f;
        // Index 40 gives 40 % 37 = 3, so in the second round, at 0.032, its x is 0.096.
        for (std::size_t index = 0; index < objects.size(); ++index)
            objects[index]->LocalPosition = {static_cast<float>(index % 37) * time, time, 0};
        stage.Step(std::chrono::milliseconds(16));
        queue.Clear();
        stage.Draw(queue);
        queue.Sort();
    }
    state.counters["calls"] = static_cast<double>(queue.Pieces().size());
}
BENCHMARK(QueueThousandMovingSprites)->Unit(benchmark::kMicrosecond);

} // namespace Engine
