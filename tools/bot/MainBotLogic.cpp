#include "tools/bot/MainBotLogic.h"

#include "switcher/board/PossibleMoves.h"
#include "tools/bot/BotLevel.h"
#include "tools/bot/BotStats.h"
#include "tools/bot/PetAimer.h"
#include "tools/bot/PetRescue.h"
#include "tools/bot/SwitcherMatchWeighter.h"

#include <span>
#include <type_traits>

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

template <class Level>
class Game
{
public:
    Game(Level& level, BotStats& stats, PetPlay petPlay)
        : _stats(stats)
        , _level(level)
        , _petPlay(petPlay)
    {
        _level.Simulation.PostViewInit();
        _level.Simulation.Hints().HintsEnabled = false; // they move pieces while the pet walks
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
            if (const std::optional<UserInputData> move = FindMove())
            {
                stepsWithoutMove = 0;
                _level.Input.UserInputs = {*move};
            }
            else if (++stepsWithoutMove > maxStepsWithoutMove || !TryShuffle())
                End(_stats.SkipStats);
            if (!_hasEnded)
                Settle();
        }
        _connections.clear(); // what follows counts for nothing
        if constexpr (HasPetBoard)
        {
            _stats.CaughtPets += _isPetCaught;
            if (!CanPetReachGoal(_level))
                throw BrokenGameError("The pet can never move again");
        }
    }

private:
    static constexpr bool HasPetBoard = std::is_same_v<Level, ZandorLevel>;

    const PetGrid* GetPetGrid() const
    {
        if constexpr (HasPetBoard)
            return _petPlay == PetPlay::Ignore ? nullptr : &_level.PetGrid;
        return nullptr;
    }

    std::optional<UserInputData> FindMove() const
    {
        const SwitcherMatchWeighter weighter(_level.Simulation, GetPetGrid());
        if constexpr (HasPetBoard)
            if (_petPlay == PetPlay::Aim)
                return AimForPet(_level, weighter);
        return GameRunRound(_level.Simulation, weighter);
    }

    template <class... Args, class Handler>
    void Listen(const Engine::Event<Args...>& event, Handler handler)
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
        for (int ticks = 0; !_hasEnded && !HasSettled(); ++ticks)
        {
            if (ticks == maxTicksToSettle)
                throw BrokenGameError("The board never settles");
            _level.PlayFrame();
            if constexpr (HasPetBoard)
            {
                const PetStateType state = _level.PetBoard.GetPlayerPetManager().ActiveState();
                _isPetCaught |= state == PetStateType::Stuck || state == PetStateType::Flee;
            }
        }
        if (const std::string fault = FindFaultOfSettledBoard(_level.Grid); !fault.empty() && !_hasEnded)
            throw BrokenGameError(fault);
    }

    // The pet board may still act after the last move.
    bool HasSettled()
    {
        if (!_level.Simulation.IdleState().IsGridIdle())
            return false;
        if constexpr (HasPetBoard)
            return _level.PetBoard.IsIdleIgnorePending() && _level.Moves.HasMovesLeft();
        return true;
    }

    bool TryShuffle()
    {
        Engine::Task<> shuffle = _level.Simulation.Shuffle().TriggerShuffle(false);
        while (!shuffle.IsDone())
            _level.PlayFrame();
        return !shuffle.HasFailed();
    }

    BotStats& _stats;
    Level& _level;
    PetPlay _petPlay;
    bool _hasEnded = false;
    bool _isPetCaught = false;
    std::vector<Engine::Connection> _connections;
};

} // namespace

std::optional<UserInputData> GameRunRound(const SwitcherSimulation& simulation,
                                          const SwitcherMatchWeighter& weighter)
{
    const std::vector<MatchFound> taps = FindPossibleTaps(simulation.Grid());
    const WeighedMove swap = GetBestScore(weighter, simulation.PossibleSwaps());
    const WeighedMove tap = GetBestScore(weighter, taps);
    if (tap.Weight > swap.Weight)
        return UserInputData{UserInputType::Tap, tap.Move->first, tap.Move->second};
    if (swap.Move)
        return UserInputData{UserInputType::Swipe, swap.Move->first, swap.Move->second};
    return std::nullopt;
}

int StartSimBot(int seed, const LevelData& level, BotStats& botStats, const LevelTuning& tuning,
                PetPlay petPlay)
{
    return PlayLevel(seed, level, tuning, [&](auto& started) { Game(started, botStats, petPlay).Play(); });
}

} // namespace Vorsk::Bot
