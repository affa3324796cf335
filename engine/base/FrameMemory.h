#pragma once

#include <array>
#include <cstddef>
#include <new>
#include <utility>

namespace Engine::Detail
{

// Memory for the frames of tasks. They come and go all the time in a few sizes, so that a new one mostly
// takes the place of an earlier one. Each thread keeps its own.
class FrameMemory
{
public:
    static void* Take(std::size_t size)
    {
        const std::size_t kind = GetKind(size);
        if (!IsKept || kind >= Kinds)
            return ::operator new(size);
        Place*& free = s_memory._free[kind];
        return free ? std::exchange(free, free->Next) : ::operator new((kind + 1) * Step);
    }

    static void Give(void* memory, std::size_t size)
    {
        const std::size_t kind = GetKind(size);
        if (!IsKept || kind >= Kinds)
            return ::operator delete(memory);
        Place*& free = s_memory._free[kind];
        free = ::new (memory) Place{free};
    }

    constexpr FrameMemory() = default;
    FrameMemory(const FrameMemory&) = delete;
    FrameMemory& operator=(const FrameMemory&) = delete;
    ~FrameMemory()
    {
        for (Place* free : _free)
            while (free)
                ::operator delete(std::exchange(free, free->Next));
    }

private:
    struct Place
    {
        Place* Next;
    };

    static constexpr std::size_t Step = 64;
    static constexpr std::size_t Kinds = 16;
    // The sanitizer can tell the use of a frame that has gone only when its memory goes, too.
    static constexpr bool IsKept = !__has_feature(address_sanitizer);

    static std::size_t GetKind(std::size_t size) { return (size - 1) / Step; }

    std::array<Place*, Kinds> _free{};
    static thread_local FrameMemory s_memory;
};

inline constinit thread_local FrameMemory FrameMemory::s_memory;

} // namespace Engine::Detail
