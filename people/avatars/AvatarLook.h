#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Engine
{
struct SkeletonData;
}

namespace Vorsk::Shared
{

// The parts that an avatar wears, by their numbers. Its colours are rows of a gradient texture.
struct AvatarLook
{
    int Head = 1;
    int Iris = 1;
    int Hair = 18;
    int HeadGear = -1; // a crown has the number of the hair below it
    int Eyelash = 1;
    int Eyebrow = 2;
    int Glasses = -1;
    int FacialHair = 0;
};

// The skins of a look in the order in which they dress a figure. Some are missing, and are left out when it
// takes them.
std::vector<std::string> SkinsOf(const AvatarLook& look, const Engine::SkeletonData& figure);

} // namespace Vorsk::Shared
