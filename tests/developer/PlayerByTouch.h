#pragma once

#include "app/PlayedGame.h"
#include "engine/base/Log.h"
#include "engine/stage/interface/Controls.h"
#include "engine/stage/interface/EventSystem.h"
#include "game/session/SessionState.h"
#include "tools/bot/MainBotLogic.h"
#include "tools/bot/SwitcherMatchWeighter.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <deque>
#include <functional>
#include <random>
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
    int RandomButtons = 0;
    int Restarts = 0; // of a thousand times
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
    PlayerByTouch(Shared::RootSettings settings, int seed, Whims whims)
        : Game(std::move(settings))
        , _whims(whims)
        , _chance(static_cast<unsigned>(seed))
    {
        constexpr std::array<Engine::Vec2f, 3> shapes{{{540, 960}, {540, 1170}, {720, 960}}};
        Engine::Screen& screen = Game.Root->Stage().Screen;
        screen.Size = screen.SafeMax = shapes[static_cast<unsigned>(seed) % shapes.size()];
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
            Game.Step(20);
            if (hasReached() && IsHome())
                return true;
            Act();
            if (std::string now = Progress(); now != last)
            {
                last = std::move(now);
                idle = 0;
            }
        }
        return false;
    }

    // Where he is, how he has come there, and what he could press.
    std::string Tell()
    {
        std::ostringstream text;
        for (const std::string& step : _steps)
            text << step << '\n';
        text << Progress() << ", can press:";
        for (const Engine::Button* button : Buttons())
            text << ' ' << Path(button->Owner());
        return text.str();
    }

    Shared::PlayedGame Game;
    std::vector<std::string> Errors; // of the log

private:
    static constexpr std::array<std::string_view, 9> WaysOn{"Accept", "Play", "Join",  "Continue", "Save",
                                                            "Next",   "End",  "Close", "Leave"};

    Shared::LevelScene* Scene() { return dynamic_cast<Shared::LevelScene*>(Game.Root->Scenes().Scene()); }
    bool Roll(int percent) { return static_cast<int>(_chance() % 100) < percent; }

    static std::string Path(const Engine::Object& object)
    {
        return object.Parent()->Name + "/" + object.Name;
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

    bool IsHome()
    {
        if (!Game.IsHome())
            return false;
        const std::vector<const Engine::Button*> buttons = Buttons();
        return std::ranges::find(buttons, &Game.Home().Play.SelfButton()) != buttons.end();
    }

    std::vector<const Engine::Button*> Buttons()
    {
        std::vector<const Engine::Button*> reachable;
        const Engine::Object& root = Game.Root->Stage().Root();
        const auto* touches = root.FindInTree<Engine::EventSystem>();
        if (!touches->IsLive())
            return reachable;
        for (const Engine::Button* button : root.AllInTree<Engine::Button>(Engine::Inactive::Skip))
        {
            const Engine::Object* hit = touches->HitAt(Game.PixelOf(*button));
            if (button->IsLive() && button->IsInteractable && hit &&
                (hit == &button->Owner() || hit->IsBelow(button->Owner())))
                reachable.push_back(button);
        }
        return reachable;
    }

    void Act()
    {
        if (static_cast<int>(_chance() % 1000) < _whims.Restarts)
        {
            _steps.push_back("closes the game");
            const Engine::Vec2f shape = Game.Root->Stage().Screen.Size;
            Game.Kill();
            Game.Root->Stage().Screen.Size = Game.Root->Stage().Screen.SafeMax = shape;
        }
        if (Game.IsHome() && !Game.Get<Shared::LifeManager>().HasLives())
            Game.Clock.Advance(std::chrono::hours(1)); // he comes back when there are some again
        const std::vector<const Engine::Button*> buttons = Buttons();
        if (!buttons.empty() && Roll(_whims.RandomButtons))
            return Press(*buttons[_chance() % buttons.size()]);
        if (TryMove())
            return;
        for (const Engine::Button* button : buttons)
            if (button->Owner().Parent()->Name == "AboveDimmer" && Roll(50))
                return Press(*button); // a lesson points at it
        for (const std::string_view name : WaysOn)
            for (const Engine::Button* button : buttons)
                if (LeadsOn(button->Owner(), name))
                    return Press(*button);
        if (!Scene() && !buttons.empty())
            return Press(*buttons[_chance() % buttons.size()]);
        Game.Touch(Game.Root->Stage().Screen.Size * 0.5f, Game.Root->Stage().Screen.Size * 0.5f);
    }

    void Press(const Engine::Button& button)
    {
        std::ostringstream step;
        step << std::chrono::duration<float>(Game.Root->Stage().Clock.Now()).count() << " s: " << Progress()
             << ", " << Path(button.Owner());
        _steps.push_back(step.str());
        if (_steps.size() > 40)
            _steps.pop_front();
        Game.Tap(button);
    }

    // False when the board isn't what waits for him.
    bool TryMove()
    {
        auto* scene = Scene();
        if (!scene || !scene->Game().Services().Get<Game::SessionState>().IsPlayed())
            return false;
        Switcher::SwitcherSimulation& board = scene->Game().Controller().Simulation();
        const Switcher::TutorialHandler& lesson = board.Tutorial();
        if (!board.IdleState().IsGridIdle())
            return true;
        if (lesson.IsBoosterClickStepActive())
            return false;
        if (lesson.IsTutorialActive())
            Game.TouchBoard(lesson.CurrentTutorialStep().MatchingTiles);
        else if (const auto& swaps = board.PossibleSwaps(); !swaps.empty() && Roll(_whims.RandomMoves))
        {
            const Switcher::MatchFound& swap = swaps[_chance() % swaps.size()];
            Game.TouchBoard({swap.first, swap.second});
        }
        else if (const auto move = Bot::GameRunRound(board, Bot::SwitcherMatchWeighter(board)))
            Game.TouchBoard({move->First, move->Second});
        return true;
    }

    const Whims _whims;
    std::mt19937 _chance;
    std::deque<std::string> _steps;
    Engine::LogSink _log{[this](Engine::LogLevel level, std::string_view text)
                         {
                             if (level >= Engine::LogLevel::Error)
                                 Errors.push_back(std::string(text) +
                                                  " Before: " + (_steps.empty() ? "nothing" : _steps.back()));
                         }};
};

} // namespace Vorsk::Developer
