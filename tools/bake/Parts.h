#pragma once

#include "engine/stage/RenderQueue.h"
#include "engine/stage/Texture.h"

namespace Engine
{

// Of a picture in an atlas page, from its lower left pixel on. They stay true in the small copies of the
// page, and where its pixels are blended with their neighbours.
PictureParts FindParts(const Texture& page, int x, int y, int width, int height);

} // namespace Engine
