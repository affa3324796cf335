#pragma once

#include "engine/base/Vector.h"

#include <gtest/gtest.h>

namespace Engine
{

// But for rounding errors on the way through a few matrices.
inline void ExpectNear(Vec3f actual, Vec3f expected)
{
    EXPECT_LT((actual - expected).Length(), 1e-3f)
        << actual.x << ", " << actual.y << ", " << actual.z << " instead of " << expected.x << ", "
        << expected.y << ", " << expected.z;
}

} // namespace Engine
