#include "ThreadClock.h"
#include "engine/stage/RenderQueue.h"
#include "world/yard/YardStage.h"

#include <benchmark/benchmark.h>

#include <chrono>

namespace Vorsk::World
{

namespace
{

struct Garden : YardStage
{
    explicit Garden(int guests)
    {
        auto& pets = Services.Get<HomeView>();
        Root.Get<WorldGeometryContainer>().HousePlaceholder->SetActive(false);
        pets.Init(*Players.Player.pet);
        for (int guest = 0; guest < guests; ++guest)
            pets.SetUpCollectedPet(KnownPlayers::Profile(10 + guest));
    }

    void Run()
    {
        Stage.Step(std::chrono::milliseconds(16));
        Queue.Clear();
        Stage.Draw(Queue);
        Queue.Sort();
    }

    Engine::RenderQueue Queue;
};

} // namespace

// A frame in which only the garden itself moves. It may take 1 ms.
static void Rest(benchmark::State& state)
{
    Garden garden(0);
    for (auto _ : state)
        garden.Run();
}
BENCHMARK(Rest)->Unit(benchmark::kMicrosecond);

// Ten guests, and one who comes back again and again with hearts and all. The slowest frame may take 4 ms.
static void RescueInAFullYard(benchmark::State& state)
{
    QuickestFrames quickest;
    for (auto _ : state)
    {
        Garden garden(10);
        garden.Run();
        auto& pets = garden.Services.Get<HomeView>();
        Engine::TaskScope tasks;
        tasks.Start(pets.NonPlayerPetLeaveAnimation(13, Shared::Online::PetType::Cat, false));
        std::vector<ThreadClock::duration> frames;
        for (int frame = 0; frame < 600; ++frame)
        {
            if (frame == 260)
                tasks.Start(pets.NonPlayerPetArriveAnimation(KnownPlayers::Profile(23)));
            const ThreadClock::time_point start = ThreadClock::now();
            garden.Run();
            frames.push_back(ThreadClock::now() - start);
        }
        quickest.Add(frames);
    }
    state.counters["slowest frame, ms"] = quickest.SlowestMilliseconds();
}
BENCHMARK(RescueInAFullYard)->Unit(benchmark::kMillisecond)->Iterations(5);

} // namespace Vorsk::World
