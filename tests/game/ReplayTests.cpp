/*
 * Plays a row of levels with random deeds, takes the record of each game, plays that record again
 * at another frame rate and compares the two end states as text. The source named chance picks the
 * deeds and the frame lengths, while the simulation draws from a source of its own. DoAnything
 * drives the first run; in the second the record does, and PlayUntil brings it to the same tick.
 * Describe draws a number from the simulation, so it is called once for each run, at its very end.
 */
#include "LongRun.h"
#include "core/Random.h"
#include "game/GameTest.h"
#include "switcher/board/LevelData.h"

namespace Vorsk::Game::Testing
{

// What was played ends the same way once more, also on a device of another speed.
class Replays : public GameTest
{
protected:
    void StepOnAnyDevice()
    {
        // A frame lasts 4 to 23 ms, or 4 to 63 ms on the slow device.
        flow.Stage.Step(std::chrono::milliseconds(4 + Core::PickIndex(chance, isSlow ? 60 : 20)));
    }
    void PlayUntil(int tick)
    {
        // Frames of random length end 8 ticks early and steps of 4 ms do the rest, so that a long
        // last frame does not carry the level far past the tick at which the two runs are
        // compared.
        while (Simulation().GetTick() < tick - 8)
            StepOnAnyDevice();
        while (Simulation().GetTick() < tick)
            flow.Stage.Step(std::chrono::milliseconds(4));
    }
    void Await(const Engine::Task<>& task)
    {
        // The limit turns a task that would never finish into a failure instead of a hang.
        // ASSERT_TRUE leaves only this helper, so the test itself goes on.
        for (int frame = 0; frame < 10'000 && !task.IsDone(); ++frame)
            StepOnAnyDevice();
        ASSERT_TRUE(task.IsDone());
    }
    bool IsAtRest() { return Simulation().IdleState().IsGridIdle() && !Simulation().Shuffle().IsShuffling(); }

    // The player does whatever a level allows.
    void DoAnything()
    {
        const Switcher::CellGrid& grid = Simulation().Grid();
        const Switcher::GridCoordinate cell(Core::PickIndex(chance, grid.Width()),
                                            Core::PickIndex(chance, grid.Height()));
        // At rest, 0 to 2 are boosters, 3 shuffles, 4 continues and 5 to 11 swipe. A booster or
        // shuffle that is not allowed falls through to a swipe as well. While the board moves, 11
        // leaves the swipe as the one choice.
        const int deed = IsAtRest() ? Core::PickIndex(chance, 12) : 11;
        if (deed < 3 && Controller().IsSwitcherBoosterAllowed())
        {
            Simulation().Boosters().TriggerInGameBoosterSequence(
                static_cast<Switcher::InGameBoosterTypes>(deed + 1));
            PlayUntil(Simulation().GetTick() + 8);
            Controller().Input().Tap(cell);
        }
        else if (deed == 3 && Controller().IsSwitcherBoosterAllowed())
            Controller().UseShuffleBooster();
        else if (deed == 4)
            Await(Controller().ContinueAsync(
                5, {Switcher::GridItemType::LineblastHorizontal, Switcher::GridItemType::Bomb}));
        else if (const auto swaps = Switcher::FindPossibleSwaps(grid); !swaps.empty())
        {
            const auto& swap = swaps[Core::PickIndex(chance, static_cast<int>(swaps.size()))];
            Controller().Input().Swipe(swap.first, swap.second);
        }
        // A wait of 2 to 91 ticks lets some deeds fall into a board that is still moving.
        PlayUntil(Simulation().GetTick() + 2 + Core::PickIndex(chance, 90));
    }

    // All that a level could still depend on.
    std::string Describe()
    {
        std::string state = std::to_string(Simulation().Moves().Amount()) + " moves";
        for (const Switcher::Goal& goal : Controller().GoalsHandler().GetCurrentGoalItems())
            state += ", " + std::to_string(goal.Amount);
        const Switcher::CellGrid& grid = Simulation().Grid();
        for (int index = 0; index < grid.CellCount(); ++index)
        {
            state += index % grid.Width() == 0 ? "\n" : " ";
            const Switcher::GridItem* item = grid.GetAtIndex(index).Item;
            state += item ? std::to_string(static_cast<int>(item->Type) & 0xFF) + "." +
                                std::to_string(static_cast<int>(item->Color))
                          : "-";
        }
        // Two boards may look alike although one run drew more random numbers; the next number
        // tells them apart.
        Core::RandomSource& random = static_cast<Switcher::IInteractionContext&>(Simulation()).GetRandom();
        return state + "\nnext: " + std::to_string(random.Next());
    }

    Core::MersenneTwisterRandom chance{5};
    bool isSlow = false;
};

TEST_F(Replays, EndAsTheGameDid)
{
    for (int game = 0; game < (IsLongRun ? 400 : 8); ++game)
    {
        // The short run plays levels 1, 8, 15 and so on to 43, then 5, as 7 * 7 % 45 + 1 is 5.
        const int level = game * 7 % (IsLongRun ? 490 : 45) + 1;
        SCOPED_TRACE("game " + std::to_string(game) + ", level " + std::to_string(level));
        chance = Core::MersenneTwisterRandom(game);
        Switcher::LevelData data = Switcher::ReadLevel(
            *Engine::ReadFile(Engine::ContentFolder() / "levels" / (std::to_string(level) + ".json")));
        data.Config->Seed = game + 1;
        Open(std::move(data));
        Await(Controller().TriggerBoosterSequencesAsync({Switcher::GridItemType::Bomb},
                                                        {Switcher::GridItemType::LineblastHorizontal}));
        for (int turn = 0; turn < 12; ++turn)
            DoAnything();
        // Record, tick and description are taken before the level is set up again, because both
        // runs go through the same controller and simulation.
        const ReplayLevelData record = Controller().GetReplayLevelData();
        const int end = Simulation().GetTick();
        const std::string ending = Describe();

        // Flipped once a game: the first is played fast and replayed slowly, the second the other
        // way round.
        isSlow = !isSlow;
        Await(Controller().InitializeFromReplayData(record));
        Controller().MakeSwitcherActive();
        // Held but not awaited, since PlayUntil runs the frames it needs and must stop at the
        // recorded tick.
        const Engine::Task<> boosters =
            Controller().TriggerBoosterSequencesAsync(record.PreGameBoosters, record.WinStreak);
        PlayUntil(end);
        EXPECT_EQ(Describe(), ending);
    }
}

} // namespace Vorsk::Game::Testing
