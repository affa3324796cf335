#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace Engine
{

// How far every pixel of a picture lies inside the edge of a shape, or outside with a minus, in pixels. The
// picture tells how much of each pixel the shape covers, row by row.
std::vector<float> MeasureDistances(std::span<const std::uint8_t> coverage, int width, int height);

} // namespace Engine
