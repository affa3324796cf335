/*
 * Gives the dot and cross products of 3D vectors, also for use in constant expressions.
 */
#pragma once

#include "engine/base/Vector.h"

namespace Engine
{

constexpr float Dot(Vec3f a, Vec3f b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

constexpr Vec3f Cross(Vec3f a, Vec3f b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

} // namespace Engine
