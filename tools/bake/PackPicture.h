#pragma once

#include "engine/stage/Texture.h"

#include <string>

namespace Engine
{

// As a WebP file that loses nothing, also where a picture is clear: there it may add its light.
std::string PackPicture(const Texture& picture);

} // namespace Engine
