#pragma once

#include "engine/stage/Texture.h"

namespace Engine
{

// How many times the width and height of a picture are halved, for places where it is shown much smaller than
// it is. Neighbours in an atlas are too near for more than two.
int HalvingsOf(int width, int height);

Texture Halve(const Texture& picture);

} // namespace Engine
