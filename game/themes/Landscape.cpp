/*
 * Arranges the scenery around the board to suit the screen. Surround remembers the board and the
 * sun's first height, then calls Fit, which runs again whenever the screen is resized. Fit scales
 * the ground, lifts the sun clear of the board and puts the other pieces into the gaps that
 * remain. Pieces with too little room are hidden, and all but the ground may be missing.
 */
#include "game/themes/Landscape.h"

#include "engine/stage/Canvas.h"
#include "engine/stage/Stage.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/CellGrid.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Game
{

namespace
{

// What the bars take of the screen, in units of the interface.
constexpr float upperBar = 290;
constexpr float lowerBar = 250;
constexpr float margin = 0.12f;  // on each side
constexpr float smallest = 0.6f; // anything smaller would look lost
constexpr float largestGround = 1.15f;

// In world units at scale 1: 512 pixels at 100 per unit make 5.12.
float WidthOf(const Engine::SpriteRenderer& picture)
{
    return picture.Picture->Size.x / picture.Picture->PixelsPerUnit;
}

float HeightOf(const Engine::SpriteRenderer& picture)
{
    return picture.Picture->Size.y / picture.Picture->PixelsPerUnit;
}

// Makes it no larger than its place. Answers false when there is no room for it.
bool Fill(Engine::SpriteRenderer& thing, float place, float own)
{
    // Never enlarges. A piece of 2.2 in a place of 2 gets (2 - 0.24) / 2.2 = 0.8 and shows; in a
    // place of 1 it gets about 0.35 and is hidden.
    const float size = std::min((place - 2 * margin) / own, 1.0f);
    thing.Owner().SetActive(size >= smallest);
    thing.Owner().LocalScale = {size, size, 1};
    return size >= smallest;
}

void StandBetween(Engine::SpriteRenderer* thing, float lower, float upper)
{
    if (thing && Fill(*thing, upper - lower, HeightOf(*thing)))
        thing->Owner().LocalPosition.y = (lower + upper) / 2;
}

} // namespace

void Landscape::Surround(SwitcherGridView& board)
{
    _board = board;
    // Read once, before Fit moves the sun. Read later, it would be the raised height, and the sun
    // could not sink again.
    if (Sun)
        _horizon = Sun->Owner().LocalPosition.y;
    _resized = Stage().Screen.Resized.Connect([this] { Fit(); });
    Fit();
}

void Landscape::Fit()
{
    const Engine::Camera& camera = *_board->Camera;
    const Engine::Screen& screen = Stage().Screen;
    const float halfWidth = camera.Size * camera.Aspect();
    // The cap of 1.15 limits just the stretch for width. The height is covered whatever scale that
    // takes.
    const float cover = std::max({1.0f, std::min(2 * halfWidth / WidthOf(*Ground), largestGround),
                                  2 * camera.Size / HeightOf(*Ground)});
    Ground->Owner().LocalScale = {cover, cover, 1};

    const BoardLayout& layout = _board->Layout();
    const float halfCell = layout.CellSize / 2;
    const float top =
        layout.GetWorldPosition(Engine::Vec2f{0, float(_board->Grid().Height() - 1)}).y + halfCell;
    const float bottom = layout.GetWorldPosition(Engine::Vec2f{}).y - halfCell;
    if (Sun)
        Sun->Owner().LocalPosition.y =
            std::max(_horizon, (top + margin) / cover + HeightOf(*Sun) * Sun->Owner().LocalScale.y / 2);
    // World units for one unit of the interface. With a camera size of 10 and a screen 1000 units
    // high it is 0.02, so the upper bar takes 5.8.
    const float unit = camera.Size * 2 / (screen.Size.y * screen.UnitsPerPixel());
    StandBetween(Above.Get(), top, camera.ToWorld(screen.SafeMax).y - upperBar * unit);
    StandBetween(Below.Get(), camera.ToWorld(screen.SafeMin).y + lowerBar * unit, bottom);

    // On a screen no wider than WidestBoardAspect the gap at the sides is zero, and both side
    // pieces are hidden.
    const float widestBoard = camera.Size * std::min(camera.Aspect(), WidestBoardAspect);
    for (const auto& [side, direction] : {std::pair(Left.Get(), -1.0f), std::pair(Right.Get(), 1.0f)})
        if (side && Fill(*side, halfWidth - widestBoard, WidthOf(*side)))
            side->Owner().LocalPosition.x = direction * (halfWidth + widestBoard) / 2;
}

} // namespace Vorsk::Game
