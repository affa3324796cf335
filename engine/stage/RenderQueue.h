#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Affine.h"
#include "engine/stage/Color.h"

#include <boost/describe/enum.hpp>

#include <array>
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

    bool operator==(const DrawOrder&) const = default;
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

// Masks open only pictures of the same scope, and reach no farther than those of the scope around it.
struct MaskScope
{
    const MaskScope* Outer = nullptr;
};

struct Box
{
    Vec2f Min;
    Vec2f Max;

    bool operator==(const Box&) const = default;
};

// Places in a texture: a picture is clear outside of what is visible, and hides all behind its opaque part.
struct PictureParts
{
    std::vector<Box> Visible; // side by side; none when it is all visible
    Box Opaque{};
};

// Where and how an object is drawn. It is handed down the tree; OnDrawTree may change it for a subtree.
struct DrawPlace
{
    Affine World;
    Vec2f Size;              // of its rectangle
    Vec2f Pivot{0.5f, 0.5f}; // the place in the rectangle that is the object's own (0, 0)
    int ObjectLayer = 0;
    float Alpha = 1;
    float Light = 1; // darkens below 1
    // On a canvas everything is drawn in the order of the tree.
    std::optional<int> CanvasOrder;
    Engine::Texture* CanvasTarget = nullptr; // none is the screen
    const Engine::MaskScope* MaskScope = nullptr;
    std::optional<Box> Clip; // world units

    // The rectangle in the object's own space.
    constexpr Box Area() const
    {
        const Vec2f low{-Size.x * Pivot.x, -Size.y * Pivot.y};
        return {low, low + Size};
    }
};

// What a picture is drawn with.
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
    // Of a texture of edges: how many of its pixels the shape is larger on each side.
    float Swelling = 0;
};

// Lower left, lower right, upper left, upper right.
using Quad = std::array<Vertex, 4>;

// What a camera sees, and where it shows it.
struct View
{
    Affine Eye;                        // the camera's place in the world, never scaled
    float Size = 5;                    // half the height, in world units
    std::uint32_t Layers = 0;          // a bit for each object layer
    int Order = 0;                     // the higher ones come later
    std::optional<Color> Background;   // none leaves what was there
    Engine::Texture* Target = nullptr; // none is the screen
};

Box BoundsOf(std::span<const Vertex> vertices);

// Shows a part of a texture in an area of an object's own space.
Quad MakeQuad(const Affine& world, const Box& area, const Box& uv, Color light, int gradientRow = 0);

// The pictures of one frame.
class RenderQueue
{
public:
    // Triangles are triples of indices into the vertices.
    void Add(const DrawPlace& place, const DrawOrder& order, const Brush& brush,
             std::span<const Vertex> vertices, std::span<const std::uint16_t> triangles);
    void AddQuad(const DrawPlace& place, const DrawOrder& order, const Brush& brush, const Quad& quad,
                 const PictureParts& parts = {});
    // What it shows counts as inside, for pictures of its scope from one order to another. Its opacity
    // counts.
    void AddMask(const DrawPlace& place, const DrawOrder& from, const DrawOrder& to,
                 const Engine::Texture* texture, const Quad& quad);

    void AddView(const View& view);
    // A texture that a canvas draws into, one unit a pixel.
    void AddCanvasTarget(Engine::Texture& texture) { _canvasTargets.push_back(&texture); }

    void Clear();

    // Pictures that one call can draw.
    struct Piece
    {
        DrawOrder Order;
        Engine::Brush Brush; // how it blends stands in its vertices
        int MaskChannel = 0; // where its masks are drawn; they share one with others that don't touch them
        const Engine::MaskScope* MaskScope = nullptr;
        int ObjectLayer = 0;
        Engine::Texture* CanvasTarget = nullptr;
        Box Bounds{};
        std::uint32_t FirstIndex = 0;
        std::uint32_t IndexCount = 0;
        // Of those that were added, not of what one call draws.
        std::uint32_t FirstVertex = 0;
        std::uint32_t VertexCount = 0;
        std::uint32_t FirstOpaque = 0;
        std::uint32_t OpaqueCount = 0;
    };

