/*
 * Gathers the pieces of a frame and orders them into few draw calls. Adding cuts a shape to its
 * clip and stores its vertices and indices at once; a piece remembers the ranges. Sort then gives
 * out mask channels, orders the pieces by key, joins them into groups and copies the indices into
 * one array: masks first, then groups, then opaque parts. Vertices keep their places, so indices
 * stay right wherever they are copied. Sort overwrites the masks' index ranges, so it may run once
 * after filling, and Clear must come before the next frame.
 */
#include "engine/stage/RenderQueue.h"

#include <algorithm>
#include <bit>
#include <limits>
#include <ranges>
#include <utility>

namespace Engine
{

namespace
{

constexpr std::uint16_t quadTriangles[] = {0, 1, 2, 2, 1, 3};

// Boxes that merely touch count as outside each other, so neighbours sharing an edge don't get in
// each other's way when groups or mask channels are chosen.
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

// What a picture shows of a part of its texture. Nothing where the part lies outside.
std::optional<Quad> Cut(const Quad& quad, const Box& part)
{
    // Divides by the width of the range, so it is used only once flat quads have returned. With
    // coordinates from 0.2 to 0.6, a part that begins at 0.3 gives a share of 0.25, and one that
    // begins at 0.1 is clamped to 0.
    const auto shareOf = [](float place, float from, float to)
    { return std::clamp((place - from) / (to - from), 0.0f, 1.0f); };
    const Vec2f from = quad[0].Uv;
    const Vec2f to = quad[3].Uv;
    // A plain middle may be stretched from a single pixel.
    const bool isFlat = from.x >= to.x || from.y >= to.y;
    if (isFlat && (from.x < part.Min.x || to.x > part.Max.x || from.y < part.Min.y || to.y > part.Max.y))
        return std::nullopt;
    if (isFlat)
        return quad;
    const float left = shareOf(part.Min.x, from.x, to.x);
    const float right = shareOf(part.Max.x, from.x, to.x);
    const float bottom = shareOf(part.Min.y, from.y, to.y);
    const float top = shareOf(part.Max.y, from.y, to.y);
    if (left >= right || bottom >= top)
        return std::nullopt;
    if (left == 0 && bottom == 0 && right == 1 && top == 1)
        return quad;
    const auto at = [&](float x, float y)
    { return Between(Between(quad[0], quad[1], x), Between(quad[2], quad[3], x), y); };
    return Quad{at(left, bottom), at(right, bottom), at(left, top), at(right, top)};
}

bool IsUpright(const Quad& quad)
{
    return quad[0].Position.y == quad[1].Position.y && quad[0].Position.x == quad[2].Position.x;
}

Box Around(std::span<const Box> boxes)
{
    Box all = boxes.front();
    for (const Box& box : boxes)
        all = Joined(all, box);
    return all;
}

// Nothing may shine through: light below 1, a gradient, adding or a mask would let it. A picture
// with a canvas target is ruled out too.
bool HidesWhatIsBehind(const DrawPlace& place, const Brush& brush, const Quad& quad)
{
    return !place.CanvasTarget && !brush.Gradient && brush.Blend == Blend::Normal &&
           brush.Masking == Masking::None &&
           std::ranges::all_of(quad, [](const Vertex& corner) { return corner.Light.a >= 1; });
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
        // A straight cut through a convex shape that drops corners drops at least one and adds at
        // most two, so it grows by one at most: from 3 to 7 after four cuts.
        Polygon rest;
        for (std::size_t index = 0; index < Count; ++index)
        {
            const Vertex& corner = Corners[index];
            const Vertex& next = Corners[(index + 1) % Count];
            const float here = distance(corner.Position);
            const float there = distance(next.Position);
            if (here >= 0)
                rest.Corners[rest.Count++] = corner;
            // The signs differ, so the divisor can't be 0. With distances 3 and -1 the new corner
            // lies at 3 / 4 of the edge.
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

// The order of the corners is a rule for the whole file: Cut takes corner 0 as the low and corner
// 3 as the high end of the picture's coordinates, and quadTriangles joins its two triangles along
// the diagonal from 1 to 2.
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
    // Flipping the top bit makes signed numbers compare rightly as unsigned ones: -1 becomes
    // 0x7FFFFFFF and 0 becomes 0x80000000.
    const auto biased = [](int value) { return std::uint64_t(std::uint32_t(value) ^ 0x80000000u); };
    // Bit 63 puts canvas pieces after the world's, and their depth doesn't count.
    if (order.IsOnCanvas)
        return {std::uint64_t(1) << 63 | biased(order.Order), 0, index};
    // Sums with 0 turn -0 into 0. The bits of floats compare like integers but for the negative ones.
    const auto bits = std::bit_cast<std::uint32_t>(order.Depth + 0.0f);
    const std::uint32_t depth = bits >> 31 ? ~bits : bits | 0x80000000u;
    // The inverted depth puts what is farther first: depth 2 ends as 0x3FFFFFFF, depth 1 as
    // 0x407FFFFF. Layer and order share one number, which is kept apart from the depth so that
    // AppliesTo can compare it alone.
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
    Append(Store(place, order, brush, vertices, triangles));
}

void RenderQueue::Append(const Piece& piece)
{
    if (piece.IndexCount == 0)
        return;
    // The letters of a text and the parts of a figure need not be sorted one by one.
    if (!_pieces.empty())
        if (Piece& last = _pieces.back();
            last.Order == piece.Order && last.Brush == piece.Brush && last.ObjectLayer == piece.ObjectLayer &&
            last.MaskScope == piece.MaskScope && last.CanvasTarget == piece.CanvasTarget &&
            last.FirstIndex + last.IndexCount == piece.FirstIndex &&
            last.FirstVertex + last.VertexCount == piece.FirstVertex &&
            last.OpaqueCount + piece.OpaqueCount == 0)
        {
            // Joining needs both ranges to follow on directly, since a piece has one start and one
            // count. A mask stored between two pieces keeps them apart.
            last.Bounds = Joined(last.Bounds, piece.Bounds);
            last.IndexCount += piece.IndexCount;
            last.VertexCount += piece.VertexCount;
            return;
        }
    _pieces.push_back(piece);
}

void RenderQueue::AddQuad(const DrawPlace& place, const DrawOrder& order, const Brush& brush,
                          const Quad& quad, const PictureParts& parts)
{
    // Holds back the latest part and stores the one before when another turns up, so the last is
    // still at hand to take the opaque part with it. Without a list of parts the whole quad is
    // visible.
    std::optional<Quad> visible;
    if (parts.Visible.empty())
        visible = quad;
    else if (parts.Visible.size() > 1 && !IsUpright(quad)) // there would be gaps between the parts
        visible = Cut(quad, Around(parts.Visible));
    else
        for (const Box& part : parts.Visible)
            if (const auto cut = Cut(quad, part))
            {
                if (visible)
                    Append(Store(place, order, brush, *visible, quadTriangles));
                visible = cut;
            }
    if (!visible)
        return;
    // The last one, so that what is opaque hides the others too.
    Piece piece = Store(place, order, brush, *visible, quadTriangles);
    // Asks the caller's brush, since Store has set the piece's Blend to Normal.
    if (piece.IndexCount > 0 && HidesWhatIsBehind(place, brush, quad))
        if (const auto opaque = Cut(quad, parts.Opaque))
        {
            const Piece part = Store(place, order, brush, *opaque, quadTriangles);
            // Taken after Store, which may move the array. The opaque indices go to a list of
            // their own, so the next piece's indices can follow directly on this one's; the
            // vertices stay, and the count grows to cover them so that SortOpaque gives both the
            // same depth.
            const auto indices = _indices.begin() + part.FirstIndex;
            piece.FirstOpaque = std::uint32_t(_opaqueIndices.size());
            piece.OpaqueCount = part.IndexCount;
            piece.VertexCount += part.VertexCount;
            _opaqueIndices.insert(_opaqueIndices.end(), indices, _indices.end());
            _indices.erase(indices, _indices.end());
        }
    Append(piece);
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
    // The bounds are those before clipping. They may be larger than what is drawn, which can cost
    // a joined group but not the right order.
    Piece piece{.Order = order,
                .Brush = brush,
                .MaskScope = place.MaskScope,
                .ObjectLayer = place.ObjectLayer,
                .CanvasTarget = place.CanvasOrder ? place.CanvasTarget : nullptr,
                .Bounds = BoundsOf(vertices),
                .FirstIndex = std::uint32_t(_indices.size()),
                .FirstVertex = std::uint32_t(_vertices.size())};
    // Normal and added pieces can so share a group; the sign given to the vertices' opacity below
    // tells them apart.
    piece.Brush.Blend = Blend::Normal;
    if (std::ranges::all_of(vertices, [](const Vertex& vertex) { return vertex.Light.a <= 0; }))
        return piece;

    if (!place.Clip || IsWhollyInside(piece.Bounds, *place.Clip))
    {
        _vertices.insert(_vertices.end(), vertices.begin(), vertices.end());
        for (const std::uint16_t index : triangles)
            _indices.push_back(piece.FirstVertex + index);
    }
    else if (!IsOutside(piece.Bounds, *place.Clip))
        StoreClipped(*place.Clip, vertices, triangles);

    // With this sign the shader blends both kinds in one call.
    if (brush.Blend == Blend::Add)
        for (Vertex& vertex : std::span(_vertices).subspan(piece.FirstVertex))
            vertex.Light.a = -vertex.Light.a;
    piece.IndexCount = std::uint32_t(_indices.size()) - piece.FirstIndex;
    piece.VertexCount = std::uint32_t(_vertices.size()) - piece.FirstVertex;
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
        // A convex shape splits into a fan around its first corner: five corners give the
        // triangles 0-1-2, 0-2-3 and 0-3-4. With fewer than three none come out.
        for (std::uint32_t corner = 2; corner < rest.Count; ++corner)
            _indices.insert(_indices.end(), {first, first + corner - 1, first + corner});
    }
}

void RenderQueue::AddView(const View& view)
{
    // Views of the same order stay in the order in which they were added.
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
    _opaqueIndices.clear();
    _keys.clear();
    _sorted.clear();
    _sortedIndices.clear();
}

void RenderQueue::Sort()
{
    // Comes first, because it empties pieces that no mask opens and sets the channels that
    // FindGroup compares.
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
        // Kept as a number, since the next group may move the array. Entry n belongs to key n.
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
        // A copy with the old FirstIndex, which reserve overwrites and copy still has to read.
        const Piece shape = mask.Shape;
        reserve(mask.Shape);
        copy(shape, mask.Shape.FirstIndex);
    }
    for (Piece& group : _sorted)
        reserve(group);
    for (std::size_t index = 0; index < _keys.size(); ++index)
    {
        const Piece& piece = _pieces[_keys[index].Index];
        // FirstIndex serves as the writing place while the pieces are copied in, and is set back
        // afterwards: a group that starts at 12 and takes 6 and 6 stands at 24, and 24 - 12 is 12
        // again.
        std::uint32_t& place = _sorted[_groups[index]].FirstIndex;
        copy(piece, place);
        place += piece.IndexCount;
    }
    for (Piece& group : _sorted)
        group.FirstIndex -= group.IndexCount;
    SortOpaque();
}

// Walks from the last drawn piece to the first, so that what is in front comes first. The vertices
// of a piece get a depth from its rank: with three pieces, ranks 1 to 3 get 0.5, 0 and -0.5, and
// none reaches -1 or 1.
void RenderQueue::SortOpaque()
{
    constexpr std::size_t farthest = 8;
    _depths.assign(_vertices.size(), 0);
    _opaque.clear();
    _groups.clear();
    for (std::size_t rank = _keys.size(); rank > 0; --rank)
    {
        const Piece& piece = _pieces[_keys[rank - 1].Index];
        std::fill_n(_depths.begin() + piece.FirstVertex, piece.VertexCount,
                    1 - 2 * float(rank) / float(_keys.size() + 1));
        if (piece.OpaqueCount == 0)
            continue;
        // Overlaps need no check as in FindGroup, since depths and not the order of drawing tell
        // what is in front. Channel and canvas target are left out because HidesWhatIsBehind lets
        // no piece with either through.
        const auto canJoin = [&](const Piece& group)
        {
            return group.Brush == piece.Brush && group.ObjectLayer == piece.ObjectLayer &&
                   group.Order.IsOnCanvas == piece.Order.IsOnCanvas;
        };
        const auto recent = _opaque.end() - std::ptrdiff_t(std::min(_opaque.size(), farthest));
        auto group = std::find_if(recent, _opaque.end(), canJoin);
        if (group == _opaque.end())
        {
            group = _opaque.insert(group, piece);
            group->IndexCount = 0;
        }
        group->Bounds = Joined(group->Bounds, piece.Bounds);
        group->IndexCount += piece.OpaqueCount;
        _groups.push_back(std::uint32_t(group - _opaque.begin()));
    }
    auto next = std::uint32_t(_sortedIndices.size());
    for (Piece& group : _opaque)
        group.FirstIndex = std::exchange(next, next + group.IndexCount);
    _sortedIndices.resize(next);
    // _groups was filled from the last key to the first, without the pieces that have no opaque
    // part, so this loop has to run and skip in the same way.
    auto group = _groups.begin();
    for (const Key& key : std::views::reverse(_keys))
        if (const Piece& piece = _pieces[key.Index]; piece.OpaqueCount > 0)
        {
            std::uint32_t& place = _opaque[*group++].FirstIndex;
            std::copy_n(_opaqueIndices.begin() + piece.FirstOpaque, piece.OpaqueCount,
                        _sortedIndices.begin() + place);
            place += piece.OpaqueCount;
        }
    for (Piece& each : _opaque)
        each.FirstIndex -= each.IndexCount;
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
        // Outside of no mask is everywhere, so the picture is drawn as if unmasked.
        if (piece.Brush.Masking == Masking::Outside)
            piece.Brush.Masking = Masking::None;
        else
            piece.IndexCount = 0; // nothing opens it
    }
    // Waits until the pieces have their sets, as Opened grows with them and decides which sets may
    // share a channel.
    for (MaskSet& set : _maskSets)
        set.Channel = FindChannel(set);
    for (std::size_t index = 0; index < _pieces.size(); ++index)
        if (const auto set = _setOfPiece[index])
            _pieces[index].MaskChannel = _maskSets[*set].Channel;
}

