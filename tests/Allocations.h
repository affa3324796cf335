#pragma once

#include <cstddef>

namespace Engine
{

// How often this thread has asked for memory so far. What runs every frame should not.
std::size_t AllocationCount();
// In bytes, without what libraries in C keep, such as the buffers of sound channels.
std::size_t HeldMemory();

} // namespace Engine
