/*
 * Times frames full of motion, once with particle effects and once with skeleton figures. Each
 * benchmark sets up its own stage and hands it to StepAndQueue, which runs the measured loop and
 * reports the counts of the last frame. Picture makes a sprite in memory, so no image files are
 * needed.
 */
#include "engine/stage/Stage.h"
#include "engine/stage/motion/Motion.h"
#include "engine/stage/motion/Particles.h"
#include "engine/stage/motion/Skeleton.h"

#include <benchmark/benchmark.h>

namespace Engine
{

namespace
{

Asset<Sprite> Picture()
{
    return std::make_shared<Sprite>(Sprite{.Texture = std::make_shared<Texture>(1, 1)});
}

void StepAndQueue(benchmark::State& state, Stage& stage)
{
    RenderQueue queue;
    for (auto _ : state)
    {
        stage.Step(std::chrono::milliseconds(16));
        queue.Clear();
        stage.Draw(queue);
        queue.Sort();
    }
    // A picture has four corners, so 400 vertices are 100 pictures.
    state.counters["pictures"] = static_cast<double>(queue.Vertices().size()) / 4;
    state.counters["calls"] = static_cast<double>(queue.Pieces().size());
}

} // namespace

// A busy board. To stay under 1 ms.
static void PlayHundredEffects(benchmark::State& state)
{
    Stage stage;
    ParticleEffect effect;
    effect.Pictures = {Picture()};
    effect.Loops = true;
    effect.Rate = 20;
    effect.Speed = ValueRange::Between(1, 3);
    effect.Spin = ValueRange::Between(-90, 90);
    // Size and opacity share one curve: from 0 up to 1 in the first fifth of a life, then down to
    // 0 at its end.
    effect.SizeOverLife = effect.OpacityOverLife = {{{0, 0, 0, 0}, {0.2f, 1, 0, 0}, {1, 0, 0, 0}}};
    for (int index = 0; index < 100; ++index)
        stage.Root().AddChild("Effect").Add<ParticleSystem>().Effect = effect;
    // Lets 1.6 seconds pass first, so that the loop doesn't measure effects that have only just
    // begun.
    for (int frame = 0; frame < 100; ++frame)
        stage.Step(std::chrono::milliseconds(16));
    StepAndQueue(state, stage);
}
BENCHMARK(PlayHundredEffects)->Unit(benchmark::kMicrosecond);

static void PlayThirtyFigures(benchmark::State& state)
{
    Assets assets;
    // Answers every name with the same picture. It has to be set before the skeleton is loaded,
    // which may ask for its sprites.
    assets.SetLoader<Sprite>([picture = Picture()](const std::string&) { return picture; }, nullptr);
    AddSkeletons(assets, "content");
    const auto fox = assets.Get<SkeletonData>("fox");
    Stage stage;
    for (int index = 0; index < 30; ++index)
    {
        auto& figure = stage.Root().AddChild("Figure").Add<Skeleton>();
        // All thirty figures share this one set of data.
        figure.Data = fox;
        figure.Animation = "Walk";
    }
    StepAndQueue(state, stage);
}
BENCHMARK(PlayThirtyFigures)->Unit(benchmark::kMicrosecond);

} // namespace Engine
