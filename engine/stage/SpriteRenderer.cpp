/*
 * Turns pictures into quads for the RenderQueue. SpriteRenderer adds visible ones, SpriteMask adds
 * masks with the range of draw orders they act on, and MaskGroup changes the scope that is handed
 * down the tree. Renderer and mask share QuadOf, so both fill a rectangle or keep their own size
 * by the same rule.
 */
#include "engine/stage/SpriteRenderer.h"

#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Stage.h"

#include <limits>
#include <utility>

namespace Engine
{

namespace
{

// In the world, in the object's own space.
Box AreaOf(const Sprite& picture)
{
    // 100 reference pixels at 100 per unit make 1 unit; a pivot of 0.5 then puts the edges at -0.5
    // and 0.5.
    const Vec2f size = picture.Size * (1 / picture.PixelsPerUnit);
    const Vec2f low{-size.x * picture.Pivot.x, -size.y * picture.Pivot.y};
    return {low, low + size};
}

// On a canvas it fills its rectangle, unless it has come there from the world and has none.
Quad QuadOf(const Sprite& picture, const Object& owner, const DrawPlace& place, Color light)
{
    const bool fillsRect = place.CanvasOrder && owner.Find<Rect>();
    return MakeQuad(place.World, fillsRect ? place.Area() : AreaOf(picture), {picture.UvMin, picture.UvMax},
                    light);
}

} // namespace

Box SpriteRenderer::Bounds() const
{
    const Rect* rect = Owner().Find<Rect>();
    const Box area = rect ? Box{rect->LowerLeft(), rect->UpperRight()} : Picture ? AreaOf(*Picture) : Box();
    // Only the corners matter for bounds, so texture coordinates and light are left plain.
    return BoundsOf(MakeQuad(Owner().World(), area, {}, White));
}

void SpriteRenderer::OnDraw(RenderQueue& queue, const DrawPlace& place)
{
    if (Picture)
        queue.AddQuad(place, OrderAt(place), {.Texture = Picture->Texture.get(), .Masking = Masking},
                      QuadOf(*Picture, Owner(), place, LightAt(place)), Picture->Parts);
}

void SpriteMask::OnDraw(RenderQueue& queue, const DrawPlace& place)
{
    if (!Picture)
        return;
    // On a canvas both ends are the canvas's own order; the range settings count only in the
    // world.
    DrawOrder from{true, 0, place.CanvasOrder.value_or(0)};
    DrawOrder to = from;
    if (!place.CanvasOrder)
    {
        from = {false, SortingLayerIndex(Stage(), FromLayer), FromOrder};
        to = {false, SortingLayerIndex(Stage(), ToLayer), ToOrder};
        if (FromLayer.empty() && ToLayer.empty())
        {
            // Without layer names the orders are ignored too: the range starts at the lowest order
            // of layer 0 and ends at the highest possible layer index.
            from = {false, 0, std::numeric_limits<int>::min()};
            to = {false, std::numeric_limits<int>::max(), 0};
        }
    }
    queue.AddMask(place, from, to, Picture->Texture.get(),
                  QuadOf(*Picture, Owner(), place, White.WithAlpha(place.Alpha)));
}

void MaskGroup::OnDrawTree(DrawPlace& place)
{
    // The place is DrawTree's copy for this object, so the new scope reaches its own drawing and
    // its children, but not its siblings. Outer is set anew at each draw.
    _scope.Outer = std::exchange(place.MaskScope, &_scope);
}

} // namespace Engine
