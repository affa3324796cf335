#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Affine.h"
#include "engine/stage/Color.h"

#include <boost/describe/enum.hpp>

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace Engine
{

class Texture;

// What is drawn later lies above: first all of the world, then the canvases. Within the world the layer
// decides, then the order, then the depth (the farther first); what is still equal stays as it was given. On
// a canvas only the canvas's own order counts.
struct DrawOrder
{
    bool IsOnCanvas = false;
    int Layer = 0; // index of a sorting layer
    int Order = 0;
    float Depth = 0;
};

enum class Blend
{
    Normal,
    Add
};
BOOST_DESCRIBE_ENUM(Blend, Normal, Add)

enum class Masking
{
    None,
    Inside,
    Outside
};
BOOST_DESCRIBE_ENUM(Masking, None, Inside, Outside)

struct Box
{
    Vec2f Min;
    Vec2f Max;

    bool operator==(const Box&) const = default;
};

// Where and how an object is drawn. It is handed down the tree; OnDrawTree may change it for a subtree.
struct DrawPlace
{
    Affine World;
    Vec2f Size; // of its rectangle
    int ObjectLayer = 0;
    float Alpha = 1;
    // On a canvas everything is drawn in the order of the tree.
    std::optional<int> CanvasOrder;
    std::optional<Box> Clip; // world units
};

// What pictures must share to be drawn in one call.
struct Brush
{
    const Engine::Texture* Texture = nullptr;  // none is plain white
    const Engine::Texture* Gradient = nullptr; // recolours by brightness; each vertex names its row
    Engine::Blend Blend = Blend::Normal;
    Engine::Masking Masking = Masking::None;

    bool operator==(const Brush&) const = default;
};

struct Vertex
{
    Vec2f Position; // in the world
    Vec2f Uv;
    Color Light; // multiplies the picture; may be above 1
    float GradientRow = 0;
};

// The pictures of one frame.
class RenderQueue
{
public:
    // Triangles are triples of indices into the vertices.
    void Add(const DrawPlace& place, const DrawOrder& order, const Brush& brush,
             std::span<const Vertex> vertices, std::span<const std::uint16_t> triangles);
    // Lower left, lower right, upper left, upper right.
    void AddQuad(const DrawPlace& place, const DrawOrder& order, const Brush& brush,
                 std::span<const Vertex, 4> corners);
    // What it shows counts as inside, for pictures from one order to another. Its opacity counts.
    void AddMask(const DrawPlace& place, const DrawOrder& from, const DrawOrder& to, const Brush& brush,
                 std::span<const Vertex, 4> corners);

    void Clear();

    struct Piece
    {
        DrawOrder Order;
        Engine::Brush Brush;
        int ObjectLayer;
        std::optional<Box> Clip;
        std::uint32_t FirstIndex;
        std::uint32_t IndexCount;
    };

    struct Mask
    {
        DrawOrder From;
        DrawOrder To;
        Piece Shape;
    };

    // Sorted; equal neighbours are joined already.
    std::span<const Piece> Sort();
    std::span<const Mask> Masks() const { return _masks; }
    std::span<const Vertex> Vertices() const { return _vertices; }
    std::span<const std::uint32_t> Indices() const { return _indices; }

private:
    std::vector<Piece> _pieces;
    std::vector<Mask> _masks;
    std::vector<Vertex> _vertices;
    std::vector<std::uint32_t> _indices;
};

} // namespace Engine
