/*
 * Turns the touches of fingers into presses, drags and clicks on cells. Take remembers where each
 * finger came down, under the finger's number, so that several fingers do not mix, and later
 * phases look that record up. A drag marks the record, which keeps the same touch from dragging
 * twice or ending as a click.
 */
#include "game/views/BoardTouches.h"

#include "game/views/BoardLayout.h"

#include <cmath>

namespace Vorsk::Game
{

namespace
{

using Switcher::GridDirection;

constexpr float dragDistance = 0.4f; // in cells

GridDirection DirectionOf(Engine::Vec2f way)
{
    // A tie counts as vertical: (0.3, 0.3) gives Up, while (-0.5, 0.3) gives Left.
    if (std::abs(way.x) > std::abs(way.y))
        return way.x < 0 ? GridDirection::Left : GridDirection::Right;
    return way.y < 0 ? GridDirection::Down : GridDirection::Up;
}

Switcher::GridCoordinate CellAt(Engine::Vec2f position, const BoardLayout& layout)
{
    return layout.WorldToGridCoordinate({position.x, position.y, 0});
}

} // namespace

void BoardTouches::Take(const Engine::Touch& touch, Engine::Vec2f position, const BoardLayout& layout)
{
    if (touch.Phase == Engine::TouchPhase::Began)
        return Start(touch.Finger, position, layout);
    // A finger without a record, such as one already cancelled, is ignored.
    const auto data = _touchDatas.find(touch.Finger);
    if (data == _touchDatas.end())
        return;
    if (touch.Phase == Engine::TouchPhase::Moved)
        Move(data->second, position, layout);
    else if (touch.Phase == Engine::TouchPhase::Canceled) // whoever is interrupted has meant nothing
        _touchDatas.erase(data);
    else if (touch.Phase == Engine::TouchPhase::Ended)
    {
        // A quick finger moves and leaves within one frame.
        Move(data->second, position, layout);
        // A copy, since erasing destroys the record that End still reads.
        const TouchData ended = data->second;
        _touchDatas.erase(data);
        End(ended, position, layout);
    }
}

void BoardTouches::Start(int finger, Engine::Vec2f position, const BoardLayout& layout)
{
    const Switcher::GridCoordinate cell = CellAt(position, layout);
    _touchDatas[finger] = {position, cell};
    CellDown.Raise({cell});
}

void BoardTouches::Move(TouchData& data, Engine::Vec2f position, const BoardLayout& layout)
{
    // Measured from the start, not from the last move, so that slow drags add up. With a CellSize
    // of 2 the way must exceed 0.8.
    const Engine::Vec2f way = position - data.StartPosition;
    if (data.HasDragged || way.Length() <= dragDistance * layout.CellSize)
        return;
    data.HasDragged = true;
    CellDragged.Raise({CellAt(data.StartPosition, layout), DirectionOf(way)});
}

void BoardTouches::End(const TouchData& data, Engine::Vec2f position, const BoardLayout& layout)
{
    if (const Switcher::GridCoordinate cell = CellAt(position, layout);
        !data.HasDragged && cell == data.TappedCoordinate)
        CellClicked.Raise({cell});
}

} // namespace Vorsk::Game
