#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <benchmark/benchmark.h>

using namespace Engine;

namespace
{

Task<int> AnswerAsync(int value)
{
    co_return value;
}

// Under 50 ns.
void StartAndFinishATask(benchmark::State& state)
{
    int value = 0;
    for (auto _ : state)
    {
        const Task<int> task = AnswerAsync(++value);
        benchmark::DoNotOptimize(task.IsDone());
    }
}
BENCHMARK(StartAndFinishATask);

// Under 20 ns.
void RaiseAnEventWithThreeHandlers(benchmark::State& state)
{
    Event<int> event;
    int sum = 0;
    const auto add = [&sum](int value) { sum += value; };
    const Connection first = event.Connect(add);
    const Connection second = event.Connect(add);
    const Connection third = event.Connect(add);
    for (auto _ : state)
        event.Raise(1);
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(RaiseAnEventWithThreeHandlers);

} // namespace
