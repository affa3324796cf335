#include "engine/stage/interface/Image.h"

#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace Engine
{

namespace
{

// Where along one axis the lines of a stretched picture lie, and what of the texture is there.
struct Line
{
    float Place;
    float Uv;
};
using Lines = std::array<Line, 4>;

// Borders keep their size, unless there is no room for them.
Lines Stretch(float low, float high, float uvLow, float uvHigh, float size, float borderLow, float borderHigh)
{
    const float borders = borderLow + borderHigh;
    const float scale = borders > high - low ? (high - low) / borders : 1;
    const float uvScale = (uvHigh - uvLow) / size;
    return {{{low, uvLow},
             {low + borderLow * scale, uvLow + borderLow * uvScale},
             {high - borderHigh * scale, uvHigh - borderHigh * uvScale},
             {high, uvHigh}}};
}

float UvAt(const Lines& lines, float place)
{
    std::size_t next = 1;
    while (next < 3 && lines[next].Place < place)
        ++next;
    const Line& low = lines[next - 1];
    const Line& high = lines[next];
    const float width = high.Place - low.Place;
    return width > 0 ? std::lerp(low.Uv, high.Uv, (place - low.Place) / width) : low.Uv;
}

// Leaves what lies between two places.
Lines Cut(const Lines& lines, float low, float high)
{
    Lines cut = lines;
    for (Line& line : cut)
        if (const float place = std::clamp(line.Place, low, high); place != line.Place)
            line = {place, UvAt(lines, place)};
    return cut;
}

// The largest area in the middle that has the proportions of a size.
Box Fit(const Box& area, Vec2f size)
{
    const Vec2f room = area.Max - area.Min;
    const Vec2f half = size * (std::min(room.x / size.x, room.y / size.y) / 2);
    const Vec2f centre = (area.Min + area.Max) * 0.5f;
    return {centre - half, centre + half};
}

Box AreaOf(const Object& object)
{
    const Rect* rect = object.Find<Rect>();
    return rect ? Box{rect->LowerLeft(), rect->UpperRight()} : Box();
}

// The part of an area that a hand sweeps, which starts at twelve o'clock.
void AddSweep(RenderQueue& queue, const DrawPlace& place, const DrawOrder& order, const Brush& brush,
              const Lines& columns, const Lines& rows, float amount, Color light, int gradientRow)
{
    const Vec2f low{columns[0].Place, rows[0].Place};
    const Vec2f high{columns[3].Place, rows[3].Place};
    const Vec2f centre = (low + high) * 0.5f;
    const Vec2f half = (high - low) * 0.5f;

    // The hand ends on the edge of a square; its corners lie at odd eighths of the way.
    std::array<Vertex, 7> vertices;
    std::size_t count = 0;
    const auto add = [&](Vec2f direction)
    {
        const Vec2f point{centre.x + direction.x * half.x, centre.y + direction.y * half.y};
        const Vec3f world = place.World.Point({point.x, point.y, 0});
        vertices[count++] = {
            {world.x, world.y}, {UvAt(columns, point.x), UvAt(rows, point.y)}, light, float(gradientRow)};
    };
    const auto hand = [](float turns)
    {
        const float angle = turns * 2 * std::numbers::pi_v<float>;
        const Vec2f round{std::sin(angle), std::cos(angle)};
        return round * (1 / std::max(std::abs(round.x), std::abs(round.y)));
    };
    add({0, 0});
    add({0, 1});
    for (const float corner : {0.125f, 0.375f, 0.625f, 0.875f})
        if (corner < amount)
            add(hand(corner));
    add(hand(amount));

    std::array<std::uint16_t, 15> triangles{};
    for (std::size_t index = 0; index + 2 < count; ++index)
    {
        triangles[index * 3 + 1] = std::uint16_t(index + 1);
        triangles[index * 3 + 2] = std::uint16_t(index + 2);
    }
    queue.Add(place, order, brush, {vertices.data(), count}, {triangles.data(), (count - 2) * 3});
}

} // namespace

void Image::SetNativeSize()
{
    if (Picture)
        Owner().Get<Rect>().SetSize(Picture->Size);
}

Box Image::Bounds() const
{
    return BoundsOf(MakeQuad(Owner().World(), AreaOf(Owner()), {}, White));
}

void Image::OnDraw(RenderQueue& queue, const DrawPlace& place)
{
    const float amount = Fill == Engine::Fill::None ? 1 : std::clamp(FillAmount, 0.0f, 1.0f);
    const Color light = LightAt(place);
    if (amount == 0 || light.a == 0)
        return;

    static const Sprite plain;
    const Sprite& picture = Picture ? *Picture : plain;
    const Box area = Picture && KeepsProportions ? Fit(place.Area(), picture.Size) : place.Area();
    Lines columns = Stretch(area.Min.x, area.Max.x, picture.UvMin.x, picture.UvMax.x, picture.Size.x,
                            picture.BorderMin.x, picture.BorderMax.x);
    Lines rows = Stretch(area.Min.y, area.Max.y, picture.UvMin.y, picture.UvMax.y, picture.Size.y,
                         picture.BorderMin.y, picture.BorderMax.y);
    const DrawOrder order = OrderAt(place);
    const Brush brush{.Texture = picture.Texture.get(),
                      .Gradient = Coloring ? Coloring->Texture.get() : nullptr,
                      .Masking = Masking};
    const int gradientRow = Coloring ? Coloring->Row : 0;

    const Vec2f filled = (area.Max - area.Min) * amount;
    switch (Fill)
    {
    case Engine::Fill::None:
        break;
    case Engine::Fill::FromLeft:
        columns = Cut(columns, area.Min.x, area.Min.x + filled.x);
        break;
    case Engine::Fill::FromRight:
        columns = Cut(columns, area.Max.x - filled.x, area.Max.x);
        break;
    case Engine::Fill::FromBottom:
        rows = Cut(rows, area.Min.y, area.Min.y + filled.y);
        break;
    case Engine::Fill::FromTop:
        rows = Cut(rows, area.Max.y - filled.y, area.Max.y);
        break;
    case Engine::Fill::Clockwise:
        return AddSweep(queue, place, order, brush, columns, rows, amount, light, gradientRow);
    }

    for (std::size_t row = 0; row < 3; ++row)
        for (std::size_t column = 0; column < 3; ++column)
        {
            const Line& left = columns[column];
            const Line& right = columns[column + 1];
            const Line& bottom = rows[row];
            const Line& top = rows[row + 1];
            if (left.Place < right.Place && bottom.Place < top.Place)
                queue.AddQuad(place, order, brush,
                              MakeQuad(place.World, {{left.Place, bottom.Place}, {right.Place, top.Place}},
                                       {{left.Uv, bottom.Uv}, {right.Uv, top.Uv}}, light, gradientRow),
                              picture.Parts);
        }
}

Box RawImage::Bounds() const
{
    return BoundsOf(MakeQuad(Owner().World(), AreaOf(Owner()), {}, White));
}

void RawImage::OnDraw(RenderQueue& queue, const DrawPlace& place)
{
    if (const Engine::Texture* texture = Source ? Source->Picture().get() : Texture.get())
        queue.AddQuad(place, OrderAt(place), {.Texture = texture, .Masking = Masking},
                      MakeQuad(place.World, place.Area(), {{0, 0}, {1, 1}}, LightAt(place)));
}

} // namespace Engine
