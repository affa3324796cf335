/*
 * Times an interface in use: a long list at rest, a popup that opens, and the question whether a
 * touch is over the interface. All three work on the stage that LongList builds. The first two
 * step, draw and sort frames without a renderer, while the third only asks the event system.
 */
#include "ThreadClock.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Content.h"
#include "engine/stage/Font.h"
#include "engine/stage/Rect.h"
#include "engine/stage/RenderQueue.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/EventSystem.h"
#include "engine/stage/interface/Interface.h"
#include "engine/stage/interface/Layout.h"
#include "engine/stage/interface/ScrollView.h"

#include <benchmark/benchmark.h>

#include <algorithm>

namespace Engine
{

namespace
{

// A list of a hundred buttons in front of a world of a thousand pictures.
class LongList
{
public:
    // The loaders and component types come first, since the font and the templates are taken from
    // them. The step at the end takes the work for the new objects out of the first measured
    // round.
    LongList()
    {
        AddDrawing(components);
        AddInterface(components);
        AddPictures(assets, ContentFolder());
        AddTemplates(assets, ContentFolder(), components);
        stage.DefaultFont = assets.Get<Font>("round");
        events = &stage.Root().AddChild("Events").Add<EventSystem>();
        for (int index = 0; index < 1000; ++index)
            stage.Root().AddChild("Sprite").Add<SpriteRenderer>();
        Object& canvas = stage.Root().AddChild("Canvas");
        canvas.Add<Rect>();
        canvas.Add<Canvas>();
        Object& list = stage.Instantiate(assets.Get<Template>("ui/ScrollView"), canvas);
        // Buttons belong below the object that the scroll view names as its content, not below the
        // list itself. The template must have a ScrollView with its Content set, as neither is
        // checked here.
        Object& content = list.FindInTree<ScrollView>()->Content->Owner();
        for (int index = 0; index < 100; ++index)
            stage.Instantiate(assets.Get<Template>("ui/Button"), content);
        stage.Step(std::chrono::milliseconds(16));
    }

    // Members are destroyed in reverse order, so the stage goes before the component types and the
    // assets. The pointer to the events leads into the stage and is good only as long as that
    // object lives.
    Assets assets;
    ComponentRegistry components;
    Stage stage;
    EventSystem* events;
};

} // namespace

// To stay under a millisecond.
static void ShowLongList(benchmark::State& state)
{
    LongList list;
    RenderQueue queue;
    for (auto _ : state)
    {
        list.stage.Step(std::chrono::milliseconds(16));
        queue.Clear();
        list.stage.Draw(queue);
        queue.Sort();
    }
    state.counters["calls"] = static_cast<double>(queue.Pieces().size());
}
BENCHMARK(ShowLongList)->Unit(benchmark::kMicrosecond);

// A popup of 200 objects, from its template to its tenth frame. The slowest is to stay under 4 ms of this
// thread's time.
static void OpenPopup(benchmark::State& state)
{
    LongList list;
    Object& model = list.stage.Root().AddChild("Model");
    // The model is only a pattern and stays switched off. Each copy is switched on once it is
    // made.
    model.SetActive(false);
    model.Add<Rect>().SizeDelta = {900, 1400};
    model.Add<LayoutGroup>();
    // The model's own Rect counts too, and rows are added whole, so the result can pass 200. With
    // 7 in a row, 28 rows would give 197 and 29 rows 204.
    while (model.AllInTree<Rect>().size() < 200)
        list.stage.Instantiate(list.assets.Get<Template>("gallery/Row"), model)
            .FindPath("Name")
            ->Get<Text>()
            .Content = "A name";

    Object& canvas = list.stage.Root().AddChild("Popups");
    canvas.Add<Rect>();
    canvas.Add<Canvas>();
    RenderQueue queue;
    ThreadClock::duration slowest{};
    for (auto _ : state)
    {
        // The clock starts before the copy is made, so the first of the ten frames carries the
        // cost of making and showing the popup.
        ThreadClock::time_point before = ThreadClock::now();
        Object& popup = list.stage.Instantiate(model, canvas);
        popup.SetActive(true);
        for (int frame = 0; frame < 10; ++frame)
        {
            list.stage.Step(std::chrono::milliseconds(16));
            queue.Clear();
            list.stage.Draw(queue);
            queue.Sort();
            slowest = std::max(slowest, ThreadClock::now() - before);
            // Read anew, so that the comparison above doesn't count towards the next frame.
            before = ThreadClock::now();
        }
        // This comes after the last look at the clock. Whatever it leaves for the next step falls
        // into the first frame of the next popup.
        popup.Destroy();
    }
    state.counters["slowest frame, ms"] = ThreadClock::Milliseconds(slowest);
}
BENCHMARK(OpenPopup)->Unit(benchmark::kMicrosecond)->Iterations(100);

// The board asks in every frame of a touch whether it is over the interface. To stay under 0.1 ms.
static void FindWhatIsTouched(benchmark::State& state)
{
    LongList list;
    // The touch is not released, so it is still down in every round. The step lets the stage take
    // it in before the first question.
    list.stage.Input.Press(0, {540, 960});
    list.stage.Step(std::chrono::milliseconds(16));
    for (auto _ : state)
        benchmark::DoNotOptimize(list.events->IsOver(0));
}
BENCHMARK(FindWhatIsTouched)->Unit(benchmark::kMicrosecond);

} // namespace Engine
