#include "engine/stage/RenderQueue.h"

#include <algorithm>
#include <bit>
#include <limits>
#include <utility>

namespace Engine
{

namespace
{

constexpr std::uint16_t quadTriangles[] = {0, 1, 2, 2, 1, 3};

bool IsOutside(const Box& box, const Box& clip)
{
    return box.Max.x <= clip.Min.x || box.Min.x >= clip.Max.x || box.Max.y <= clip.Min.y ||
           box.Min.y >= clip.Max.y;
}

Box Joined(const Box& a, const Box& b)
{
    return {{std::min(a.Min.x, b.Min.x), std::min(a.Min.y, b.Min.y)},
            {std::max(a.Max.x, b.Max.x), std::max(a.Max.y, b.Max.y)}};
}

bool IsWhollyInside(const Box& box, const Box& clip)
{
    return box.Min.x >= clip.Min.x && box.Max.x <= clip.Max.x && box.Min.y >= clip.Min.y &&
           box.Max.y <= clip.Max.y;
}

Vertex Between(const Vertex& a, const Vertex& b, float share)
{
    const auto mix = [share](float from, float to) { return std::lerp(from, to, share); };
    return {{mix(a.Position.x, b.Position.x), mix(a.Position.y, b.Position.y)},
            {mix(a.Uv.x, b.Uv.x), mix(a.Uv.y, b.Uv.y)},
            Lerp(a.Light, b.Light, share),
            mix(a.GradientRow, b.GradientRow),
            mix(a.Swelling, b.Swelling)};
}

// A triangle that a box cuts has up to seven corners.
struct Polygon
{
    std::array<Vertex, 8> Corners;
    std::size_t Count = 0;

