#include "ThreadClock.h"
#include "app/PlayedGame.h"
#include "engine/stage/RenderQueue.h"
#include "engine/stage/interface/ScrollView.h"
#include "people/social/SocialContactRequestView.h"
#include "people/social/SocialContactView.h"
#include "people/social/SocialScreenView.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/WorldScene.h"
#include "world/screens/MetaNavigationController.h"
#include "world/social/SocialScreenController.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <string>
#include <vector>

namespace Vorsk::World
{

using namespace Shared;

namespace
{

// The friends' page of somebody whom everybody knows.
class Crowd
{
public:
    Crowd()
    {
        Game.GivePet();
        Game.Get<ILevelProgressionManager>().SetCurrentLevel(20);
        Game.Get<Engine::TaskScope>().Start(Game.Root->Scenes().LoadWorldAsync(nullptr));
        Game.StepUntilIn("World");
        Game.StepUntil([&] { return !Get<WorldInputToggler>().IsAnythingLocked(); });
        Game.Get<Engine::TaskScope>().Start(Get<MetaNavigationController>().NavigateTo(MetaScreenId::Social));
        Game.Step(60);
    }

    template <class T>
    T& Get()
    {
        return dynamic_cast<WorldScene&>(*Game.Root->Scenes().Scene()).Services().Get<T>();
    }

    static Online::UserProfile Player(int number)
    {
        return {
            .id = number,
            .name = "Player " + std::to_string(number),
            .country = "DE",
            .avatar = Online::PlayerAvatar{.headId = 5, .skinToneId = 1 + number % 9, .hairId = number % 29},
            .pet = Online::PlayerPet{.type = number % 2 == 0 ? Online::PetType::Cat : Online::PetType::Dog},
            .level = number};
    }

    // Flings it, as fast as a finger can.
    void Scroll(benchmark::State& state, Engine::ScrollView& list)
    {
        QuickestFrames quickest;
        for (auto _ : state)
        {
            std::vector<ThreadClock::duration> frames;
            list.SetPosition({0, 1});
            for (int frame = 0; frame <= 120; ++frame)
            {
                list.Velocity = {0, 12'000};
                const ThreadClock::time_point start = ThreadClock::now();
                Game.Root->Stage().Step(std::chrono::milliseconds(16));
                _queue.Clear();
                Game.Root->Stage().Draw(_queue);
                _queue.Sort();
                frames.push_back(ThreadClock::now() - start);
            }
            quickest.Add(frames);
        }
        state.counters["slowest frame, ms"] = quickest.SlowestMilliseconds();
    }

    PlayedGame Game;

private:
    Engine::RenderQueue _queue;
};

} // namespace

// The slowest frame of either may take 4 ms.
static void ScrollThroughFriends(benchmark::State& state)
{
    Crowd crowd;
    SocialContactView& page = crowd.Get<SocialContactView>();
    page.EnsureCapacity(200);
    for (int place = 0; place < 200; ++place)
        page.SetSlotData(place, Online::PetType::Cat, Crowd::Player(place + 1), -1);
    crowd.Game.Step(30);
    crowd.Scroll(state, page.friendList->Owner().Parent()->Get<Engine::ScrollView>());
}
BENCHMARK(ScrollThroughFriends)->Unit(benchmark::kMillisecond)->Iterations(5);

static void ScrollThroughRequests(benchmark::State& state)
{
    Crowd crowd;
    SocialContactRequestView& page = crowd.Get<SocialContactRequestView>();
    crowd.Get<SocialScreenController>().ShowTab(SocialTab::Requests);
    for (int place = 0; place < 30; ++place)
    {
        page.CreateRequestItem({101, place});
        page.UpdateItemData({101, place}, Crowd::Player(place + 1), {});
    }
    crowd.Game.Step(30);
    crowd.Scroll(state, page.requestListContainer->Owner().Parent()->Get<Engine::ScrollView>());
}
BENCHMARK(ScrollThroughRequests)->Unit(benchmark::kMillisecond)->Iterations(5);

} // namespace Vorsk::World
