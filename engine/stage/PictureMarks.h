#pragma once

#include "engine/stage/ChangedPlaces.h"
#include "engine/stage/Projection.h"
#include "engine/stage/Renderer.h"

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <type_traits>
#include <vector>

namespace Engine
{

// Two looks are the same when the same has been added to them.
template <class T>
void AddTo(std::uint64_t& look, std::span<const T> values)
{
    static_assert(sizeof(T) % sizeof(std::uint64_t) == 0 && std::is_trivially_copyable_v<T>);
    const auto* bytes = reinterpret_cast<const char*>(values.data());
    for (std::size_t place = 0; place < values.size_bytes(); place += sizeof(std::uint64_t))
    {
        std::uint64_t part = 0;
        std::memcpy(&part, bytes + place, sizeof part);
        look = (look ^ part) * 0x9E3779B97F4A7C15u;
        look ^= look >> 32;
    }
}

// Everything that decides how pictures look, in the order in which they are drawn.
class Renderer::PictureMarks
{
public:
    explicit PictureMarks(const VideoMemory& textures)
        : _textures(textures)
    {
    }

    // Of a new frame. What its masks show comes first, since it decides how pictures look.
    void Begin(const RenderQueue& queue);
    std::span<const std::uint64_t> Masks() const { return _masks; }

    void Clear() { _marks.clear(); }
    void AddView(const View& view, Vec2f pixels);
    // In place of the picture that shows it, a view may be drawn there at once.
    void AddCanvases(float width, Vec2f pixels, const Texture* target, const View* straight);

    std::vector<ChangedPlaces::Mark>& All() { return _marks; }
    std::uint64_t Look() const;

private:
    std::uint64_t LookOf(const RenderQueue::Piece& piece, std::uint64_t mask) const;
    void Add(std::size_t rank, const Projection& projection, Vec2f pixels);

    const VideoMemory& _textures;
    const RenderQueue* _queue = nullptr;
    std::vector<std::uint64_t> _masks; // looks of the sets
    std::vector<ChangedPlaces::Mark> _marks;
};

} // namespace Engine