// Nothing where the scope has no mask for the picture.
std::optional<std::size_t> RenderQueue::FindMaskSet(const Piece& piece, const MaskScope* scope)
{
    // Looks for the nearest scope around this one that has a mask for the piece. Its set enters
    // the list before this one, and FindChannel and PictureMarks::Begin count on that.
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
    // Pictures under the same masks and the same outer set share one set: the numbers just added
    // are taken back, and the area that the set opens grows by the new picture.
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
    // The masks stay where they are drawn, so they must be right also where no picture is as yet.
    if (outer)
        _maskSets[*outer].Opened = Joined(_maskSets[*outer].Opened, found.Area);
    _maskSets.push_back(found);
    return _maskSets.size() - 1;
}

// Those before it have theirs.
int RenderQueue::FindChannel(const MaskSet& set) const
{
    const std::span<const MaskSet> before(_maskSets.data(), &set);
    // Two sets can share a channel when the masks of neither touch what the other opens. Sets of
    // different targets, or of world and canvas, count as colliding wherever they lie, as their
    // boxes can't be compared.
    const auto collides = [&](const MaskSet& other)
    {
        return other.IsOnCanvas != set.IsOnCanvas || other.CanvasTarget != set.CanvasTarget ||
               !IsOutside(other.Area, set.Opened) || !IsOutside(set.Area, other.Opened);
    };
    // An inner set starts in the texture after its outer one's. Were there four channels to a
    // texture, an outer channel 2 would give (2 / 4 + 1) * 4 = 4.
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
    // With 20 groups the search looks at 19 down to 12. A group that fits is taken even when the
    // piece overlaps it, since the piece's indices go in behind; one that doesn't fit but overlaps
    // stops the search, or the piece would slip beneath it.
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
    // Sort adds the count of each piece, this first one too.
    _sorted.back().IndexCount = 0;
    return _sorted.back();
}

} // namespace Engine
