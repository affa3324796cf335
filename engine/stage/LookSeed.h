#pragma once

#include "engine/stage/Object.h"

#include <cmath>
#include <cstdint>
#include <functional>
#include <string>

namespace Engine
{

// For what looks random. It comes from what an object is and where it stands, not from what else there is: so
// the same scene gives the same picture, also after something was added to it.
inline std::uint32_t LookSeed(const Object& object)
{
    const Vec3f place = object.WorldPosition();
    auto seed = static_cast<std::uint32_t>(std::hash<std::string>()(object.Name));
    for (const float coordinate : {place.x, place.y})
        seed = seed * 31 + static_cast<std::uint32_t>(std::lround(coordinate * 100));
    return seed;
}

} // namespace Engine
