#pragma once

#include "engine/stage/Canvas.h"
#include "engine/stage/Coloring.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Sprite.h"

#include <boost/describe/enum.hpp>

namespace Engine
{

enum class Fill
{
    None,
    FromLeft,
    FromRight,
    FromBottom,
    FromTop,
    Clockwise
};
BOOST_DESCRIBE_ENUM(Fill, None, FromLeft, FromRight, FromBottom, FromTop, Clockwise)

// A picture that fills its rectangle; without one, a plain colour.
class Image : public Drawable
{
public:
    Asset<Sprite> Picture;
    // By the brightness of the picture; none keeps its colours.
    Asset<Engine::Coloring> Coloring;
    bool KeepsProportions = false;
    Engine::Fill Fill = Fill::None;
    float FillAmount = 1;

    // Gives the rectangle the picture's own size.
    void SetNativeSize();

    Box Bounds() const override;
    void OnDraw(RenderQueue& queue, const DrawPlace& place) override;
};
BOOST_DESCRIBE_STRUCT(Image, (Drawable), (Picture, Coloring, KeepsProportions, Fill, FillAmount))

// Shows a whole texture, such as one that a camera draws into, or what a canvas draws.
class RawImage : public Drawable
{
public:
    Asset<Engine::Texture> Texture;
    Ref<Canvas> Source;

    Box Bounds() const override;
    void OnDraw(RenderQueue& queue, const DrawPlace& place) override;
};
BOOST_DESCRIBE_STRUCT(RawImage, (Drawable), (Texture, Source))

} // namespace Engine
