#include "LongRun.h"
#include "game/GameTest.h"
#include "game/views/PetSimulation.h"
#include "switcher/BoardPicture.h"
#include "switcher/simulation/InGameBoosterHandle.h"

#include <random>

namespace Vorsk::Game::Testing
{

using Switcher::GridCoordinate;

// Somebody whose phone rings, is folded and turned while he plays.
//     SWITCHER_LONG_TESTS=1 build/release/game_tests --gtest_filter='InterruptedGames.*'
//     --gtest_random_seed=1
class InterruptedGames : public GameTest
{
protected:
    // Plays a few moves, and tells the board after each.
    std::string Play(int number, int seed, bool isInterrupted)
    {
        Resize(phone);
        Switcher::LevelData level = Switcher::ReadLevel(
            *Engine::ReadFile(Engine::ContentFolder() / "levels" / (std::to_string(number) + ".json")));
        level.Config->Seed = seed;
        level.TutorialConfig = Switcher::TutorialConfig();
        Open(std::move(level));
        Rest();
        std::string course;
        for (int move = 0; move < 6 && CanGoOn(); ++move)
        {
            const Switcher::MatchFound choice = Choose(move);
            if (isInterrupted)
                Interrupt(choice);
            choice.first == choice.second ? Tap(choice.first) : Swipe(choice.first, choice.second);
            if (isInterrupted)
                Interrupt(choice);
            Rest();
            course += Switcher::Testing::Draw(Simulation().Grid()) +
                      std::to_string(Simulation().Moves().Amount()) + " moves left\n";
        }
        return course;
    }

private:
    static constexpr Engine::Vec2f phone{540, 1170};

    bool CanGoOn()
    {
        return Simulation().Moves().HasMovesLeft() && !Simulation().GetGoalsHandler().IsLevelCompleted() &&
               !Switcher::FindPossibleSwaps(Simulation().Grid()).empty();
    }

    // A pet goes on when the pieces lie still, and its way depends on when the next move comes. What is
    // thrown from its board moves the pieces again.
    void Rest()
    {
        const auto* pets = FindPetSimulation(Simulation());
        do
        {
            Settle();
            Step(60);
        } while (!Simulation().IdleState().IsGridIdle() ||
                 (pets && !pets->IsIdle() && !Simulation().GetGoalsHandler().IsLevelCompleted()));
    }

    // Power-ups lie about for a while, so that fingers can rest on them.
    Switcher::MatchFound Choose(int move)
    {
        const auto taps = Switcher::FindPossibleTaps(Simulation().Grid());
        if (taps.size() > 1)
            return taps.front();
        const auto swaps = Switcher::FindPossibleSwaps(Simulation().Grid());
        return swaps[static_cast<std::size_t>(move) % swaps.size()];
    }

    // The finger rests where a touch would do something, or is on its way.
    void Interrupt(const Switcher::MatchFound& move)
    {
        const auto taps = Switcher::FindPossibleTaps(Simulation().Grid());
        const GridCoordinate cell = taps.empty() || Roll(2) == 0 ? move.first : taps.front().first;
        Engine::Input& input = flow.Stage.Input;
        Switcher::InGameBoosterHandle& boosters = Simulation().Boosters();
        if (Controller().IsSwitcherBoosterAllowed() && Roll(3) == 0)
        {
            boosters.TriggerInGameBoosterSequence(Switcher::InGameBoosterTypes::Whack);
            Step(10); // until it is armed
        }
        input.Press(0, ScreenAt(cell));
        Step(Roll(4));
        input.Move(0, ScreenAt(cell) + (ScreenAt(move.second) - ScreenAt(move.first)) * 0.3f);
        Step(Roll(2));
        const Engine::Vec2f last = ScreenAt(cell);
        input.Cancel(0); // as the window does in both cases
        if (Roll(2) == 0)
        {
            flow.Stage.Screen.FocusChanged.Raise(false);
            flow.Stage.Screen.FocusChanged.Raise(true);
        }
        else
            Resize(std::array{phone, Engine::Vec2f{1080, 1170}, Engine::Vec2f{1170, 540}}[Roll(3)]);
        Step(Roll(3));
        input.Move(0, last);
        input.Lift(0, last);
        Step(1 + Roll(10));
        if (boosters.WaitingForInGameBoosterInput())
            boosters.DisableInGameBooster(true);
    }

    void Resize(Engine::Vec2f size)
    {
        Engine::Screen& screen = flow.Stage.Screen;
        screen.Size = screen.SafeMax = size;
        screen.Resized.Raise();
    }

    int Roll(int count) { return std::uniform_int_distribution(0, count - 1)(_chance); }

    std::mt19937 _chance{3 + std::uint32_t(testing::UnitTest::GetInstance()->random_seed())};
};

TEST_F(InterruptedGames, EndLikeOthers)
{
    for (int game = 0; game < (IsLongRun ? 1000 : 5); ++game)
    {
        const int level = 15 + game * 7 % 400;
        ASSERT_EQ(Play(level, game + 1, true), Play(level, game + 1, false)) << "level " << level;
    }
}

} // namespace Vorsk::Game::Testing
