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
    // Of the page: beyond the one the picture is clear, within the other it hides what is behind.
    Vec2f VisibleMin;
    Vec2f VisibleMax;
    Vec2f OpaqueMin;
    Vec2f OpaqueMax;
};
BOOST_DESCRIBE_STRUCT(BakedPicture, (),
                      (Name, Damage, Page, UvMin, UvMax, Size, Pivot, PixelsPerUnit, BorderMin, BorderMax,
                       VisibleMin, VisibleMax, OpaqueMin, OpaqueMax))

struct PageSize
{
    int Width = 0;
    int Height = 0;
};
BOOST_DESCRIBE_STRUCT(PageSize, (), (Width, Height))

// Stands as pictures/index.json beside the pages, whose colours are multiplied by their opacity.
struct PictureIndex
{
    std::vector<PageSize> Pages;
    std::vector<BakedPicture> Pictures;
};
BOOST_DESCRIBE_STRUCT(PictureIndex, (), (Pages, Pictures))

// Of a page, or of a copy whose width and height are halved once or twice: "7.png", "7-half.png",
// "7-quarter.png".
inline std::string PageFile(int number, int halvings = 0)
{
    constexpr const char* copies[] = {"", "-half", "-quarter"};
    return std::to_string(number) + copies[halvings] + ".png";
}

} // namespace Engine
