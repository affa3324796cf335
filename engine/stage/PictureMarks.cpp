/*
 * Turns what shapes an image into a list of marks, each a hash of what is drawn with the box that
 * it covers, so that two frames can be compared. Begin comes first, as it keeps the queue and
 * hashes the mask sets that the pieces refer to; AddView and AddCanvases then add marks in drawing
 * order, and Look sums up the list.
 */
#include "engine/stage/PictureMarks.h"

#include "engine/stage/VideoMemory.h"

#include <array>

namespace Engine
{

void Renderer::PictureMarks::Begin(const RenderQueue& queue)
{
    _queue = &queue;
    _masks.clear();
    for (const RenderQueue::MaskSet& set : queue.MaskSets())
    {
        // An outer set stands before its inner ones, so its look is known by now. The 1 differs
        // from the 0 that Add gives to pieces without a mask.
        std::uint64_t look = set.Outer ? _masks[*set.Outer] : 1;
        for (const std::uint32_t number : queue.MasksOf(set))
            look = LookOf(queue.Masks()[number].Shape, look);
        _masks.push_back(look);
    }
}

std::uint64_t Renderer::PictureMarks::LookOf(const RenderQueue::Piece& piece, std::uint64_t mask) const
{
    std::uint64_t look = mask;
    AddTo(look, std::span<const std::uint64_t>(
                    std::array{_textures.LookOf(piece.Brush.Texture), _textures.LookOf(piece.Brush.Gradient),
                               std::uint64_t(piece.Brush.Masking), std::uint64_t(piece.IndexCount)}));
    AddTo(look, _queue->Vertices().subspan(piece.FirstVertex, piece.VertexCount));
    return look;
}

void Renderer::PictureMarks::Add(std::size_t rank, const Projection& projection, Vec2f pixels)
{
    const RenderQueue::Piece& piece = _queue->Drawn(rank);
    const auto masks = _queue->MaskSetOver(rank);
    _marks.push_back({LookOf(piece, masks ? _masks[*masks] : 0), OnScreen(piece.Bounds, projection, pixels)});
}

void Renderer::PictureMarks::AddView(const View& view, Vec2f pixels)
{
    const Projection projection = ProjectionOf(view, pixels);
    const Color background = view.Background.value_or(Color{0, 0, 0, 1}); // as a screen begins
    std::uint64_t look = 0;
    AddTo(look, std::span(&projection, 1));
    AddTo(look, std::span(&background, 1));
    // Covers the whole target, since another projection or background can change it anywhere.
    _marks.push_back({look, {{0, 0}, pixels}});
    for (std::size_t rank = 0; rank < _queue->Count(); ++rank)
        if (IsSeenBy(view, _queue->Drawn(rank)))
            Add(rank, projection, pixels);
}

void Renderer::PictureMarks::AddCanvases(float width, Vec2f pixels, const Texture* target,
                                         const View* straight)
{
    const Projection projection = ProjectionOfCanvas(width, pixels);
    std::uint64_t look = 0;
    AddTo(look, std::span(&projection, 1));
    _marks.push_back({look, {{0, 0}, pixels}});
    for (std::size_t rank = 0; rank < _queue->Count(); ++rank)
    {
        const RenderQueue::Piece& piece = _queue->Drawn(rank);
        if (!piece.Order.IsOnCanvas || piece.CanvasTarget != target)
            continue;
        // The view takes the place of the picture that shows its target, so its marks stand where
        // the picture's would.
        if (straight && piece.Brush.Texture == straight->Target)
            AddView(*straight, pixels);
        else
            Add(rank, projection, pixels);
    }
}

std::uint64_t Renderer::PictureMarks::Look() const
{
    std::uint64_t look = 1;
    AddTo(look, std::span(_marks));
    return look;
}

} // namespace Engine
