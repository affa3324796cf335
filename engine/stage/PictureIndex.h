#pragma once

#include "engine/base/Vector.h"

#include <boost/describe/class.hpp>

#include <string>
#include <vector>

namespace Engine
{

struct PagePart
{
    Vec2f Min;
    Vec2f Max;
};
BOOST_DESCRIBE_STRUCT(PagePart, (), (Min, Max))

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
    // Of the page: outside of these the picture is clear, within the other it hides what is behind.
    std::vector<PagePart> Visible;
    PagePart Opaque;
};
BOOST_DESCRIBE_STRUCT(BakedPicture, (),
                      (Name, Damage, Page, UvMin, UvMax, Size, Pivot, PixelsPerUnit, BorderMin, BorderMax,
                       Visible, Opaque))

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

// Of a page, or of a copy whose width and height are halved once or twice: "7.webp", "7-half.webp",
// "7-quarter.webp".
inline std::string PageFile(int number, int halvings = 0)
{
    constexpr const char* copies[] = {"", "-half", "-quarter"};
    return std::to_string(number) + copies[halvings] + ".webp";
}

} // namespace Engine
