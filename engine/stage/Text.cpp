/*
 * Measures, lays out and draws the letters of a text. PreferredSize and Lay each keep their last
 * result beside the inputs that it came from, and ask the font again when one of them differs.
 * OnDraw takes the letters from Lay in pixels, scales them to the place, bends them onto an arc if
 * the style wants one, and queues a quad for each, with a pass for outlines before that for the
 * letters.
 */
#include "engine/stage/Text.h"

#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Texture.h"

#include <algorithm>
#include <numbers>

namespace Engine
{

namespace
{

constexpr float capitalHeight = 0.7f; // part of the text's size
constexpr float softBorder = 4;       // around a small letter, in pixels of its picture

// The part of a letter's picture without what is empty, from the start of its base line.
Box Trim(const LetterAtlas::Letter& letter, float border)
{
    // The border goes off all four sides: with Left -10, Width 40 and a border of 4, x runs from
    // -6 to 26.
    const LetterArea& area = letter.Area;
    return {{float(area.Left) + border, float(area.Bottom) + border},
            {float(area.Left + area.Width) - border, float(area.Bottom + area.Height) - border}};
}

// Its colour may run from the base line to the top of a capital letter, and goes on beyond them.
Color ColorAt(const TextStyle& style, float height)
{
    // Below the base line the height is negative, and a channel may fall under 0: from 0.2 at the
    // bottom to 0.8 at the top, a height of -0.5 gives -0.1, which becomes 0.
    const Color color = Lerp(style.Bottom, style.Top, height);
    return {std::max(color.r, 0.0f), std::max(color.g, 0.0f), std::max(color.b, 0.0f),
            std::clamp(color.a, 0.0f, 1.0f)};
}

} // namespace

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
    // One result is kept, so a layout that asks for two widths in turn measures each time.
    if (known.Font != font || known.Width != width || known.Content != Content || known.Style != Style)
        known = {font, Content, Style, width, font->Measure(Content, Style, width)};
    return known.Size;
}

const TextLayout& Text::Lay(Vec2f box)
{
    const Engine::Font* font = Font();
    if (_laid.Font != font || _laid.Content != Content || _laid.Box != box || _laid.Style != Style)
        _laid = {font, Content, Style, box, font ? font->Lay(Content, Style, box) : TextLayout()};
    return _laid.Layout;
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

void Text::OnDraw(RenderQueue& queue, const DrawPlace& place)
{
    // Letters are laid out in pixels. The box is divided by this scale, and what Lay returns is
    // multiplied by it again.
    const float scale = place.CanvasOrder ? 1 : UnitsPerPixel;
    const TextLayout& layout = Lay(place.Size * (1 / scale));
    // Also ends the drawing of a text without a font, so Font() is not null below.
    if (layout.Letters.empty())
        return;
    Font()->DrawMissingLetters(Stage().RealClock.Frame());

    const Box area = place.Area();
    const Vec2f centre = (area.Min + area.Max) * 0.5f;
    const float width = place.Size.x > 0 ? place.Size.x : PreferredSize().x * scale;
    // The width becomes an arc of Style.Arc degrees: 314 units over 90 degrees give a radius of
    // about 200. A negative arc gives a negative radius and bends the other way.
    const float radius = Style.Arc == 0 ? 0 : width * 180 / (Style.Arc * std::numbers::pi_v<float>);
    const Color light = LightAt(place);
    const DrawOrder order = OrderAt(place);

    const auto draw = [&](const PlacedLetter& letter, float outline)
    {
        const LetterAtlas::Letter& picture = *letter.Picture;
        const float pixel = layout.Size / LetterPixels * scale;
        // The outline counts as a part of the style's size, so it keeps its proportion if the
        // layout has another size. Half of Boldness goes to each side.
        const float swelling =
            std::min((outline / Style.Size + Boldness / 2) * LetterPixels, float(EdgeReach - 1));
        // Swelling needs the border around a letter, so less is cut off. At its limit of EdgeReach
        // - 1 the difference is -3, and nothing is cut.
        const Box part =
            Trim(picture, picture.HasColors ? 0 : std::max(EdgeReach - softBorder - swelling, 0.0f));
        const auto uv = [&](Vec2f pixels)
        {
            return Vec2f{(picture.Place.x + pixels.x - float(picture.Area.Left)) / picture.PageSize.x,
                         (picture.Place.y + pixels.y - float(picture.Area.Bottom)) / picture.PageSize.y};
        };

        // On an arc each letter turns as a whole.
        Vec2f start = centre + letter.Start * scale;
        Affine world = place.World;
        if (radius != 0)
        {
            // The way along the straight line to the middle of the letter becomes an angle around
            // a point one radius below the centre. With a middle of 100 and a radius of 200 that
            // is half a radian, a turn by about -28.6 degrees.
            const float middle = letter.Start.x * scale + (part.Min.x + part.Max.x) / 2 * pixel;
            world =
                world * Affine::Pose({centre.x, centre.y - radius, 0},
                                     {0, 0, -middle / radius * 180 / std::numbers::pi_v<float>}, {1, 1, 1});
            // Now counted from the point of the turn, with the letter's middle at x = 0.
            start = {letter.Start.x * scale - middle, letter.Start.y * scale + radius};
        }
        Quad quad = MakeQuad(world, {start + part.Min * pixel, start + part.Max * pixel},
                             {uv(part.Min), uv(part.Max)}, White.WithAlpha(light.a));
        // Pictures with their own colours skip this and keep the white from above, with the alpha
        // of the light.
        for (std::size_t corner = 0; corner < quad.size() && !picture.HasColors; ++corner)
        {
            // The first two corners are the lower ones. A height of 1 is the top of a capital
            // letter.
            const float height = (corner < 2 ? part.Min.y : part.Max.y) / (capitalHeight * LetterPixels);
            quad[corner].Swelling = swelling;
            quad[corner].Light = outline > 0 ? Style.OutlineColor.WithAlpha(Style.OutlineColor.a * light.a)
                                             : ColorAt(Style, height) * light;
        }
        queue.AddQuad(place, order, {.Texture = picture.Texture.get(), .Masking = Masking}, quad);
    };
    // Every letter lies above all outlines.
    if (Style.Outline > 0)
        for (const PlacedLetter& letter : layout.Letters)
            if (!letter.Picture->HasColors)
                draw(letter, Style.Outline);
    for (const PlacedLetter& letter : layout.Letters)
        draw(letter, 0);
}

} // namespace Engine
