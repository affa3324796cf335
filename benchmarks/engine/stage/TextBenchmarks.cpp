#include "ThreadClock.h"
#include "engine/stage/Content.h"
#include "engine/stage/Object.h"
#include "engine/stage/RenderQueue.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Text.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <thread>

namespace Engine
{

namespace
{

constexpr const char* names[] = {"Zoë Müller", "Владимир", "محمد علي",  "प्रिया शर्मा", "สมชาย ใจดี",
                                 "王小明",     "さくら",   "דניאל לוי", "김민준",     "Rex & Mia"};

Asset<Font> LoadFont()
{
    Assets assets;
    AddPictures(assets, ContentFolder());
    return assets.Get<Font>("round");
}

} // namespace

// A name of a social screen, from its bytes to the places of its letters.
static void LayName(benchmark::State& state)
{
    const Asset<Font> font = LoadFont();
    for (const char* name : names)
        font->Lay(name, {}, {});
    std::size_t next = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(font->Lay(names[next++ % std::size(names)], {.FitsBox = true}, {300, 60}));
}
BENCHMARK(LayName)->Unit(benchmark::kMicrosecond);

// The first list of players from everywhere, a while after the start: fourteen scripts that are new in one
// frame. To stay under 12 ms.
static void LayNewScripts(benchmark::State& state)
{
    double quickest = 1000;
    for (auto _ : state)
    {
        const Asset<Font> font = LoadFont();
        std::this_thread::sleep_for(std::chrono::milliseconds(500));
        const ThreadClock::time_point start = ThreadClock::now();
        for (const char* name : {"محمد", "রহিম", "प्रिया", "አበበ", "გიორგი", "હર્ષ", "ਹਰਪ੍ਰੀਤ", "דניאל", "ಕಿರಣ",
                                 "សុខា", "അനു", "அருண்", "రవి", "สมชาย"})
            benchmark::DoNotOptimize(font->Lay(name, {}, {}));
        quickest = std::min(quickest, ThreadClock::Milliseconds(ThreadClock::now() - start));
    }
    state.counters["frame, ms"] = quickest;
}
BENCHMARK(LayNewScripts)->Unit(benchmark::kMillisecond)->Iterations(5);

// The letters that one frame draws when foreign names appear. To stay under 2 ms.
static void DrawNewLetters(benchmark::State& state)
{
    const Asset<Font> font = LoadFont();
    std::uint64_t frame = 0;
    char32_t next = U'\u4E00';
    for (auto _ : state)
    {
        state.PauseTiming();
        std::string text;
        for (int count = 0; count < 8; ++count, ++next)
            text += {char(0xE0 | next >> 12), char(0x80 | (next >> 6 & 0x3F)), char(0x80 | (next & 0x3F))};
        state.ResumeTiming();
        font->Lay(text, {}, {});
        font->DrawMissingLetters(++frame);
    }
}
BENCHMARK(DrawNewLetters)->Unit(benchmark::kMillisecond)->Iterations(500);

// What a screen full of labels costs in each frame. To stay under 1 ms.
static void QueueRestingLabels(benchmark::State& state)
{
    Stage stage;
    stage.DefaultFont = LoadFont();
    for (int index = 0; index < 100; ++index)
    {
        Text& text = stage.Root().AddChild("Label").Add<Text>();
        text.Content = names[std::size_t(index) % std::size(names)];
        text.Style.Outline = index % 2 == 0 ? 6 : 0;
    }
    RenderQueue queue;
    for (auto _ : state)
    {
        stage.Step(std::chrono::milliseconds(16));
        queue.Clear();
        stage.Draw(queue);
        queue.Sort();
    }
    state.counters["letters"] = double(queue.Vertices().size()) / 4;
}
BENCHMARK(QueueRestingLabels)->Unit(benchmark::kMicrosecond);

} // namespace Engine
