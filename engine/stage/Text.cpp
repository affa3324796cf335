#include "engine/stage/Text.h"

#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Stage.h"

#include <algorithm>

namespace Engine
{

const Engine::Font* Text::Font() const
{
    return Style.Font ? Style.Font.get() : Stage().DefaultFont.get();
}

Vec2f Text::PreferredSize(float width) const
{
    const Engine::Font* font = Font();
    if (!font)
        return {};
    Measured& known = _measured;
    if (known.Font != font || known.Width != width || known.Content != Content || known.Style != Style)
        known = {font, Content, Style, width, font->Measure(Content, Style, width)};
    return known.Size;
}

Box Text::Bounds() const
{
    Box area;
    if (const Rect* rect = Owner().Find<Rect>())
        area = {rect->LowerLeft(), rect->UpperRight()};
    else
    {
        const Vec2f half = PreferredSize() * (UnitsPerPixel / 2);
        area = {-half, half};
    }
    return BoundsOf(MakeQuad(Owner().World(), area, {}, White));
}

void Text::Lay(const Engine::Font& font, Vec2f box)
{
    if (_laidFont == &font && _laid == Content && _laidBox == box && _laidStyle == Style)
        return;
    _glyphs = font.Lay(Content, Style, box);
    std::erase_if(_glyphs, [](const Glyph& glyph) { return !glyph.Picture; });
    _laidFont = &font;
    _laid = Content;
    _laidStyle = Style;
    _laidBox = box;
}

void Text::OnDraw(RenderQueue& queue, const DrawPlace& place)
{
    const Engine::Font* font = Font();
    if (!font)
        return;
    const float scale = place.CanvasOrder ? 1 : UnitsPerPixel;
    Lay(*font, place.Size * (1 / scale));

    const Box area = place.Area();
    const Vec2f centre = (area.Min + area.Max) * 0.5f;
    const Color light = LightAt(place);
    const DrawOrder order = OrderAt(place);
    for (const Glyph& glyph : _glyphs)
    {
        const Sprite& picture = *glyph.Picture;
        const auto colored = [&](Color color) {
            return glyph.IsOutline ? Style.OutlineColor.WithAlpha(Style.OutlineColor.a * light.a)
                                   : color * light;
        };
        Quad quad = MakeQuad(place.World, {centre + glyph.Min * scale, centre + glyph.Max * scale},
                             {picture.UvMin, picture.UvMax}, colored(Style.Bottom));
        quad[2].Light = quad[3].Light = colored(Style.Top);
        queue.AddQuad(place, order, {.Texture = picture.Texture.get(), .Masking = Masking}, quad);
    }
}

} // namespace Engine
