#pragma once

#include <cstddef>

namespace Engine
{

// How often this program has asked for memory so far. What runs every frame should not.
std::size_t AllocationCount();

} // namespace Engine
