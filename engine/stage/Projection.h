#pragma once

#include "engine/stage/RenderQueue.h"

namespace Engine
{

// How the world, or a canvas, lies on the target: the columns of a matrix.
struct Projection
{
    Vec2f X;
    Vec2f Y;
    Vec2f Offset;
};

Projection ProjectionOf(const View& view, Vec2f pixels);
// A canvas that is so many units wide.
Projection ProjectionOfCanvas(float width, Vec2f pixels);

// Around a box of the world, or of a canvas.
Box OnScreen(const Box& box, const Projection& projection, Vec2f pixels);

bool IsSeenBy(const View& view, const RenderQueue::Piece& piece);

} // namespace Engine
