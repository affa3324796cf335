#pragma once

#include "engine/base/Event.h"
#include "engine/base/Vector.h"
#include "engine/stage/Input.h"
#include "switcher/board/GridCoordinate.h"

#include <map>

namespace Vorsk::Game
{

struct BoardLayout;

// What a finger did with a cell. Directions are those of the screen.
struct CellInteractionEvent
{
    Switcher::GridCoordinate Coordinate;
    Switcher::GridDirection Direction = Switcher::GridDirection::None;

    bool operator==(const CellInteractionEvent&) const = default;
};

// Makes events of fingers on the board. A finger that comes down always says so. One that moves far enough
// drags the cell where it came down, once, and is no click any more. One that is lifted where it came down
// clicks. The cells may lie beside the board.
class BoardTouches
{
public:
    // The position is the finger's in the world.
    void Take(const Engine::Touch& touch, Engine::Vec2f position, const BoardLayout& layout);

    Engine::Event<CellInteractionEvent> CellDown;
    Engine::Event<CellInteractionEvent> CellClicked;
    Engine::Event<CellInteractionEvent> CellDragged;

private:
    struct TouchData
    {
        Engine::Vec2f StartPosition;
        Switcher::GridCoordinate TappedCoordinate = Switcher::GridCoordinate::Null;
        bool HasDragged = false;
    };

    void Start(int finger, Engine::Vec2f position, const BoardLayout& layout);
    void Move(TouchData& data, Engine::Vec2f position, const BoardLayout& layout);
    void End(const TouchData& data, Engine::Vec2f position, const BoardLayout& layout);

    std::map<int, TouchData> _touchDatas; // of the fingers that are down
};

} // namespace Vorsk::Game
