#pragma once

#include "engine/stage/RenderQueue.h"

namespace Engine
{

// How often the picture of a piece may be halved before the shader misses anything of it.
int HalvingsFor(const RenderQueue& queue, const RenderQueue::Piece& piece, float pixelsPerUnit);

} // namespace Engine