    struct Mask
    {
        DrawOrder From;
        DrawOrder To;
        Piece Shape;

        bool AppliesTo(const Piece& piece, const MaskScope* scope) const;
    };

    // Masks that together open some pictures.
    struct MaskSet
    {
        std::uint32_t First = 0; // in _maskNumbers
        std::uint32_t Count = 0;
        int Channel = 0;
        std::optional<std::size_t> Outer{}; // the set that cuts these masks
        Engine::Texture* CanvasTarget = nullptr;
        bool IsOnCanvas = false;
        Box Area{};   // of the masks
        Box Opened{}; // of the pictures
    };

    // The colours of a texture. Masks lie in a later one than those that cut them.
    static constexpr int ChannelsInTexture = 4;

    // Puts everything in order, once a frame, and joins what can be drawn in one call: equal neighbours, and
    // equal pictures with others between them that they don't touch, such as the labels of a list.
    void Sort();
    std::span<const Piece> Pieces() const { return _sorted; }
    // What hides all behind it, roughly the nearest first. It is drawn before the pieces, which leave out
    // what their depths say is hidden, and what is there already.
    std::span<const Piece> OpaqueParts() const { return _opaque; }
    // Of the vertices: 1 is the farthest, -1 the nearest.
    std::span<const float> Depths() const { return _depths; }
    // What was added, in the order in which it is drawn, with the masks that open it.
    std::size_t Count() const { return _keys.size(); }
    const Piece& Drawn(std::size_t rank) const { return _pieces[_keys[rank].Index]; }
    std::optional<std::size_t> MaskSetOver(std::size_t rank) const { return _setOfPiece[_keys[rank].Index]; }

    std::span<const Mask> Masks() const { return _masks; }
    std::span<const MaskSet> MaskSets() const { return _maskSets; }
    std::span<const std::uint32_t> MasksOf(const MaskSet& set) const
    {
        return std::span(_maskNumbers).subspan(set.First, set.Count);
    }
    std::span<const View> Views() const { return _views; }
    std::span<Engine::Texture* const> CanvasTargets() const { return _canvasTargets; }
    // The opacity of what adds its light is negative.
    std::span<const Vertex> Vertices() const { return _vertices; }
    std::span<const std::uint32_t> Indices() const { return _sortedIndices; }

private:
    // Compares like the order, then like the place in the list.
    struct Key
    {
        std::uint64_t Order;
        std::uint32_t Depth;
        std::uint32_t Index;

        auto operator<=>(const Key&) const = default;
    };

    static Key KeyOf(const DrawOrder& order, std::uint32_t index);
    void Append(const Piece& piece);
    Piece Store(const DrawPlace& place, const DrawOrder& order, const Brush& brush,
                std::span<const Vertex> vertices, std::span<const std::uint16_t> triangles);
    void FindMasks();
    std::optional<std::size_t> FindMaskSet(const Piece& piece, const MaskScope* scope);
    int FindChannel(const MaskSet& set) const;
    Piece& FindGroup(const Piece& piece);
    void SortOpaque();
    void StoreClipped(const Box& clip, std::span<const Vertex> vertices,
                      std::span<const std::uint16_t> triangles);

    std::vector<Piece> _pieces;
    std::vector<Mask> _masks;
    std::vector<MaskSet> _maskSets;
    std::vector<std::uint32_t> _maskNumbers;
    std::vector<std::optional<std::size_t>> _setOfPiece;
    std::vector<View> _views;
    std::vector<Engine::Texture*> _canvasTargets;
    std::vector<Vertex> _vertices;
    std::vector<std::uint32_t> _indices;

    std::vector<std::uint32_t> _opaqueIndices;

    std::vector<Key> _keys;
    std::vector<Piece> _sorted;
    std::vector<std::uint32_t> _groups; // where in the sorted pieces each key's piece has gone
    std::vector<std::uint32_t> _sortedIndices;
    std::vector<Piece> _opaque;
    std::vector<float> _depths;
};

} // namespace Engine
