/*
 * Flicks a finger over the board hundreds of times at several frame rates, and checks that each
 * flick starts exactly the swap it was meant for. For each one a swap without a match is chosen,
 * the finger is moved between and during frames, and the board is left to settle before the next.
 * The swaps are recorded from the event of the simulation, so the whole way from touch to swap is
 * covered.
 */
#include "game/GameTest.h"

#include <ranges>

namespace Vorsk::Game::Testing
{

using Switcher::GridCoordinate;
using Switcher::GridItem;
using namespace std::chrono_literals;

class Flicks : public GameTest
{
protected:
    // To a neighbour with which it makes no match, so that one board serves all.
    Switcher::UserInputData ChooseSwap()
    {
        const Switcher::CellGrid& grid = Simulation().Grid();
        const auto matches = Switcher::FindPossibleSwaps(grid);
        // Tries at random until a pair fits, so the board has to have at least one swap that makes
        // no match.
        while (true)
        {
            const GridCoordinate from(Core::PickIndex(_dice, grid.Width()),
                                      Core::PickIndex(_dice, grid.Height()));
            const GridCoordinate ways[] = {from.Up(), from.Down(), from.Left(), from.Right()};
            const GridCoordinate to = ways[Core::PickIndex(_dice, 4)];
            const Switcher::MatchFound swap{from, to};
            const auto isSwap = [&](const Switcher::MatchFound& match)
            { return match.PosCheck(swap) || match.InvertedCheck(swap); };
            // The neighbour may lie outside, so it is tested for being inside the grid before its
            // cell is read. A match counts in both directions.
            if (!grid.Get(from)->NotTargetable() && grid.IsInsideGrid(to) && !grid.Get(to)->NotTargetable() &&
                std::ranges::none_of(matches, isSwap))
                return {Switcher::UserInputType::Swipe, from, to};
        }
    }

    // The finger is seen every 10 ms, and the frames begin when they like.
    void Flick(GridCoordinate from, GridCoordinate to, std::chrono::milliseconds frame)
    {
        const Engine::Vec2f start = ScreenAt(from);
        // Between 0.6 and 3 cells in steps of 0.2: a flick may stop short of the neighbour or
        // shoot far past it, and still means the neighbour.
        const float cells = 0.6f + 0.2f * static_cast<float>(Core::PickIndex(_dice, 13));
        const Engine::Vec2f way = (ScreenAt(to) - start) * cells;
        // The flick lasts 50 ms. At 15 frames a second a frame takes 66 ms, so with 50 ms or more
        // left until the next one, press and lift fall between the same two frames.
        auto untilFrame = std::chrono::milliseconds(Core::PickIndex(_dice, static_cast<int>(frame.count())));
        flow.Stage.Input.Press(0, start);
        for (int part = 1; part <= 5; ++part)
        {
            // One frame at most fits into a part, which holds for frames of 10 ms or longer. With
            // 16 ms frames and 2 ms left, a frame is run, 18 ms are left, and 8 ms after this
            // part.
            if (untilFrame < 10ms)
            {
                flow.Stage.Step(frame);
                untilFrame += frame;
            }
            untilFrame -= 10ms;
            flow.Stage.Input.Move(0, start + way * (static_cast<float>(part) / 5));
        }
        flow.Stage.Input.Lift(0, start + way);
        for (int i = 0; i < 3; ++i)
            flow.Stage.Step(frame);
    }

private:
    // Begins with the same number in each run, so a flick that fails can be repeated.
    Core::MersenneTwisterRandom _dice{25};
};

TEST_F(Flicks, AreTakenHoweverFewFramesThereAre)
{
    Open(5);
    std::vector<std::pair<GridItem*, GridItem*>> swaps;
    const auto started = Simulation().ItemSwapStarted.Connect([&](GridItem& first, GridItem* second)
                                                              { swaps.emplace_back(&first, second); });
    for (const int framesPerSecond : {15, 20, 30, 60})
        for (int flick = 0; flick < 200; ++flick)
        {
            const auto [type, from, to] = ChooseSwap();
            // Read before the flick, while the items still stand in their cells. The comparison
            // below also demands their order, and that there was no second swap.
            const std::pair wanted(Simulation().Grid().GetItem(from), Simulation().Grid().GetItem(to));
            swaps.clear();
            Flick(from, to, 1000ms / framesPerSecond);
            Settle();
            EXPECT_EQ(swaps, std::vector{wanted})
                << "from " << from.ToString() << " to " << to.ToString() << " at " << framesPerSecond;
        }
}

} // namespace Vorsk::Game::Testing
