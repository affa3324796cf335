#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Engine
{

struct Pixel
{
    std::uint8_t r = 0;
    std::uint8_t g = 0;
    std::uint8_t b = 0;
    std::uint8_t a = 0;

    bool operator==(const Pixel&) const = default;
};

enum class Filter
{
    Smooth,
    Nearest,
    Edges // no colours: a byte tells how far inside a shape a pixel is, so its edge is sharp at every size
};

// In pixels of a texture of edges, to both sides: how far away the edge is where its bytes are 0 and 255.
inline constexpr int EdgeReach = 12;

// A picture of pixels, row 0 at the bottom. The renderer brings it to video memory when it is first drawn and
// after a change, so textures are made and written without a window too. A camera may draw into one.
class Texture
{
public:
    Texture(int width, int height, Filter filter = Filter::Smooth);
    // Lies in files, with its colours multiplied by their opacity: the whole, and copies whose width and
    // height are halved once or more. What the screen has use for is read on another thread when it is first
    // drawn, and shows nothing until it is there; no copy of it stays in main memory.
    using Reader = std::function<std::shared_ptr<const Texture>(int halvings)>;
    Texture(int width, int height, Reader read);
    Texture(Texture&&) = default;
    Texture& operator=(Texture&&) = default;

    int Width() const { return _width; }
    int Height() const { return _height; }
    Filter Filtering() const { return _filter; }

    std::span<const Pixel> Pixels() const { return _pixels; }
    // For writing; the whole picture is sent again.
    std::span<Pixel> Change() { return ChangeRows(0, _height); }
    // Only these rows are sent again.
    std::span<Pixel> ChangeRows(int first, int count);
    // The same for a texture of edges.
    std::span<std::uint8_t> ChangeEdges(int first, int count);

    static std::shared_ptr<Texture> FromPng(std::string_view bytes);
    std::string ToPng() const;

private:
    friend class Renderer;

    struct Shown; // what the renderer knows of it

    void NoteChange(int first, int count);

    int _width;
    int _height;
    Filter _filter;
    std::vector<Pixel> _pixels; // or
    std::vector<std::uint8_t> _edges;
    std::shared_ptr<Shown> _shown;
    // What has changed since the renderer last saw it.
    mutable int _firstChangedRow = 0;
    mutable int _endOfChangedRows = 0;
};

} // namespace Engine