    // Keeps the part where the distance is not negative.
    template <class Distance>
    Polygon Cut(Distance distance) const
    {
        Polygon rest;
        for (std::size_t index = 0; index < Count; ++index)
        {
            const Vertex& corner = Corners[index];
            const Vertex& next = Corners[(index + 1) % Count];
            const float here = distance(corner.Position);
            const float there = distance(next.Position);
            if (here >= 0)
                rest.Corners[rest.Count++] = corner;
            if ((here < 0) != (there < 0))
                rest.Corners[rest.Count++] = Between(corner, next, here / (here - there));
        }
        return rest;
    }
};

} // namespace

Box BoundsOf(std::span<const Vertex> vertices)
{
    Box bounds{vertices[0].Position, vertices[0].Position};
    for (const Vertex& vertex : vertices)
    {
        bounds.Min = {std::min(bounds.Min.x, vertex.Position.x), std::min(bounds.Min.y, vertex.Position.y)};
        bounds.Max = {std::max(bounds.Max.x, vertex.Position.x), std::max(bounds.Max.y, vertex.Position.y)};
    }
    return bounds;
}

Quad MakeQuad(const Affine& world, const Box& area, const Box& uv, Color light, int gradientRow)
{
    const auto corner = [&](float x, float y, float u, float v) -> Vertex
    {
        const Vec3f point = world.Point({x, y, 0});
        return {{point.x, point.y}, {u, v}, light, float(gradientRow)};
    };
    return {corner(area.Min.x, area.Min.y, uv.Min.x, uv.Min.y),
            corner(area.Max.x, area.Min.y, uv.Max.x, uv.Min.y),
            corner(area.Min.x, area.Max.y, uv.Min.x, uv.Max.y),
            corner(area.Max.x, area.Max.y, uv.Max.x, uv.Max.y)};
}

RenderQueue::Key RenderQueue::KeyOf(const DrawOrder& order, std::uint32_t index)
{
    const auto biased = [](int value) { return std::uint64_t(std::uint32_t(value) ^ 0x80000000u); };
    if (order.IsOnCanvas)
        return {std::uint64_t(1) << 63 | biased(order.Order), 0, index};
    // Sums with 0 turn -0 into 0. The bits of floats compare like integers but for the negative ones.
    const auto bits = std::bit_cast<std::uint32_t>(order.Depth + 0.0f);
    const std::uint32_t depth = bits >> 31 ? ~bits : bits | 0x80000000u;
    return {std::uint64_t(order.Layer) << 32 | biased(order.Order), ~depth, index};
}

bool RenderQueue::Mask::AppliesTo(const Piece& piece, const MaskScope* scope) const
{
    const std::uint64_t key = KeyOf(piece.Order, 0).Order;
    return Shape.MaskScope == scope && piece.CanvasTarget == Shape.CanvasTarget &&
           key >= KeyOf(From, 0).Order && key <= KeyOf(To, 0).Order;
}

void RenderQueue::Add(const DrawPlace& place, const DrawOrder& order, const Brush& brush,
                      std::span<const Vertex> vertices, std::span<const std::uint16_t> triangles)
{
    const Piece piece = Store(place, order, brush, vertices, triangles);
    if (piece.IndexCount == 0)
        return;
    // The letters of a text and the parts of a figure need not be sorted one by one.
    if (!_pieces.empty())
        if (Piece& last = _pieces.back();
            last.Order == piece.Order && last.Brush == piece.Brush && last.ObjectLayer == piece.ObjectLayer &&
            last.MaskScope == piece.MaskScope && last.CanvasTarget == piece.CanvasTarget &&
            last.FirstIndex + last.IndexCount == piece.FirstIndex)
        {
            last.Bounds = Joined(last.Bounds, piece.Bounds);
            last.IndexCount += piece.IndexCount;
            return;
        }
    _pieces.push_back(piece);
}

void RenderQueue::AddQuad(const DrawPlace& place, const DrawOrder& order, const Brush& brush,
                          const Quad& quad)
{
    Add(place, order, brush, quad, quadTriangles);
}

void RenderQueue::AddMask(const DrawPlace& place, const DrawOrder& from, const DrawOrder& to,
                          const Engine::Texture* texture, const Quad& quad)
{
    _masks.push_back({from, to, Store(place, from, {texture}, quad, quadTriangles)});
}

RenderQueue::Piece RenderQueue::Store(const DrawPlace& place, const DrawOrder& order, const Brush& brush,
                                      std::span<const Vertex> vertices,
                                      std::span<const std::uint16_t> triangles)
{
    Piece piece{.Order = order,
                .Brush = brush,
                .MaskScope = place.MaskScope,
                .ObjectLayer = place.ObjectLayer,
                .CanvasTarget = place.CanvasOrder ? place.CanvasTarget : nullptr,
                .Bounds = BoundsOf(vertices),
                .FirstIndex = std::uint32_t(_indices.size())};
    piece.Brush.Blend = Blend::Normal;
    if (std::ranges::all_of(vertices, [](const Vertex& vertex) { return vertex.Light.a <= 0; }))
        return piece;

    const auto firstVertex = std::uint32_t(_vertices.size());
    if (!place.Clip || IsWhollyInside(piece.Bounds, *place.Clip))
    {
        _vertices.insert(_vertices.end(), vertices.begin(), vertices.end());
        for (const std::uint16_t index : triangles)
            _indices.push_back(firstVertex + index);
    }
    else if (!IsOutside(piece.Bounds, *place.Clip))
        StoreClipped(*place.Clip, vertices, triangles);

    // With this sign the shader blends both kinds in one call.
    if (brush.Blend == Blend::Add)
        for (Vertex& vertex : std::span(_vertices).subspan(firstVertex))
            vertex.Light.a = -vertex.Light.a;
    piece.IndexCount = std::uint32_t(_indices.size()) - piece.FirstIndex;
    return piece;
}

// Cutting here keeps a scroll view in the same call with what surrounds it.
void RenderQueue::StoreClipped(const Box& clip, std::span<const Vertex> vertices,
                               std::span<const std::uint16_t> triangles)
{
    for (; triangles.size() >= 3; triangles = triangles.subspan(3))
    {
        Polygon triangle{{vertices[triangles[0]], vertices[triangles[1]], vertices[triangles[2]]}, 3};
        const Polygon rest = triangle.Cut([&](Vec2f point) { return point.x - clip.Min.x; })
                                 .Cut([&](Vec2f point) { return clip.Max.x - point.x; })
                                 .Cut([&](Vec2f point) { return point.y - clip.Min.y; })
                                 .Cut([&](Vec2f point) { return clip.Max.y - point.y; });
        const auto first = std::uint32_t(_vertices.size());
        _vertices.insert(_vertices.end(), rest.Corners.begin(), rest.Corners.begin() + rest.Count);
        for (std::uint32_t corner = 2; corner < rest.Count; ++corner)
            _indices.insert(_indices.end(), {first, first + corner - 1, first + corner});
    }
}

void RenderQueue::AddView(const View& view)
{
    _views.insert(std::ranges::upper_bound(_views, view.Order, {}, &View::Order), view);
}

void RenderQueue::Clear()
{
    _views.clear();
    _canvasTargets.clear();
    _pieces.clear();
    _masks.clear();
    _maskSets.clear();
    _maskNumbers.clear();
    _vertices.clear();
    _indices.clear();
    _keys.clear();
    _sorted.clear();
    _sortedIndices.clear();
}

void RenderQueue::Sort()
{
    FindMasks();
    _keys.clear();
    for (std::size_t index = 0; index < _pieces.size(); ++index)
        if (_pieces[index].IndexCount > 0)
            _keys.push_back(KeyOf(_pieces[index].Order, std::uint32_t(index)));
    std::ranges::sort(_keys);

    _sorted.clear();
    _groups.clear();
    for (const Key& key : _keys)
    {
        Piece& piece = _pieces[key.Index];
        Piece& group = FindGroup(piece);
        group.IndexCount += piece.IndexCount;
        _groups.push_back(std::uint32_t(&group - _sorted.data()));
    }

    _sortedIndices.resize(_indices.size());
    std::uint32_t next = 0;
    const auto reserve = [&](Piece& piece)
    { piece.FirstIndex = std::exchange(next, next + piece.IndexCount); };
    const auto copy = [&](const Piece& piece, std::uint32_t place)
    { std::copy_n(_indices.begin() + piece.FirstIndex, piece.IndexCount, _sortedIndices.begin() + place); };
    for (Mask& mask : _masks)
    {
        const Piece shape = mask.Shape;
        reserve(mask.Shape);
        copy(shape, mask.Shape.FirstIndex);
    }
    for (Piece& group : _sorted)
        reserve(group);
    for (std::size_t index = 0; index < _keys.size(); ++index)
    {
        const Piece& piece = _pieces[_keys[index].Index];
        std::uint32_t& place = _sorted[_groups[index]].FirstIndex;
        copy(piece, place);
        place += piece.IndexCount;
    }
    for (Piece& group : _sorted)
        group.FirstIndex -= group.IndexCount;
}

// Fifty portraits in round frames need one channel: none of their masks touches another portrait.
void RenderQueue::FindMasks()
{
    _setOfPiece.clear();
    for (Piece& piece : _pieces)
    {
        std::optional<std::size_t>& set = _setOfPiece.emplace_back();
        if (piece.Brush.Masking == Masking::None)
            continue;
        set = FindMaskSet(piece, piece.MaskScope);
        if (set)
            continue;
        if (piece.Brush.Masking == Masking::Outside)
            piece.Brush.Masking = Masking::None;
        else
            piece.IndexCount = 0; // nothing opens it
    }
    for (MaskSet& set : _maskSets)
        set.Channel = FindChannel(set);
    for (std::size_t index = 0; index < _pieces.size(); ++index)
        if (const auto set = _setOfPiece[index])
            _pieces[index].MaskChannel = _maskSets[*set].Channel;
}

// Nothing where the scope has no mask for the picture.
std::optional<std::size_t> RenderQueue::FindMaskSet(const Piece& piece, const MaskScope* scope)
{
    std::optional<std::size_t> outer;
    for (const MaskScope* around = scope ? scope->Outer : nullptr; around && !outer; around = around->Outer)
        outer = FindMaskSet(piece, around);
    const auto first = std::uint32_t(_maskNumbers.size());
    for (std::size_t index = 0; index < _masks.size(); ++index)
        if (_masks[index].AppliesTo(piece, scope))
            _maskNumbers.push_back(std::uint32_t(index));
    if (_maskNumbers.size() == first)
        return std::nullopt;
    MaskSet found{.First = first,
                  .Count = std::uint32_t(_maskNumbers.size()) - first,
                  .Outer = outer,
                  .CanvasTarget = piece.CanvasTarget,
                  .IsOnCanvas = piece.Order.IsOnCanvas,
                  .Opened = piece.Bounds};
    const auto known = std::ranges::find_if(
        _maskSets, [&](const MaskSet& set)
        { return set.Outer == outer && std::ranges::equal(MasksOf(set), MasksOf(found)); });
    if (known != _maskSets.end())
    {
        _maskNumbers.resize(first);
        known->Opened = Joined(known->Opened, piece.Bounds);
        return std::size_t(known - _maskSets.begin());
    }
    for (const std::uint32_t number : MasksOf(found))
        found.Area = number == MasksOf(found)[0] ? _masks[number].Shape.Bounds
                                                 : Joined(found.Area, _masks[number].Shape.Bounds);
    _maskSets.push_back(found);
    return _maskSets.size() - 1;
}

// Those before it have theirs.
int RenderQueue::FindChannel(const MaskSet& set) const
{
    const std::span<const MaskSet> before(_maskSets.data(), &set);
    const auto collides = [&](const MaskSet& other)
    {
        return other.IsOnCanvas == set.IsOnCanvas && other.CanvasTarget == set.CanvasTarget &&
               (!IsOutside(other.Area, set.Opened) || !IsOutside(set.Area, other.Opened));
    };
    const int first =
        set.Outer ? (_maskSets[*set.Outer].Channel / ChannelsInTexture + 1) * ChannelsInTexture : 0;
    for (int channel = first;; ++channel)
        if (std::ranges::none_of(before, [&](const MaskSet& other)
                                 { return other.Channel == channel && collides(other); }))
            return channel;
}

// Goes back past groups that the piece doesn't touch, as far as is worth the time.
RenderQueue::Piece& RenderQueue::FindGroup(const Piece& piece)
{
    constexpr std::size_t farthest = 8;
    const auto canJoin = [&](const Piece& group)
    {
        return group.Brush == piece.Brush && group.MaskChannel == piece.MaskChannel &&
               group.ObjectLayer == piece.ObjectLayer && group.CanvasTarget == piece.CanvasTarget &&
               group.Order.IsOnCanvas == piece.Order.IsOnCanvas;
    };
    const std::size_t end = _sorted.size() - std::min(_sorted.size(), farthest);
    for (std::size_t index = _sorted.size(); index > end; --index)
    {
        Piece& group = _sorted[index - 1];
        if (canJoin(group))
        {
            group.Bounds = Joined(group.Bounds, piece.Bounds);
            return group;
        }
        if (!IsOutside(piece.Bounds, group.Bounds))
            break;
    }
    _sorted.push_back(piece);
    _sorted.back().IndexCount = 0;
    return _sorted.back();
}

} // namespace Engine
