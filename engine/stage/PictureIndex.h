#pragma once

#include "engine/base/Vector.h"

#include <boost/describe/class.hpp>

#include <string>
#include <vector>

namespace Engine
{

// A picture as the build has drawn it: a part of an atlas page.
struct BakedPicture
{
    std::string Name;   // "icons/coin"
    std::string Damage; // why it could not be drawn; empty when all is well
    int Page = 0;
    Vec2f UvMin;
    Vec2f UvMax;
    Vec2f Size;
    Vec2f Pivot{0.5f, 0.5f};
    float PixelsPerUnit = 100;
    Vec2f BorderMin;
    Vec2f BorderMax;
};
BOOST_DESCRIBE_STRUCT(BakedPicture, (),
                      (Name, Damage, Page, UvMin, UvMax, Size, Pivot, PixelsPerUnit, BorderMin, BorderMax))

struct PageSize
{
    int Width = 0;
    int Height = 0;
};
BOOST_DESCRIBE_STRUCT(PageSize, (), (Width, Height))

// Stands as pictures/index.json beside the pages, pictures/0.png and so on, whose colours are multiplied by
// their opacity.
struct PictureIndex
{
    std::vector<PageSize> Pages;
    std::vector<BakedPicture> Pictures;
};
BOOST_DESCRIBE_STRUCT(PictureIndex, (), (Pages, Pictures))

} // namespace Engine
