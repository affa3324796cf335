#pragma once

#include "engine/stage/Texture.h"

#include <cstdint>
#include <memory>

namespace Engine
{

class PictureLoad;
class VideoTexture;

struct Texture::Shown
{
    std::shared_ptr<VideoTexture> Video{};
    std::uint64_t Look = 0; // another one for each picture that is ever on the screen

    // Of one that lies in files.
    Reader Read{};
    int Halvings = 0;                    // of the largest copy that is there
    int Needed = 0;                      // halvings of the copy that is sharp enough
    std::uint64_t LastNeeded = 0;        // the frame
    std::uint64_t LastSharp = 0;         // the frame that needed no smaller copy than is there
    std::shared_ptr<PictureLoad> Load{}; // of another copy
};

} // namespace Engine
