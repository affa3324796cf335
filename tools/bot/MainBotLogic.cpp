#include "tools/bot/MainBotLogic.h"

#include "engine/base/FrameClock.h"
#include "switcher/board/PossibleMoves.h"
#include "switcher/simulation/SwitcherLevel.h"
#include "tools/bot/BotStats.h"
#include "tools/bot/SettledBoard.h"
#include "tools/bot/SwitcherMatchWeighter.h"

#include <exception>
#include <span>
#include <utility>

namespace Vorsk::Bot
{

using namespace Switcher;

namespace
{

constexpr int maxSteps = 1000;
constexpr int maxStepsWithoutMove = 11;
constexpr int maxTicksToSettle = 10'000; // more than five minutes

struct WeighedMove
{
    const MatchFound* Move = nullptr;
    int Weight = -1;
};

// Of equal moves the first.
WeighedMove GetBestScore(const SwitcherMatchWeighter& weighter, std::span<const MatchFound> moves)
{
    WeighedMove best;
    for (const MatchFound& move : moves)
        if (const int weight = weighter.GetWeightOfMatch(move); weight > best.Weight)
            best = {&move, weight};
    return best;
}

LevelData WithSeed(LevelData level, int seed)
{
    level.Config->Seed = seed;
    return level;
}

class Game
{
public:
    Game(int seed, const LevelData& level, BotStats& stats, const SwitcherSimulationValues& settings)
        : _stats(stats)
        , _level(WithSeed(level, seed), settings, _clock, {.Seed = seed, .IsFullyHeadless = true})
        , _weighter(_level.Simulation)
    {
        _level.Simulation.PostViewInit();
        Listen(_level.Simulation.LevelFailed,
               [this]
               {
                   _stats.GoalsLeftOnLose += _level.Goals.RemainingGoals();
                   End(_stats.LoseStats);
               });
        Listen(_level.Goals.LevelCompleted,
               [this]
               {
                   _stats.MovesLeftOnWin += _level.Moves.Amount();
                   End(_stats.WinStats);
               });
        Listen(_level.Simulation.CommittedShuffle, [this] { ++_stats.ShuffleStats; });
    }

    void Play()
    {
        int stepsWithoutMove = 0;
        for (int step = 0; step < maxSteps && !_hasEnded; ++step)
        {
            if (const std::optional<UserInputData> move = GameRunRound(_level.Grid, _weighter))
            {
                stepsWithoutMove = 0;
                _level.Input.UserInputs = {*move};
            }
            else if (++stepsWithoutMove > maxStepsWithoutMove || !TryShuffle())
                End(_stats.SkipStats);
            if (!_hasEnded)
                Settle();
        }
    }

    int TickCount() const { return _level.TickCount(); }
    const CellGrid& Grid() const { return _level.Grid; }

private:
    template <class... Args, class Handler>
    void Listen(Engine::Event<Args...>& event, Handler handler)
    {
        _connections.push_back(event.Connect(std::move(handler)));
    }

    void End(int& counter)
    {
        _hasEnded = true;
        ++counter;
    }

    void Settle()
    {
        GridIdleStateHandler& idleState = _level.Simulation.IdleState();
        idleState.SetStateChanged();
        for (int ticks = 0; !idleState.IsGridIdle(); ++ticks)
        {
            if (ticks == maxTicksToSettle)
                throw BrokenGameError("The board never settles");
            _level.PlayFrame();
        }
        if (const std::string fault = FindFaultOfSettledBoard(_level.Grid); !fault.empty() && !_hasEnded)
            throw BrokenGameError(fault);
    }

    bool TryShuffle()
    {
        Engine::Task<> shuffle = _level.Simulation.Shuffle().TriggerShuffle(false);
        while (!shuffle.IsDone())
            _level.PlayFrame();
        return !shuffle.HasFailed();
    }

    BotStats& _stats;
    Engine::FrameClock _clock;
    SwitcherLevel _level;
    SwitcherMatchWeighter _weighter;
    bool _hasEnded = false;
    std::vector<Engine::Connection> _connections;
};

} // namespace

std::optional<UserInputData> GameRunRound(const CellGrid& grid, const SwitcherMatchWeighter& weighter)
{
    const std::vector<MatchFound> swaps = FindPossibleSwaps(grid);
    const std::vector<MatchFound> taps = FindPossibleTaps(grid);
    const WeighedMove swap = GetBestScore(weighter, swaps);
    const WeighedMove tap = GetBestScore(weighter, taps);
    if (tap.Weight > swap.Weight)
        return UserInputData{UserInputType::Tap, tap.Move->first, tap.Move->second};
    if (swap.Move)
        return UserInputData{UserInputType::Swipe, swap.Move->first, swap.Move->second};
    return std::nullopt;
}

int StartSimBot(int seed, const LevelData& level, BotStats& botStats,
                const SwitcherSimulationValues& settings)
{
    Game game(seed, level, botStats, settings);
    try
    {
        game.Play();
    }
    catch (const std::exception& error)
    {
        throw BrokenGameError(level.GeneratedName.value_or(level.LevelGuid.value_or("?")) + ", seed " +
                              std::to_string(seed) + ", tick " + std::to_string(game.TickCount()) + ": " +
                              error.what() + DrawBoard(game.Grid()));
    }
    return game.TickCount();
}

} // namespace Vorsk::Bot
