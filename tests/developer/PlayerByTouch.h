#pragma once

#include "app/PlayedGame.h"
#include "engine/base/Log.h"
#include "engine/stage/interface/Controls.h"
#include "engine/stage/interface/EventSystem.h"
#include "game/hud/BoosterActiveView.h"
#include "game/session/SessionState.h"
#include "tools/bot/MainBotLogic.h"
#include "tools/bot/SwitcherMatchWeighter.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <random>
#include <set>
#include <sstream>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Vorsk::Developer
{

// Of a hundred times.
struct Whims
{
    int RandomMoves = 0;
    int RandomButtons = 0; // rather those that he doesn't know
    int Restarts = 0;      // of a thousand times
    int LuckyMoves = 0;    // after which all goals are reached
    int LastMoves = 0;     // after which none is left
};

// How he answers what opens before him.
enum class Manner
{
    Mixed,
    SaysNo, // closes it
    SaysYes // presses all that is in it first
};

// Somebody who only wants to play on. In a level he makes the moves of the bot; everywhere else he presses
// whatever leads further, or else whatever answers at all. He does nothing but touch the screen.
class PlayerByTouch
{
public:
    explicit PlayerByTouch(int seed, Whims whims = {})
        : PlayerByTouch(Shared::RootSettings{.Content = Engine::ContentFolder(), .Seed = seed}, seed, whims)
    {
    }
    PlayerByTouch(Shared::RootSettings settings, int seed, Whims whims,
                  const std::filesystem::path& data = {})
        : Mood(whims)
        , Game(std::move(settings), data)
        , _chance(static_cast<unsigned>(seed))
    {
        constexpr std::array<Engine::Vec2f, 3> shapes{{{540, 960}, {540, 1170}, {720, 960}}};
        Game.FitScreen(shapes[static_cast<unsigned>(seed) % shapes.size()]);
    }

    // Whatever comes of it.
    void Play(int touches)
    {
        for (; touches > 0; --touches)
        {
            Wait();
            Act();
        }
    }

    // Until he has come home to this level. False when nothing has led on for minutes.
    bool PlayUntil(int level)
    {
        return PlayUntil([&]
                         { return Game.Get<Shared::ILevelProgressionManager>().CurrentLevel() >= level; });
    }
    bool PlayUntil(const std::function<bool()>& hasReached)
    {
        std::string last;
        for (int idle = 0; idle < 500; ++idle)
        {
            Wait();
            if (hasReached() && IsHome())
                return true;
            if (idle % 50 == 49)
                TouchEdge();
            else
                Act();
            if (std::string now = Progress(); now != last)
            {
                last = std::move(now);
                idle = 0;
                _tried.clear();
            }
        }
        return false;
    }

    // Where he could press "Play".
    bool IsHome()
    {
        auto* home = dynamic_cast<World::WorldScene*>(Game.Root->Scenes().Scene());
        return home && CanPress(home->Services().Get<Shared::PlayButtonView>().SelfButton());
    }

    // How he has come here, what he could press, and what there is on the stage.
    std::string Tell()
    {
        std::ostringstream text;
        for (const std::string& step : _steps)
            text << step << '\n';
        if (!Game.Root)
            return text.str() + "The game is closed.";
        text << Progress() << ", can press:";
        for (const Engine::Button* button : Buttons())
            text << ' ' << Path(button->Owner());
        if (Game.IsHome() && Game.Home().Services.Get<Shared::WorldInputToggler>().IsAnythingLocked())
            text << "\nhome is locked";
        text << "\non the stage:";
        TellTree(Game.Root->Stage().Root(), 4, text);
        return text.str();
    }

    // What he does or what happens to him, with the moment.
    void Note(const std::string& step)
    {
        std::ostringstream text;
        text << std::chrono::duration<float>(Game.Root->Stage().Clock.Now()).count() << " s: " << Progress()
             << ", " << step;
        _steps.push_back(text.str());
        if (_steps.size() > 40)
            _steps.pop_front();
    }

    // Those that he can press now.
    std::vector<const Engine::Button*> Buttons()
    {
        std::vector<const Engine::Button*> reachable;
        for (const Engine::Button* button :
             Game.Root->Stage().Root().AllInTree<Engine::Button>(Engine::Inactive::Skip))
            if (CanPress(*button))
                reachable.push_back(button);
        return reachable;
    }

    // The one that he has pressed least.
    const Engine::Button& ChooseNew(std::vector<const Engine::Button*> buttons)
    {
        std::ranges::shuffle(buttons, _chance);
        return **std::ranges::min_element(
            buttons, {}, [this](const Engine::Button* button) { return Pressed[Path(button->Owner())]; });
    }

    // Taps the place of a button so often, whatever lies there by then. A finger doesn't wait for frames.
    void TapOften(const Engine::Button& button, int taps, std::chrono::milliseconds apart)
    {
        constexpr std::chrono::milliseconds touch(80);
        const Engine::Vec2f place = Game.PixelOf(button);
        const std::chrono::nanoseconds start = Game.Clock.Monotonic();
        for (int change = 0; change < 2 * taps; Game.Step())
            for (; change < 2 * taps &&
                   Game.Clock.Monotonic() >= start + change / 2 * apart + change % 2 * touch;
                 ++change)
                if (change % 2 == 0)
                    Game.Root->Stage().Input.Press(0, place);
                else
                    Game.Root->Stage().Input.Lift(0, place);
    }

    // Its last names, which tell popups apart.
    static std::string Path(const Engine::Object& object)
    {
        std::string path = object.Name;
        const Engine::Object* parent = object.Parent();
        for (int names = 1; names < 4 && parent; ++names, parent = parent->Parent())
            path = parent->Name + "/" + path;
        return path;
    }

    Whims Mood;
    Manner Answers = Manner::Mixed;
    std::optional<std::chrono::milliseconds> DiesAfter; // then the game is killed, and started again
    std::vector<std::string_view> Wishes; // names on the way to what he wants, the last step first
    Shared::PlayedGame Game;
    std::map<std::string, int> Pressed; // how often, by their last names
    std::vector<std::string> Errors;    // of the log

private:
    static constexpr std::array<std::string_view, 9> WaysOn{"Accept", "Play", "Join",  "Continue", "Save",
                                                            "Next",   "End",  "Close", "Leave"};

    void Wait()
    {
        constexpr int frames = 20;
        const auto time = std::chrono::milliseconds(1000 * frames / Game.FramesPerSecond);
        if (!DiesAfter || *DiesAfter > time)
        {
            Game.Step(frames);
            if (DiesAfter)
                *DiesAfter -= time;
            return;
        }
        Game.Step(static_cast<int>(*std::exchange(DiesAfter, {}) * frames / time));
        if (Roll(50)) // in the background, where it has just saved everything
            Game.Root->Stage().Screen.FocusChanged.Raise(false);
        Note("the game is killed");
        Game.Kill();
    }

    Shared::LevelScene* Scene() { return dynamic_cast<Shared::LevelScene*>(Game.Root->Scenes().Scene()); }
    bool Roll(int percent) { return static_cast<int>(_chance() % 100) < percent; }

    static void TellTree(const Engine::Object& object, int depth, std::ostream& text)
    {
        text << ' ' << object.Name;
        if (depth == 0 || object.Children().empty())
            return;
        text << " (";
        for (const auto& child : object.Children())
            if (child->IsActive())
                TellTree(*child, depth - 1, text);
        text << " )";
    }
    static bool LeadsOn(const Engine::Object& button, std::string_view name)
    {
        return button.Name == name || (button.Name == "Button" && button.Parent()->Name == name);
    }

    std::string Progress()
    {
        std::ostringstream text;
        const auto& progression = Game.Get<Shared::ILevelProgressionManager>();
        text << Game.Root->Scenes().Name() << ", level " << progression.CurrentLevel();
        if (progression.IsInEndOfContent())
            text << ", stage " << progression.EndOfContentCurrentLevel();
        if (auto* scene = Scene(); scene && scene->Game().Controller().IsActive())
            text << ", " << scene->Game().Controller().Simulation().Moves().Amount() << " moves left";
        return text.str();
    }

    bool CanPress(const Engine::Button& button)
    {
        if (!button.IsLive() || !button.IsInteractable)
            return false;
        const auto* touches = Game.Root->Stage().Root().FindInTree<Engine::EventSystem>();
        const Engine::Vec2f place = Game.PixelOf(button);
        const bool isOnScreen = place.x >= 0 && place.y >= 0 && place.x < Game.ScreenSize.x &&
                                place.y < Game.ScreenSize.y; // icons fly in from beside it
        const Engine::Object* hit = touches->IsLive() && isOnScreen ? touches->HitAt(place) : nullptr;
        return hit && (hit == &button.Owner() || hit->IsBelow(button.Owner()));
    }

    void Act()
    {
        if (static_cast<int>(_chance() % 1000) < Mood.Restarts)
        {
            Note("the game is killed");
            Game.Kill();
        }
        if (Game.IsHome() && !Game.Get<Shared::LifeManager>().HasLives())
            Game.Clock.Advance(std::chrono::hours(1)); // he comes back when there are some again
        const std::vector<const Engine::Button*> buttons = Buttons();
        for (const std::string_view wish : Wishes)
            for (const Engine::Button* button : buttons)
                if (Path(button->Owner()).find(wish) != std::string::npos)
                    return Press(*button);
        if (const Engine::Button* answer = Answer(buttons))
            return Press(*answer);
        if (!buttons.empty() && Roll(Mood.RandomButtons))
            return Press(ChooseNew(buttons));
        for (const Engine::Button* button : buttons)
            if (const std::string& name = button->Owner().Name; name == "Shuffle" || name == "Behind")
                return Press(*button); // before the next move: the booster is armed, or the menu open
        if (TryMove())
            return;
        for (const Engine::Button* button : buttons)
            if (button->Owner().Parent()->Name == "AboveDimmer" && Roll(50))
                return Press(*button); // a lesson points at it
        bool hasTriedAll = false;
        for (const std::string_view name : WaysOn)
            for (const Engine::Button* button : buttons)
                if (LeadsOn(button->Owner(), name))
                {
                    if (!_tried.contains(Path(button->Owner())))
                        return Press(*button);
                    hasTriedAll = true;
                }
        if (hasTriedAll)
            _tried.clear();
        if (!Scene() && !buttons.empty())
            return Press(*buttons[_chance() % buttons.size()]);
        Game.Touch(Game.Root->Stage().Screen.Size * 0.5f, Game.Root->Stage().Screen.Size * 0.5f);
    }

    // None when nothing asks him.
    const Engine::Button* Answer(const std::vector<const Engine::Button*>& buttons)
    {
        const auto refuses = [this](const Engine::Button* button)
        {
            const std::string& name = button->Owner().Name;
            const bool isInVain = _tried.contains(Path(button->Owner())); // without a connection
            return name == "Close" || name == "End" || (name == "Decline" && !isInVain);
        };
        const auto refusal = std::ranges::find_if(buttons, refuses);
        if (Answers == Manner::Mixed || refusal == buttons.end())
        {
            if (IsHome())
                _agreed.clear();
            return nullptr;
        }
        const bool isWayIntoLevel = Path((*refusal)->Owner()).find("PlayPopup") != std::string::npos;
        if (isWayIntoLevel && Roll(Answers == Manner::SaysNo ? 90 : 50))
            return nullptr;
        constexpr std::size_t patience = 20;
        if (Answers == Manner::SaysYes && _agreed.size() < patience)
            for (const Engine::Button* button : buttons)
                if (!refuses(button) && _agreed.insert(Path(button->Owner())).second)
                    return button;
        return *refusal;
    }

    // Where he may tap anywhere to go on, other buttons can lie above the middle.
    void TouchEdge()
    {
        const Engine::Vec2f size = Game.Root->Stage().Screen.Size;
        Game.Touch({size.x * 0.5f, size.y * 0.02f}, {size.x * 0.5f, size.y * 0.02f});
    }

    void Press(const Engine::Button& button)
    {
        const std::string path = Path(button.Owner());
        Note(path);
        ++Pressed[path];
        _tried.insert(path);
        Game.Tap(button, Roll(5) ? 60 : 1); // a long press means the same
    }

    bool IsBoosterArmed()
    {
        const auto* bar = Game.Root->Stage().Root().FindInTree<Game::BoosterActiveView>();
        return bar && bar->Owner().IsActive();
    }

    // False when the board isn't what waits for him.
    bool TryMove()
    {
        auto* scene = Scene();
        if (!scene || !scene->Game().Services().Get<Game::SessionState>().IsPlayed())
            return false;
        Switcher::SwitcherSimulation& board = scene->Game().Controller().Simulation();
        const Switcher::TutorialHandler& lesson = board.Tutorial();
        if (!board.IdleState().IsGridIdle() || board.GetGoalsHandler().IsLevelCompleted())
            return true;
        if (lesson.IsBoosterClickStepActive())
            return false;
        if (lesson.IsTutorialActive())
        {
            Game.TouchBoard(lesson.CurrentTutorialStep().MatchingTiles);
            return true;
        }
        if (IsBoosterArmed())
        {
            Game.TouchBoard({{static_cast<int>(_chance() % 9), static_cast<int>(_chance() % 9)}});
            return true;
        }
        if (lesson.Config().TutorialSteps.empty() && Roll(Mood.LuckyMoves))
        {
            Shared::PlayedGame::ReachGoals(board);
            return true;
        }
        if (const auto& swaps = board.PossibleSwaps(); !swaps.empty() && Roll(Mood.RandomMoves))
        {
            const Switcher::MatchFound& swap = swaps[_chance() % swaps.size()];
            Game.TouchBoard({swap.first, swap.second});
        }
        else if (const auto move = Bot::GameRunRound(board, Bot::SwitcherMatchWeighter(board)))
            Game.TouchBoard({move->First, move->Second});
        if (!board.IdleState().IsGridIdle() && Roll(Mood.LastMoves))
            board.Moves().SetAmount(0);
        return true;
    }

    std::mt19937 _chance;
    std::deque<std::string> _steps;
    std::set<std::string> _agreed; // to, since he was last at home
    std::set<std::string> _tried;  // and it has led nowhere
    Engine::LogSink _log{[this](Engine::LogLevel level, std::string_view text)
                         {
                             if (level >= Engine::LogLevel::Error)
                                 Errors.push_back(std::string(text) +
                                                  " Before: " + (_steps.empty() ? "nothing" : _steps.back()));
                         }};
};

} // namespace Vorsk::Developer
