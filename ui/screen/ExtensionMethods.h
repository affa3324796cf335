#pragma once

#include "engine/base/DateTime.h"
#include "engine/base/Vector.h"
#include "engine/stage/Assets.h"

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Engine
{
struct Sprite;
}

// Small helpers that every screen shares.
namespace Vorsk::Shared
{

// Pointers without the empty ones, in their order.
template <class Pointer>
std::vector<Pointer> FilterNulls(std::vector<Pointer> items)
{
    std::erase_if(items, [](const Pointer& item) { return !item; });
    return items;
}

// How players read amounts: "1 234 567".
std::string WithThousandsApart(std::int64_t number);

// How long ago something was: "5 min ago". Empty for no time at all.
std::string ToAgoString(Engine::DateTime::Duration span);

// By the two letters of its country; the flag "ZZ" for players who have none, or one that nobody knows.
Engine::Asset<Engine::Sprite> GetFlagSprite(Engine::Assets& assets,
                                            const std::optional<std::string>& countryCode);

template <Engine::Vector V>
constexpr V WithNewX(V vector, float x)
{
    vector.x = x;
    return vector;
}

template <Engine::Vector V>
constexpr V WithNewY(V vector, float y)
{
    vector.y = y;
    return vector;
}

constexpr Engine::Vec3f WithNewZ(Engine::Vec3f vector, float z)
{
    vector.z = z;
    return vector;
}

} // namespace Vorsk::Shared
