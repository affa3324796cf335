#pragma once

#include "engine/stage/Texture.h"

#include <memory>
#include <string_view>

namespace Engine
{

// A WebP file, as the build packs pictures. Raises an error when it is damaged.
std::shared_ptr<Texture> UnpackPicture(std::string_view bytes);

} // namespace Engine
