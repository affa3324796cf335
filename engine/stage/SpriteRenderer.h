#pragma once

#include "engine/stage/Drawable.h"
#include "engine/stage/Sprite.h"

namespace Engine
{

// A picture in the world, at its own size.
class SpriteRenderer : public Drawable
{
public:
    Asset<Sprite> Picture;

    Box Bounds() const override;
    void OnDraw(RenderQueue& queue, const DrawPlace& place) override;
};
BOOST_DESCRIBE_STRUCT(SpriteRenderer, (Drawable), (Picture))

// Opens the world's pictures that ask for a mask, or hides them, where its own picture is. The range keeps it
// from touching others; none means all.
class SpriteMask : public Component
{
public:
    Asset<Sprite> Picture;
    std::string FromLayer;
    int FromOrder = 0;
    std::string ToLayer;
    int ToOrder = 0;

    void OnDraw(RenderQueue& queue, const DrawPlace& place) override;
};
BOOST_DESCRIBE_STRUCT(SpriteMask, (), (Picture, FromLayer, FromOrder, ToLayer, ToOrder))

// Keeps masks to themselves: those below it open only pictures below it, which no other mask opens. So each
// portrait of a list has its own frame. Masks of a group around it cut its own.
class MaskGroup : public Component
{
public:
    void OnDrawTree(DrawPlace& place) override;

private:
    MaskScope _scope;
};
BOOST_DESCRIBE_STRUCT(MaskGroup, (), ())

} // namespace Engine
