/*
 * Times three small parts of the asynchronous base on their own: a coroutine that ends without
 * waiting, a flow held up two calls deep until its answer comes, and an event with three handlers.
 * Results go to DoNotOptimize, or the compiler could drop the work that is to be measured.
 */
#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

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

Task<int> WaitAsync(Completion<int>& answer)
{
    co_return co_await answer;
}

// Under 120 ns.
void AnswerAFlowThatWaitsInACall(benchmark::State& state)
{
    const auto flow = [](Completion<int>& answer) -> Task<> { co_await WaitAsync(answer); };
    TaskScope scope;
    for (auto _ : state)
    {
        Completion<int> answer;
        // The flow has to start before the answer is given, or there would be nothing to wait for.
        // It holds the answer by reference, so it must be done with it before the round ends.
        scope.Start(flow(answer));
        answer.Complete(1);
    }
    benchmark::DoNotOptimize(scope.IsEmpty());
}
BENCHMARK(AnswerAFlowThatWaitsInACall);

// Under 20 ns.
void RaiseAnEventWithThreeHandlers(benchmark::State& state)
{
    Event<int> event;
    int sum = 0;
    // All handlers add to one sum, so each raise with 1 adds 3.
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
