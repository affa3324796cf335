#include "ThreadClock.h"
#include "app/PlayedGame.h"
#include "economy/shop/ShopScreenView.h"
#include "economy/store/EndlessOffersManager.h"
#include "engine/stage/RenderQueue.h"
#include "levels/start/OutOfLivesView.h"
#include "people/avatars/editor/AvatarEditorView.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/popups/ErrorPopupView.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/MetaScreenId.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <functional>
#include <map>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

namespace
{

// A game whose every frame is drawn but for the work of the graphics driver, and timed.
class TimedGame : public PlayedGame
{
public:
    // Each frame until a second after the end; none when it never comes.
    std::vector<ThreadClock::duration> TimeFrames(const std::function<void()>& begin,
                                                  const std::function<bool()>& isOver)
    {
        std::vector<ThreadClock::duration> frames;
        ThreadClock::time_point before = ThreadClock::now();
        begin();
        for (int after = 0; after < 60; after += isOver() ? 1 : 0)
        {
            if (frames.size() == 60 * 60)
                return {};
            Step();
            _queue.Clear();
            Root->Stage().Draw(_queue);
            _queue.Sort();
            const ThreadClock::time_point now = ThreadClock::now();
            frames.push_back(now - before);
            before = now;
        }
        return frames;
    }

    // The slowest frame so far, named for what went on.
    void Play(benchmark::State& state, const std::string& what, const std::function<void()>& begin,
              const std::function<bool()>& isOver)
    {
        const auto frames = TimeFrames(begin, isOver);
        if (frames.empty())
            return state.SkipWithError((what + " never ends").c_str());
        Note(what, std::ranges::max(frames));
    }
    void Note(const std::string& what, ThreadClock::duration time)
    {
        double& slowest = _slowest[what + ", ms"];
        slowest = std::max(slowest, ThreadClock::Milliseconds(time));
    }
    // Each part counts as in its quickest run, so that no busy machine shows.
    void Report(benchmark::State& state) const
    {
        for (const auto& [part, slowest] : _slowest)
        {
            const auto [counter, isNew] = state.counters.try_emplace(part, slowest);
            counter->second.value = std::min(counter->second.value, slowest);
        }
    }

    template <class View>
    bool IsShown()
    {
        const View* view = Root->Stage().Root().FindInTree<View>();
        return view && view->Owner().IsActive();
    }

private:
    Engine::RenderQueue _queue;
    std::map<std::string, double> _slowest;
};

// As at the end of a level.
Engine::Task<> GoHomeAsync(LoadingScreen& cover, SceneLoader& scenes)
{
    co_await cover.FadeInAsync(0.12f, 0);
    co_await scenes.LoadWorldAsync(nullptr);
}

} // namespace

// The slowest frame on each part of the way, in this thread's time. Once the first picture is there none is
// to take longer than 8 ms, half the time that there is: so a phone that is half as fast drops none.
static void StartAndChangeScenes(benchmark::State& state)
{
    for (auto _ : state)
    {
        const ThreadClock::time_point start = ThreadClock::now();
        TimedGame game;
        game.Note("before the first frame", ThreadClock::now() - start);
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
            game.Get<Engine::TaskScope>().Start(GoHomeAsync(game.Get<LoadingScreen>(), game.Root->Scenes()));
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
            game.StepUntilHome();
            const auto& shop = game.Home().Scene.GetInTree<ShopScreenView>();
            game.Play(
                state, "shop", [&] { game.Tap(game.Home().Coins); }, [&] { return shop.Populated(); });
            game.Home().Services.Get<World::MetaNavigationController>().NativeNavigate(
                static_cast<int>(World::MetaScreenId::Home));
            game.Step(60);
            game.Get<LifeManager>().SetLife(0);
            game.Play(
                state, "out of lives", [&] { game.Tap(game.Home().Play); },
                [&] { return game.IsShown<OutOfLivesView>(); });
            game.Tap(*game.Get<OutOfLivesView>().closeButton);
            game.Step(60);
            game.Get<LifeManager>().SetLife(5);
            auto& popup = game.Get<PlayPopupView>();
            game.Play(
                state, "play popup", [&] { game.Tap(game.Home().Play); }, [&] { return popup.IsShown(); });
            game.Play(
                state, "to a level", [&] { game.Tap(*popup.playButtonView); },
                [&] { return isUncoveredIn("Game"); });
        }
        auto& message = *game.Root->Stage().Root().FindInTree<ErrorPopupView>();
        game.Play(
            state, "popup", [&] { message.Show(ErrorPopupTypes::SomethingWentWrong); }, [] { return true; });
        game.Report(state);
    }
}
BENCHMARK(StartAndChangeScenes)->Unit(benchmark::kMillisecond)->Iterations(5);

// A pet is saved with most moves left: its story, twenty power-ups, and coins that fly. The slowest frame is
// to stay under 4 ms of the game's own time. Each counts as in its quickest run, so that no busy machine
// shows.
static void SavePet(benchmark::State& state)
{
    constexpr int petLevel = 32;
    QuickestFrames quickest;
    for (auto _ : state)
    {
        TimedGame game;
        game.Agree();
        game.StepUntilIn("Game");
        game.GivePet();
        game.Get<EndlessOffersManager>().Init();
        game.Get<EndlessOffersManager>().DidShowPopup();
        game.Get<ILevelProgressionManager>().SetCurrentLevel(petLevel);
        const Engine::Task<> toHome = game.Root->Scenes().LoadWorldAsync(nullptr);
        game.Step(150); // until the cover has gone
        game.OpenLevel();
        Game::SwitcherGameController& board =
            dynamic_cast<LevelScene&>(*game.Root->Scenes().Scene()).Game().Controller();
        game.StepUntil([&] { return board.IsActive() && !board.Simulation().Input().InputLocked; });
        game.Step(60);
        board.Simulation().Moves().SetAmount(21);
        const auto swap = Switcher::FindPossibleSwaps(board.Simulation().Grid()).front();
        const auto& won = *game.Root->Stage().Root().FindInTree<Game::WinScreenView>();
        const auto frames = game.TimeFrames(
            [&]
            {
                board.GoalsHandler().CompleteLevel();
                game.TouchBoard({swap.first, swap.second});
            },
            [&] { return won.Owner().IsActive(); });
        if (frames.empty())
            return state.SkipWithError("The level has no end");
        quickest.Add(frames);
    }
    state.counters["slowest frame, ms"] = quickest.SlowestMilliseconds();
}
BENCHMARK(SavePet)->Unit(benchmark::kMillisecond)->Iterations(5);

} // namespace Vorsk::Shared
