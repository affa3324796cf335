#pragma once

#include <filesystem>
#include <iosfwd>

namespace Engine
{

// Draws all SVG pictures of a folder into atlas pages, with an index that the game reads. The density says
// how many pixels a reference pixel gets. A damaged picture is reported and noted in the index; the others go
// on.
//
// The root element of a picture may say more about it, in reference pixels from the lower left corner:
//     <svg width="200" height="80" data-pivot="0.5 0" data-units="100" data-border="30 20 30 20" ...>
// The pivot is a part of its size, the units are the pixels of a world unit, and the border keeps its size
// when the picture is stretched: left, bottom, right, top.
//
// The flags of all countries come from a typeface with little pictures, as "flags/SE"; none when its path is
// empty.
void BakePictures(const std::filesystem::path& source, const std::filesystem::path& target, float density,
                  const std::filesystem::path& flags, std::ostream& complaints);

} // namespace Engine
