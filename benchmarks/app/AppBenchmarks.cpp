#include "ThreadClock.h"
#include "app/PlayedGame.h"
#include "economy/EndlessOffersManager.h"
#include "engine/stage/RenderQueue.h"
#include "levelstart/OutOfLivesView.h"
#include "people/avatars/editor/AvatarEditorView.h"
#include "shop/ShopScreenView.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/popups/ErrorPopupView.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <functional>
#include <string>

namespace Vorsk::Shared
{

namespace
{

// A game whose every frame is drawn but for the work of the graphics driver, and timed.
class TimedGame : public PlayedGame
{
public:
    // The slowest frame so far, named for what went on.
    void Play(benchmark::State& state, const std::string& what, const std::function<void()>& begin,
              const std::function<bool()>& isOver)
    {
        ThreadClock::duration slowest{};
        ThreadClock::time_point before = ThreadClock::now();
        begin();
        for (int after = 0, frame = 0; after < 60; after += isOver() ? 1 : 0)
        {
            if (++frame == 60 * 60)
                return state.SkipWithError((what + " never ends").c_str());
            Step();
            _queue.Clear();
            Root->Stage().Draw(_queue);
            _queue.Sort();
            const ThreadClock::time_point now = ThreadClock::now();
            slowest = std::max(slowest, now - before);
            before = now;
        }
        double& counter = state.counters[what + ", ms"].value;
        counter = std::max(counter, ThreadClock::Milliseconds(slowest));
    }

    template <class View>
    bool IsShown()
    {
        const View* view = Root->Stage().Root().FindInTree<View>();
        return view && view->Owner().IsActive();
    }

private:
    Engine::RenderQueue _queue;
};

} // namespace

// The slowest frame on each part of the way, in this thread's time. None is to take longer than 16 ms.
static void StartAndChangeScenes(benchmark::State& state)
{
    for (auto _ : state)
    {
        const ThreadClock::time_point start = ThreadClock::now();
        TimedGame game;
        state.counters["before the first frame, ms"] = ThreadClock::Milliseconds(ThreadClock::now() - start);
        const auto isUncoveredIn = [&](const std::string& scene)
        { return game.Root->Scenes().Name() == scene && !game.Get<LoadingScreen>().Owner().IsActive(); };
        game.Play(
            state, "consent", [] {}, [&] { return game.Consent() != nullptr; });
        game.Play(
            state, "to the first level", [&] { game.Consent()->Accept_Click(); },
            [&] { return isUncoveredIn("Game"); });
        const auto goHome = [&](int level)
        {
            game.Get<ILevelProgressionManager>().SetCurrentLevel(level);
            const Engine::Task<> change = game.Root->Scenes().LoadWorldAsync(nullptr);
        };
        game.Play(
            state, "pet creator", [&] { goHome(2); }, [&] { return game.IsShown<PetCreatorView>(); });
        game.GivePet();
        game.Get<IUserProfileManager>().SaveAvatar("", {});
        game.Play(
            state, "avatar editor", [&] { goHome(11); }, [&] { return game.IsShown<AvatarEditorView>(); });
        game.GivePet();
        // Else they would lie over home.
        game.Get<EndlessOffersManager>().Init();
        game.Get<EndlessOffersManager>().DidShowPopup();
        for (const int level : {40, 41, 42}) // past all lessons
        {
            game.Play(
                state, "home", [&] { goHome(level); }, [&] { return isUncoveredIn("World"); });
            game.Play(
                state, "shop", [&] { game.Tap(*game.Home()->Coins); },
                [&] { return game.IsShown<ShopScreenPopupView>(); });
            game.Tap(*game.Get<ShopScreenPopupView>().closeButton);
            game.Step(30);
            game.Get<LifeManager>().SetLife(0);
            game.Play(
                state, "out of lives", [&] { game.Tap(*game.Home()->Play); },
                [&] { return game.IsShown<OutOfLivesView>(); });
            game.Tap(*game.Get<OutOfLivesView>().closeButton);
            game.Step(60);
            game.Get<LifeManager>().SetLife(5);
            auto& popup = game.Get<PlayPopupView>();
            game.Play(
                state, "play popup", [&] { game.Tap(*game.Home()->Play); }, [&] { return popup.IsShown(); });
            game.Play(
                state, "to a level", [&] { game.Tap(*popup.playButtonView); },
                [&] { return isUncoveredIn("Game"); });
        }
        auto& message = *game.Root->Stage().Root().FindInTree<ErrorPopupView>();
        game.Play(
            state, "popup", [&] { message.Show(ErrorPopupTypes::SomethingWentWrong); }, [] { return true; });
    }
}
BENCHMARK(StartAndChangeScenes)->Unit(benchmark::kMillisecond)->Iterations(5);

} // namespace Vorsk::Shared
