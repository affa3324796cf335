#pragma once

#include "tools/bake/Surface.h"

#include <filesystem>
#include <string>
#include <vector>

namespace Engine
{

struct Flag
{
    std::string Country; // its two letters, such as "SE"
    Surface Picture = OwnSurface(nullptr);
};

// Every flag of a typeface with little pictures, in which the letters of a country make its flag.
std::vector<Flag> DrawFlags(const std::filesystem::path& typeface);

} // namespace Engine
