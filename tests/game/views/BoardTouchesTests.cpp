#include "engine/base/Record.h"
#include "game/views/BoardLayout.h"
#include "game/views/BoardTouches.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace Vorsk::Game
{

namespace
{

using Engine::TouchPhase;

struct Move
{
    TouchPhase Phase;
    Engine::Vec2f Way; // from the middle of cell (0, 0)
    int Finger = 0;
};

struct Gesture
{
    const char* Name;
    std::vector<Move> Moves;
    std::string Expected;
};

constexpr TouchPhase began = TouchPhase::Began;
constexpr TouchPhase moved = TouchPhase::Moved;
constexpr TouchPhase ended = TouchPhase::Ended;

// Cells are half a unit wide.
const Gesture gestures[] = {
    {"a tap", {{began, {}}, {ended, {}}}, "down(0, 0) click(0, 0) "},
    {"a short way", {{began, {}}, {moved, {0.2f, 0}}, {ended, {0.2f, 0}}}, "down(0, 0) click(0, 0) "},
    {"just far enough", {{began, {}}, {moved, {0.2001f, 0}}, {ended, {}}}, "down(0, 0) drag(0, 0)Right "},
    {"a long way drags once",
     {{began, {}}, {moved, {0, 0.3f}}, {moved, {0, 0.9f}}, {ended, {0, 0.9f}}},
     "down(0, 0) drag(0, 0)Up "},
    {"a diagonal is vertical", {{began, {}}, {moved, {0.3f, -0.3f}}}, "down(0, 0) drag(0, 0)Down "},
    {"the longer axis wins", {{began, {}}, {moved, {-0.31f, 0.3f}}}, "down(0, 0) drag(0, 0)Left "},
    {"lifted before its movement was seen",
     {{began, {}}, {ended, {0.45f, 0}}},
     "down(0, 0) drag(0, 0)Right "},
    {"lifted a little over the edge", {{began, {0.2f, 0}}, {ended, {0.3f, 0}}}, "down(0, 0) "},
    {"the interface takes it over",
     {{began, {}}, {TouchPhase::Canceled, {}}, {moved, {1, 0}}},
     "down(0, 0) "},
    {"interrupted on its way", {{began, {}}, {TouchPhase::Canceled, {0.45f, 0}}}, "down(0, 0) "},
    {"a finger that never came down", {{moved, {1, 0}}, {ended, {1, 0}}}, ""},
    {"two fingers",
     {{began, {}}, {began, {1, 0}, 1}, {moved, {0.3f, 0}}, {ended, {1, 0}, 1}},
     "down(0, 0) down(2, 0) drag(0, 0)Right click(2, 0) "}};

} // namespace

TEST(BoardTouches, TellTapsFromDrags)
{
    BoardLayout layout;
    layout.CellSize = 0.5f;
    for (const Gesture& gesture : gestures)
    {
        std::string happened;
        BoardTouches touches;
        const auto note = [&](const char* what)
        {
            return [&happened, what](CellInteractionEvent touch)
            {
                happened += what + touch.Coordinate.ToString();
                if (touch.Direction != Switcher::GridDirection::None)
                    happened += Engine::EnumName(touch.Direction);
                happened += " ";
            };
        };
        const Engine::Connection down = touches.CellDown.Connect(note("down"));
        const Engine::Connection click = touches.CellClicked.Connect(note("click"));
        const Engine::Connection drag = touches.CellDragged.Connect(note("drag"));
        for (const Move& move : gesture.Moves)
            touches.Take({move.Finger, {}, move.Phase}, move.Way, layout);
        EXPECT_EQ(happened, gesture.Expected) << gesture.Name;
    }
}

} // namespace Vorsk::Game
