#pragma once

#include <memory>
#include <vector>

namespace Engine
{

class Texture;

// One of half the width and height of a picture, and one of a quarter, keep it smooth where it is shown much
// smaller than it is.
struct SmallCopy
{
    int Width;
    int Height;
    int Column; // in the strip above the picture
};
std::vector<SmallCopy> SmallCopiesOf(int width, int height);

// The picture with its copies side by side above it. A driver may take longer than a frame to make them, so
// pictures from files bring theirs along.
std::shared_ptr<const Texture> AddSmallCopies(const Texture& picture);

} // namespace Engine
