/*
 * Plays levels by itself: it waits until a level can be played, connects to the simulation's
 * events and answers them with moves. RestartLevelNow can lead on to WaitForGameStart, which calls
 * FollowLevel; from then on the events either ask GameRunRound for a move or count how the attempt
 * ended. With a level override, a finished attempt passes through LevelRestartSequence, which
 * writes the statistics and starts the next attempt or QuitToWorld. Without one, the end is
 * counted and raised, and the handlers start nothing further.
 */
#include "developer/bots/SwitcherBotController.h"

#include "core/audio/AudioService.h"
#include "developer/bots/LevelSequence.h"
#include "engine/base/Application.h"
#include "engine/base/Files.h"
#include "engine/stage/Stage.h"
#include "game/SwitcherGameController.h"
#include "game/session/LevelLoss.h"
#include "game/session/LevelRestart.h"
#include "game/session/SessionState.h"
#include "game/views/PetSimulation.h"
#include "game/views/VfxFactory.h"
#include "levels/ILevelProgressionManager.h"
#include "switcher/items/Goals.h"
#include "tools/bot/MainBotLogic.h"
#include "tools/bot/SwitcherMatchWeighter.h"

#include <chrono>
#include <optional>

namespace Vorsk::Developer
{

using namespace std::chrono_literals;

namespace
{

constexpr float longestLevel = 400; // in seconds; then it never ends
// A high ceiling lets the simulation run many ticks within one frame, so that attempts pass
// quickly.
constexpr int ticksPerFrame = 1000;
constexpr int levelAfterwards = 201;

} // namespace

SwitcherBotController::SwitcherBotController(const Parties& parties)
    : _with(parties)
    , _ticked(parties.Stage.Ticked.Connect([this] { Update(); }))
{
    if (_with.Sequence.RunningSmokeTestsSafeLevel)
        _with.Progression.SetCurrentLevel(_with.Sequence.RunningSmokeTestsLevelOverride);
}

void SwitcherBotController::Update()
{
    // Time is added only while an attempt runs, since a false _isRunning ends the condition early.
    // At 0.5 seconds a frame, the 800th frame reaches 400 and the attempt is given up. It counts
    // as skipped, which LevelRestartSequence leaves out of the rounds played.
    if (_isRunning && (_timeFromLevelStart += _with.Stage.Clock.DeltaSeconds()) >= longestLevel)
    {
        ++_botStats.SkipStats;
        _isRunning = false;
        _tasks.Start(RestartLevelNow(true));
    }
    // The phase is tested first, so a request made during PreGame stays set and is taken up in a
    // later frame. The exchange clears it, so one request gives one restart.
    if (_with.State.Phase != Game::SwitcherGameState::PreGame && std::exchange(RestartLevel, false))
        _tasks.Start(RestartLevelNow(true));
}

Engine::Task<> SwitcherBotController::RestartLevelNow(bool waitForGameStart)
{
    // Lets go of the old level's events before the wait, so that nothing it still raises is
    // counted or answered with a move.
    _level = {};
    co_await _with.Stage.Clock.NextFrame(); // the old level may be what calls
    _with.Vfx.NukeAllEffects();
    if (_levelOverride.empty())
        co_await _with.Restart.RestartLevel(_currentLevel);
    else
        co_await _with.Restart.RestartLevelFromJson(_levelOverride);
    if (waitForGameStart)
        co_await WaitForGameStart();
}

Engine::Task<> SwitcherBotController::WaitForGameStart()
{
    co_await _with.Stage.Clock.WaitUntilAsync([this] { return _with.State.IsPlayed(); });
    _with.Audio.DisableAudioService();
    _with.Board.SetMaxTicksPerFrame(ticksPerFrame);
    _isRunning = true;
    _timeFromLevelStart = 0;
    // The handlers are connected before the first move, so that its results are already followed.
    FollowLevel();
    // A tenth of a second for whoever watches, however fast the game runs.
    co_await _with.Stage.Clock.DelayAsync(Engine::FrameClock::Seconds(_with.Stage.Clock.TimeScale / 10));
    GameRunRound();
}

void SwitcherBotController::FollowLevel()
{
    Switcher::SwitcherSimulation& simulation = _with.Board.Simulation();
    // Replaces all four connections at once, so no handler of an earlier level stays behind to
    // count twice.
    _level = {simulation.IdleState().GridIdle().Connect([this] { GameRunRound(); }),
              simulation.CommittedShuffle.Connect(
                  [this]
                  {
                      ++_botStats.ShuffleStats;
                      _tasks.Start(MoveAfterShuffle());
                  }),
              simulation.LevelFailed.Connect(
                  [this]
                  {
                      _botStats.GoalsLeftOnLose += _with.Board.GoalsHandler().RemainingGoals();
                      ++_botStats.LoseStats;
                      // Raised after the counters have changed, so a listener that reads Stats()
                      // finds this attempt included.
                      LevelEnd.Raise();
                      if (!_levelOverride.empty())
                          _tasks.Start(RestartAfterLoss());
                  }),
              simulation.LevelCompletedPost.Connect(
                  [this]
                  {
                      // A running total over the wins: 4 moves left and then 7 make 11. An average
                      // needs WinStats as the divisor.
                      _botStats.MovesLeftOnWin += _with.Board.Simulation().Moves().AmountOnGameEnd();
                      ++_botStats.WinStats;
                      LevelEnd.Raise();
                      if (!_levelOverride.empty())
                          LevelRestartSequence();
                  })};
}

Engine::Task<> SwitcherBotController::MoveAfterShuffle()
{
    co_await _with.Stage.Clock.DelayAsync(1s);
    GameRunRound();
}

Engine::Task<> SwitcherBotController::RestartAfterLoss()
{
    co_await _with.Stage.Clock.DelayAsync(10s);
    LevelRestartSequence();
}

void SwitcherBotController::GameRunRound()
{
    Switcher::SwitcherSimulation& simulation = _with.Board.Simulation();
    auto* petBoard = Game::FindPetSimulation(simulation);
    // The weighter gets a null pet grid when the simulation has no pet board.
    const Bot::SwitcherMatchWeighter weighter(simulation, petBoard ? &petBoard->GetPetGrid() : nullptr);
    // When no move is found nothing is queued, and the bot waits for the next event to ask again.
    if (const std::optional<Switcher::UserInputData> move = Bot::GameRunRound(simulation, weighter))
        _with.Board.Input().UserInputs.push_back(*move);
}

void SwitcherBotController::LevelRestartSequence()
{
    // Wins and losses together make the rounds: with the default of 25, 20 wins and 5 losses are
    // enough.
    const bool isDone = _botStats.WinStats + _botStats.LoseStats >= _roundsToPlay;
    // Written after each attempt with the totals so far, and before QuitToWorld moves
    // SequenceIndex, on which the file's name depends.
    Engine::WriteFileSafely(StatsFile(), _botStats.Serialize());
    _tasks.Start(isDone ? QuitToWorld() : RestartLevelNow(true));
}

std::filesystem::path SwitcherBotController::StatsFile() const
{
    const LevelSequence& sequence = _with.Sequence;
    if (sequence.LevelSequenceData.empty())
        return "BotStats.txt";
    // A level file "Forest.json" gives "BotStats-Forest.txt". An index past the end of the
    // sequence makes at() throw.
    return "BotStats-" + sequence.LevelSequenceData.at(sequence.SequenceIndex).stem().string() + ".txt";
}

Engine::Task<> SwitcherBotController::QuitToWorld()
{
    _isRunning = false;
    _level = {};
    const std::size_t next = ++_with.Sequence.SequenceIndex;
    // Must come before SetCurrentLevel, or the listeners would hear of the bot's change.
    _with.Progression.OnLevelProgressionUpdated.Clear(); // it isn't the player's
    _with.Progression.SetCurrentLevel(levelAfterwards);
    // In a sequence of three, the third level's end makes next 3 and the application quits. An
    // empty sequence doesn't quit here.
    if (!_with.Sequence.LevelSequenceData.empty() && next >= _with.Sequence.LevelSequenceData.size())
        _with.Application.Quit();
    co_await _with.Stage.Clock.NextFrame(); // the level may be what calls
    co_await _with.Loss.QuitToWorld(false);
}

} // namespace Vorsk::Developer
