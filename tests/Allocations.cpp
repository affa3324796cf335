/*
 * Replaces the global new and delete to count the calls of new per thread and the heap bytes held
 * by all threads together.
 */
#include "Allocations.h"

#include <atomic>
#include <cstdlib>
#include <malloc.h>
#include <new>

namespace
{

constinit thread_local std::size_t count = 0;
std::atomic<std::size_t> held = 0;

} // namespace

void* operator new(std::size_t size, const std::nothrow_t&) noexcept
{
    ++count;
    void* memory = std::malloc(size != 0 ? size : 1);
    // Counts the usable size, which delete can ask for again and subtract exactly; for null it is
    // 0.
    held += malloc_usable_size(memory);
    return memory;
}

void* operator new(std::size_t size)
{
    if (void* memory = operator new(size, std::nothrow))
        return memory;
    throw std::bad_alloc();
}

// Inlined next to a call of new, it would look like a mismatch.
[[gnu::noinline]] void operator delete(void* memory) noexcept
{
    held -= malloc_usable_size(memory);
    std::free(memory);
}

[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept
{
    operator delete(memory);
}

std::size_t Engine::AllocationCount()
{
    return count;
}

std::size_t Engine::HeldMemory()
{
    return held;
}
