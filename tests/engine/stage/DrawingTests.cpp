/*
 * Checks the drawing of sprites, masks, clips, canvases and cameras, partly on the sorted
 * RenderQueue alone and partly on the pixels of a drawn stage. The queue tests add quads, call
 * Sort and then count the pieces or read back the order. The Drawing tests fill the stage with
 * Show or by hand, draw it and look at single places of the picture. Where a texture is read by a
 * function, a promise stands for a slow disk, so that a test decides when the reading may end.
 */
#include "Allocations.h"
#include "engine/base/Log.h"
#include "engine/stage/DataValue.h"
#include "engine/stage/Halving.h"
#include "engine/stage/Rect.h"
#include "engine/stage/ScreenTest.h"
#include "engine/stage/SpriteRenderer.h"

#include <GLES3/gl3.h>
#include <gmock/gmock.h>

#include <atomic>
#include <future>
#include <optional>
#include <ostream>
#include <thread>

namespace
{

// While it is empty the device's own limit holds. It outlives a test, so whoever sets it has to
// reset it.
std::optional<GLint> s_longestSide; // of a texture, on a device that takes no larger ones

}

// These two names belong to the linker's wrap option: calls of glGetIntegerv arrive at the __wrap_
// function, and the __real_ one leads on to the driver.
extern "C" void __real_glGetIntegerv(GLenum name, GLint* value);

extern "C" void __wrap_glGetIntegerv(GLenum name, GLint* value)
{
    // The driver answers first, so every other query keeps its true value and only the texture
    // limit is replaced.
    __real_glGetIntegerv(name, value);
    if (name == GL_MAX_TEXTURE_SIZE && s_longestSide)
        *value = *s_longestSide;
}

namespace Engine
{

// GoogleTest finds this by the namespace of Pixel, so it can't move into the unnamed one. The
// casts make numbers of the channels, which would otherwise be written as characters.
void PrintTo(const Pixel& pixel, std::ostream* stream)
{
    *stream << int(pixel.r) << ' ' << int(pixel.g) << ' ' << int(pixel.b) << ' ' << int(pixel.a);
}

namespace
{

using testing::ElementsAre;

constexpr Pixel black{0, 0, 0, 255};
constexpr Pixel red{255, 0, 0, 255};
constexpr Pixel green{0, 255, 0, 255};
constexpr Pixel blue{0, 0, 255, 255};

constexpr Box everything{{0, 0}, {1, 1}};

// A unit square with its lower left corner at x and y. The name travels as the red part of the
// light, where Drawn finds it again.
Quad QuadAt(float x, float y, float name = 0)
{
    return MakeQuad({}, {{x, y}, {x + 1, y + 1}}, everything, {name, 0, 0, 1});
}

// The names of what was queued, in the order in which it is drawn.
std::vector<float> Drawn(RenderQueue& queue)
{
    queue.Sort();
    std::vector<float> names;
    // A quad takes six indices, so every sixth one leads to a vertex of the next quad. A piece of
    // 12 indices gives two names.
    for (const RenderQueue::Piece& piece : queue.Pieces())
        for (std::uint32_t index = 0; index < piece.IndexCount; index += 6)
            names.push_back(queue.Vertices()[queue.Indices()[piece.FirstIndex + index]].Light.r);
    return names;
}

std::shared_ptr<Texture> Plain(Pixel color)
{
    auto texture = std::make_shared<Texture>(1, 1, Filter::Nearest);
    texture->Change()[0] = color;
    return texture;
}

// As large as a world unit.
Asset<Sprite> Square(std::shared_ptr<const Texture> texture)
{
    return std::make_shared<Sprite>(Sprite{.Texture = std::move(texture)});
}

class Drawing : public ScreenTest
{
protected:
    // The square is centred on x and y and so reaches half a unit to each side. The reference lets
    // a test change the picture, masking or order before it draws.
    SpriteRenderer& Show(Pixel color, float x, float y)
    {
        Object& object = stage.Root().AddChild("Square");
        object.LocalPosition = {x, y, 0};
        // Hides the fixture's member of the same name, which draws the stage.
        auto& renderer = object.Add<SpriteRenderer>();
        renderer.Picture = Square(Plain(color));
        return renderer;
    }
};

// What the interface adds to a place in the tree.
class Overlay : public Component
{
public:
    std::optional<Box> Clip;

    void OnDrawTree(DrawPlace& place) override
    {
        place.CanvasOrder = 0;
        place.Clip = Clip;
    }
};
BOOST_DESCRIBE_STRUCT(Overlay, (), ())

class Recolored : public Component
{
public:
    std::shared_ptr<Texture> Picture = Plain({255, 255, 255, 255});
    // Borrowed, so the texture has to live until the drawing is done.
    const Texture* Gradient = nullptr;

    void OnDraw(RenderQueue& queue, const DrawPlace& place) override
    {
        Quad quad = MakeQuad(place.World, {{-1, -1}, {1, 1}}, everything, White);
        // Picks the second row of the gradient, since rows count from 0.
        for (Vertex& vertex : quad)
            vertex.GradientRow = 1;
        queue.AddQuad(place, {}, {.Texture = Picture.get(), .Gradient = Gradient}, quad);
    }
};
BOOST_DESCRIBE_STRUCT(Recolored, (), ())

} // namespace

TEST(RenderQueue, LayerThenOrderThenDepthDecideAndCanvasesLieAbove)
{
    // The places in this list are the names expected below. Number 3 with depth 3 comes before
    // number 4 with depth 0, so the greater depth is drawn first. Numbers 4 and 5 differ only in
    // the sign of zero and count as equal, and equals keep the order in which they were added, as
    // 1 and 9 do.
    const DrawOrder orders[] = {
        {true, 0, -5, 0},    {true, 0, 2, 0},     {false, 0, -1, 0},  {false, 0, 0, 3},  {false, 0, 0, 0},
        {false, 0, 0, -0.f}, {false, 0, 0, -1.f}, {false, 0, 7, 100}, {false, 1, -9, 0}, {true, 0, 2, 0},
    };
    RenderQueue queue;
    for (std::size_t index = 0; index < std::size(orders); ++index)
        queue.AddQuad({}, orders[index], {}, QuadAt(0, 0, float(index)));
    EXPECT_THAT(Drawn(queue), ElementsAre(2, 3, 4, 5, 6, 7, 8, 0, 1, 9));
}

TEST(RenderQueue, LabelsOfAListNeedOneCallButNothingSlipsBelowWhatItCovers)
{
    const Texture letters(1, 1);
    const Brush text{.Texture = &letters};
    RenderQueue queue;
    // Each label covers only the square of its own row and merely touches the next one at the
    // edge. All squares can therefore be drawn in one piece and all labels in a second, although
    // they were added in turns.
    for (int row = 0; row < 20; ++row)
    {
        queue.AddQuad({}, {}, {}, QuadAt(0, float(row)));
        queue.AddQuad({}, {}, text, QuadAt(0, float(row)));
    }
    queue.Sort();
    EXPECT_EQ(queue.Pieces().size(), 2u);

    // Reaches from 3.5 to 4.5 and so covers the labels of rows 3 and 4. It can't join the other
    // squares below them and needs a third piece.
    queue.AddQuad({}, {}, {}, QuadAt(0.5f, 3.5f, 9));
    EXPECT_EQ(Drawn(queue).back(), 9);
    EXPECT_EQ(queue.Pieces().size(), 3u);
}

TEST(RenderQueue, PicturesBelowTheSameMasksNeedOneCallWhateverTheirOrder)
{
    const Brush masked{.Masking = Masking::Inside};
    RenderQueue queue;
    // Both ends of a range belong to it. Orders 0, 1 and 4 lie below the first mask alone, 5 and 9
    // below both, and 10 below neither, which gives pieces of three and two quads.
    queue.AddMask({}, {false, 0, 0}, {false, 0, 9}, nullptr, QuadAt(0, 0));
    queue.AddMask({}, {false, 0, 5}, {false, 0, 9}, nullptr, QuadAt(0, 0));
    for (const int order : {0, 1, 4, 5, 9, 10})
        queue.AddQuad({}, {false, 0, order}, masked, QuadAt(0, 0));
    queue.Sort();
    ASSERT_EQ(queue.Pieces().size(), 2u); // no mask opens the last one
    EXPECT_EQ(queue.Pieces()[0].IndexCount, 3u * 6);
    EXPECT_EQ(queue.Pieces()[1].IndexCount, 2u * 6);
    EXPECT_NE(queue.Pieces()[0].MaskChannel, queue.Pieces()[1].MaskChannel);
}

TEST(RenderQueue, MasksOfManyPortraitsShareTheirRoomUnlessTheyTouch)
{
    RenderQueue queue;
    // Made in full length at once, because each place holds the address of its scope and a growing
    // vector would move them.
    std::vector<MaskScope> scopes(101);
    const auto addPortrait = [&](const MaskScope& scope, Vec2f at)
    {
        const DrawPlace place{.CanvasOrder = 0, .MaskScope = &scope};
        queue.AddMask(place, {true}, {true}, nullptr, QuadAt(at.x, at.y));
        queue.AddQuad(place, {true}, {.Masking = Masking::Inside}, QuadAt(at.x, at.y));
    };
    // The portraits are one unit high and stand two units apart, so no two of them touch and all
    // fit into one piece.
    for (std::size_t index = 0; index < 100; ++index)
        addPortrait(scopes[index], {0, float(index) * 2});
    queue.Sort();
    EXPECT_EQ(queue.Pieces().size(), 1u);
    // Overlaps the portrait that reaches from 2 to 3, so their masks can't share the same room and
    // a second piece is needed.
    addPortrait(scopes[100], {0.5f, 2.5f});
    queue.Sort();
    EXPECT_EQ(queue.Pieces().size(), 2u);
}

TEST(RenderQueue, AClipCutsPicturesWithoutACallOfTheirOwn)
{
    RenderQueue queue;
    DrawPlace place;
    place.Clip = Box{{0.25f, 0}, {2, 0.5f}};
    queue.AddQuad({}, {}, {}, QuadAt(0, 0));
    queue.AddQuad(place, {}, {}, QuadAt(0, 0));
    queue.AddQuad(place, {}, {}, QuadAt(5, 5));
    queue.Sort();
    ASSERT_EQ(queue.Pieces().size(), 1u);
    // Skips the four vertices of the unclipped quad. The bounds of the rest also show that the
    // quad at 5, 5 left no vertex behind, as it lies wholly outside the clip.
    const auto cut = queue.Vertices().subspan(4);
    const Box area = BoundsOf(cut);
    EXPECT_EQ(area, (Box{{0.25f, 0}, {1, 0.5f}}));
    // The quad at the origin maps its unit square onto the whole picture, so position and texture
    // coordinate are equal and must stay so when both are cut.
    for (const Vertex& vertex : cut)
        EXPECT_EQ(vertex.Uv, vertex.Position);
}

TEST_F(Drawing, OneBrightenedPictureLeavesOthersAsTheyAre)
{
    SpriteRenderer& bright = Show({100, 60, 0, 255}, -1, 0);
    bright.Multiplier = 2;
    Show({100, 60, 0, 255}, 0, 0);
    SpriteRenderer& hot = Show({20, 40, 100, 255}, 1, 0);
    // The colour becomes 160, 320 and 500, of which the last two stop at 255. Half the opacity
    // over black then leaves 80, 128 and 128.
    hot.Tint = {8, 8, 5, 0.5f};
    const auto picture = Draw();
    EXPECT_EQ(At(*picture, -1, 0), (Pixel{200, 120, 0, 255}));
    EXPECT_EQ(At(*picture, 0, 0), (Pixel{100, 60, 0, 255}));
    // White is the limit before the opacity counts.
    EXPECT_EQ(At(*picture, 1, 0), (Pixel{80, 128, 128, 255}));
}

TEST_F(Drawing, AMaskUncoversOnlyItsRange)
{
    stage.SortingLayers = {"Default", "Items", "Overlay"};
    const auto show = [&](Pixel color, float x, const char* layer, int order, Masking masking)
    {
        SpriteRenderer& renderer = Show(color, x, 0);
        renderer.SortingLayer = layer;
        renderer.SortingOrder = order;
        renderer.Masking = masking;
    };
    show(red, -1, "Items", 5, Masking::Inside);
    show(green, 0, "Items", 11, Masking::Inside);
    show(blue, 1, "Items", 5, Masking::Outside);
    // Uncovers the left halves of all three.
    for (const float x : {-1.5f, -0.5f, 0.5f})
    {
        Object& object = stage.Root().AddChild("Mask");
        object.LocalPosition = {x, 0, 0};
        auto& mask = object.Add<SpriteMask>();
        mask.Picture = Square(Plain(red));
        mask.FromLayer = mask.ToLayer = "Items";
        mask.FromOrder = 0;
        mask.ToOrder = 10;
    }
    const auto picture = Draw();
    // The last mask reaches from x = 0 to 1. Blue is drawn outside of masks, so it is hidden at
    // 0.75 and seen at 1.25. Green at 0.25 lies on that mask too, but its order 11 is beyond the
    // range that ends at 10.
    EXPECT_EQ(At(*picture, -1.25f, 0), red);
    EXPECT_EQ(At(*picture, 0.25f, 0), black);
    EXPECT_EQ(At(*picture, 0.75f, 0), black);
    EXPECT_EQ(At(*picture, 1.25f, 0), blue);
}

TEST_F(Drawing, TheOpacityOfAMaskCounts)
{
    Show(green, 0, 0).Masking = Masking::Inside;
    // An alpha of 51 is a fifth of 255, so a fifth of the green is left. The black of the mask
    // doesn't darken it.
    stage.Root().AddChild("Mask").Add<SpriteMask>().Picture = Square(Plain({0, 0, 0, 51}));
    EXPECT_EQ(At(*Draw(), 0, 0), (Pixel{0, 51, 0, 255}));
}

TEST_F(Drawing, MasksAreCutByThoseOfTheGroupsAroundThem)
{
    Object* group = &stage.Root();
    // Each round goes one group deeper, and the square ends up in the innermost. The masks leave
    // only x and y from 0 to 0.25 in common.
    for (const Vec2f at : {Vec2f{-0.25f, -0.25f}, {0.5f, 0}, {0, 0.5f}})
    {
        group = &group->AddChild("Group");
        group->Add<MaskGroup>();
        Object& mask = group->AddChild("Mask");
        mask.LocalPosition = {at.x, at.y, 0};
        mask.Add<SpriteMask>().Picture = Square(Plain(red));
    }
    auto& renderer = group->AddChild("Square").Add<SpriteRenderer>();
    renderer.Picture = Square(Plain(green));
    renderer.Masking = Masking::Inside;
    const auto picture = Draw();
    EXPECT_EQ(At(*picture, 0.1f, 0.1f), green);
    // Each of the three black places lies outside exactly one mask: this one outside the first,
    // the next outside the second, the last outside the third.
    EXPECT_EQ(At(*picture, 0.4f, 0.4f), black);
    EXPECT_EQ(At(*picture, -0.2f, 0.1f), black);
    EXPECT_EQ(At(*picture, 0.1f, -0.1f), black);
}

TEST_F(Drawing, TheFirstRowOfATextureIsAtTheBottomAndItsPixelsStaySharp)
{
    const auto texture = std::make_shared<Texture>(2, 2, Filter::Nearest);
    std::ranges::copy(std::array{red, green, blue, black}, texture->Change().begin());
    Show(red, 0, 0).Picture = Square(texture);
    // The four places lie close around the middle, where the pixels of the texture meet, so any
    // smoothing would mix their colours.
    const auto corners = [&]
    {
        const auto picture = Draw();
        return std::vector{At(*picture, -0.02f, -0.02f), At(*picture, 0.02f, -0.02f),
                           At(*picture, -0.02f, 0.02f), At(*picture, 0.02f, 0.02f)};
    };
    EXPECT_THAT(corners(), ElementsAre(red, green, blue, black));
    // The span starts at the changed row, so index 1 is the right pixel of the upper row. The
    // texture has been drawn by now, and the change has to reach the next picture all the same.
    texture->ChangeRows(1, 1)[1] = red;
    EXPECT_THAT(corners(), ElementsAre(red, green, blue, red));
}

TEST_F(Drawing, AGradientColoursByBrightness)
{
    Texture gradient(2, 2, Filter::Nearest);
    // Row 0 is black so that a wrong row is noticed. In row 1 dark pixels find blue on the left
    // and bright ones green on the right.
    std::ranges::copy(std::array{black, black, blue, green}, gradient.Change().begin());
    Recolored& recolored = stage.Root().AddChild("Avatar").Add<Recolored>();
    recolored.Gradient = &gradient;
    EXPECT_EQ(At(*Draw(), 0, 0), green);
    recolored.Picture = Plain({20, 20, 20, 255});
    EXPECT_EQ(At(*Draw(), 0, 0), blue);
}

TEST_F(Drawing, ACameraShowsItsLayersInATexture)
{
    SpriteRenderer& seen = Show(green, 0, 0);
    seen.Owner().Layer = 3;
    // The main camera leaves out just the layer that the second one shows, so the green square can
    // reach the screen only by way of the texture.
    camera->Layers = ~(1u << 3);
    Camera& second = stage.Root().AddChild("Second").Add<Camera>();
    second.Layers = 1 << 3;
    second.Size = 0.5f;
    // Drawn ahead of the main camera, so that the texture is filled when that one shows it.
    second.Order = -1;
    second.Background = {0, 0, 1, 1};
    second.Target = std::make_shared<Texture>(64, 32);
    EXPECT_EQ(At(*Draw(), 0, 0), black);

    Show(red, 0, 0).Picture = Square(second.Target);
    const auto picture = Draw();
    EXPECT_EQ(At(*picture, 0, 0), green);
    // The second camera sees one unit in height and two in width. The place 0.4 on the square is
    // 0.8 in its view, beyond the green that ends at 0.5.
    EXPECT_EQ(At(*picture, 0.4f, 0), blue); // twice as wide as high
}

// A screen of them takes a phone longer than a frame.
TEST_F(Drawing, WhatNobodyHasWrittenIsClearAndHoldsNoPixels)
{
    const auto blank = std::make_shared<Texture>(400, 400);
    Show(red, 0, 0).Picture = Square(blank);
    const auto picture = Draw();
    EXPECT_EQ(std::ranges::count(picture->Pixels(), black), std::ssize(picture->Pixels()));
    // Drawing an unwritten texture must not make it allocate its pixels either.
    EXPECT_TRUE(blank->Pixels().empty());
}

TEST_F(Drawing, ACanvasIsMeasuredFromTheLowerLeftInReferencePixels)
{
    Object& canvas = stage.Root().AddChild("Canvas");
    canvas.Add<Overlay>().Clip = Box{{0, 0}, {960, 1920}};
    Object& object = canvas.AddChild("Picture");
    object.LocalPosition = {960, 480, 0};
    Rect& rect = object.Add<Rect>();
    rect.Pivot = {0.5f, 0};
    // With the pivot in the middle of the lower edge the picture reaches from 480 to 1440 across
    // and from 480 to 960 upwards. 480 reference pixels are one world unit here and 960 is the
    // middle, so it starts at -1, -1, and the clip ends it at x = 0.
    rect.SizeDelta = {960, 480};
    object.Add<SpriteRenderer>().Picture = Square(Plain(green));
    const auto picture = Draw();
    EXPECT_EQ(At(*picture, -0.98f, -0.98f), green);
    EXPECT_EQ(At(*picture, -0.02f, -0.02f), green);
    EXPECT_EQ(At(*picture, -0.5f, -1.02f), black);
    EXPECT_EQ(At(*picture, 0.02f, -0.5f), black); // clipped
}

// As things do that fly from the world onto the interface.
TEST_F(Drawing, APictureWithoutARectangleKeepsItsSizeOnACanvas)
{
    Object& canvas = stage.Root().AddChild("Canvas");
    canvas.Add<Overlay>();
    Object& object = canvas.AddChild("Picture");
    object.LocalPosition = {960, 960, 0};
    // Without a Rect the scale alone gives the size: 480 reference pixels are one world unit, so
    // the edges lie at 0.5.
    object.LocalScale = {480, 480, 1};
    object.Add<SpriteRenderer>().Picture = Square(Plain(green));
    const auto picture = Draw();
    EXPECT_EQ(At(*picture, 0.48f, 0.48f), green);
    EXPECT_EQ(At(*picture, 0.52f, 0), black);
}

TEST_F(Drawing, APictureFromAFileComesWithoutHoldingAFrame)
{
    std::promise<void> disk;
    // Atomic because the reading goes on beside the thread that draws.
    std::atomic<int> reads = 0;
    const auto file = std::make_shared<Texture>(1, 1,
                                                [&, spins = disk.get_future().share()](int)
                                                {
                                                    // The future is shared, so a second reading can wait
                                                    // on it too and passes at once when the promise is
                                                    // kept.
                                                    spins.wait();
                                                    ++reads;
                                                    return Plain(green);
                                                });
    stage.Root().AddChild("Picture").Add<SpriteRenderer>().Picture = Square(file);
    const auto drawUntilComplete = [&]
    {
        // Ends only after the promise is kept, since until then each frame lacks the picture.
        do
            renderer->Draw(stage);
        while (renderer->LastFrame().MissingPictures > 0);
    };
    auto& picture = *stage.Root().FindInTree<SpriteRenderer>();
    // A missing picture counts as a hole only if it would be noticed. At an opacity of 0.001 it is
    // missing but leaves none.
    for (const auto& [opacity, holes] : {std::pair(0.001f, 0), {1.0f, 1}})
    {
        picture.Tint.a = opacity;
        renderer->Draw(stage);
        EXPECT_EQ(renderer->LastFrame().MissingPictures, 1);
        EXPECT_EQ(renderer->LastFrame().Holes, holes);
    }
    disk.set_value();
    drawUntilComplete();
    EXPECT_EQ(At(*Draw(), 0, 0), green);
    EXPECT_EQ(reads, 1);

    renderer->StartAfresh(); // nothing of it was kept
    drawUntilComplete();
    EXPECT_EQ(At(*Draw(), 0, 0), green);
    EXPECT_EQ(reads, 2);
}

// Stripes of one pixel, red on the left and green on the right, at a quarter of their size. The small screen
// has use for no more than a quarter.
TEST_F(Drawing, APictureFromAFileIsSmoothWhereItIsSmall)
{
    static constexpr int size = 400;
    const auto read = [](int halvings)
    {
        auto stripes = std::make_shared<Texture>(size, size);
        // Even columns are coloured and odd ones black, so a smooth reduction gives half of 255,
        // about 128, everywhere.
        for (int place = 0; place < size * size; ++place)
            if (const int column = place % size; column % 2 == 0)
                stripes->Change()[std::size_t(place)] = column < size / 2 ? red : green;
            else
                stripes->Change()[std::size_t(place)] = black;
        for (; halvings > 0; --halvings)
            stripes = std::make_shared<Texture>(Halve(*stripes));
        return stripes;
    };
    for (const float side : {400.0f, 1080.0f})
    {
        stage.Screen.Size = {side, side};
        // Keeps 100 screen pixels to a unit at both sizes, so the 400 pixels of the texture always
        // shrink to 100.
        camera->Size = side / 200;
        SpriteRenderer& shown = Show(red, 0, 0);
        shown.Picture = Square(std::make_shared<Texture>(size, size, read));
        const auto picture = Draw();
        const auto at = [&](float x, float y)
        {
            return picture->Pixels()[std::size_t(side / 2 + y * 100) * std::size_t(side) +
                                     std::size_t(side / 2 + x * 100)];
        };
        // Places one pixel apart are compared, as a picture that skips columns would show full
        // colour or black at some of them.
        for (const float x : {0.1f, 0.11f, 0.2f, 0.21f})
        {
            EXPECT_NEAR(at(-x, x).r, 128, 4) << side;
            EXPECT_NEAR(at(x, -x).g, 128, 4) << side;
        }
        shown.Owner().Destroy();
    }
}

TEST_F(Drawing, APictureFromAFileIsHalvedWhereTheDeviceTakesNoneSoLarge)
{
    int longest = 0;
    const auto read = [&](int halvings)
    {
        // Remembers the largest copy that was ever asked for. With a limit of 256 a side of 400 is
        // too long and one halving gives 200.
        longest = std::max(longest, 400 >> halvings);
        auto copy = std::make_shared<Texture>(400 >> halvings, 400 >> halvings);
        std::ranges::fill(copy->Change(), red);
        return copy;
    };
    stage.Screen.Size = {1080, 1920}; // which needs all of it
    Show(red, 0, 0).Picture = Square(std::make_shared<Texture>(400, 400, read));
    s_longestSide = 256;
    renderer->StartAfresh();
    Draw();
    // Reset before the renderer starts afresh, so that it goes on with the device's real limit.
    s_longestSide.reset();
    renderer->StartAfresh();
    EXPECT_EQ(longest, 200);
}

TEST_F(Drawing, APictureStaysWhileALargerCopyIsReadForAWindowThatHasGrown)
{
    std::promise<void> disk;
    const auto read = [spins = disk.get_future().share()](int halvings)
    {
        // Only the copy in full size is held up. The halved ones come at once and are red, so the
        // colour tells which copy is on the screen.
        if (halvings == 0)
            spins.wait();
        auto copy = std::make_shared<Texture>(400 >> halvings, 400 >> halvings);
        std::ranges::fill(copy->Change(), halvings == 0 ? green : red);
        return copy;
    };
    Show(red, 0, 0).Picture = Square(std::make_shared<Texture>(400, 400, read));
    const auto middle = [this]
    {
        const auto picture = Draw();
        const auto pixels = picture->Pixels();
        // Half of all pixels leads to the start of the middle row, and half the width from there
        // to its middle.
        return pixels[pixels.size() / 2 + std::size_t(picture->Width() / 2)];
    };
    EXPECT_EQ(middle(), red);
    stage.Screen.Size = {1080, 1920};
    renderer->Draw(stage);
    // The red copy still fills the place of the larger one, so nothing counts as missing while the
    // disk is slow.
    EXPECT_EQ(renderer->LastFrame().MissingPictures, 0);
    disk.set_value();
    EXPECT_EQ(middle(), green);
}

TEST_F(Drawing, APictureStaysWhenItsLargerCopyIsDamaged)
{
    const auto read = [](int halvings)
    {
        if (halvings == 0)
            throw ContentError("pictures/7.png: it is cut off");
        auto copy = std::make_shared<Texture>(400 >> halvings, 400 >> halvings);
        std::ranges::fill(copy->Change(), green);
        return copy;
    };
    Show(red, 0, 0).Picture = Square(std::make_shared<Texture>(400, 400, read));
    // The small screen is content with a halved copy. The large one asks for the full size, whose
    // reading throws, and the green copy has to remain.
    for (const Vec2f size : {Vec2f{400, 400}, Vec2f{1080, 1920}})
    {
        stage.Screen.Size = size;
        const auto picture = Draw();
        EXPECT_EQ(picture->Pixels()[std::size_t((size.y + 1) * size.x / 2)], green);
    }
}

TEST_F(Drawing, LeavingAPictureThatIsStillReadHoldsNoFrameAndNoMemory)
{
    std::promise<void> disk;
    std::promise<std::weak_ptr<const Texture>> copy;
    const auto read = [&copy, spins = disk.get_future().share()](int)
    {
        spins.wait();
        std::shared_ptr<const Texture> plain = Plain(green);
        // Handed out as a weak pointer, so the test can watch the copy without keeping it alive.
        copy.set_value(plain);
        return plain;
    };
    Object& object = stage.Root().AddChild("Picture");
    object.Add<SpriteRenderer>().Picture = Square(std::make_shared<Texture>(1, 1, read));
    renderer->Draw(stage);
    // The object goes while its picture is still being read. If this or the step waited for the
    // reading, the promise below would never be kept.
    object.Destroy();
    stage.Step({});
    disk.set_value(); // is never reached by a stage that waits
    const std::weak_ptr<const Texture> left = copy.get_future().get();
    // The last owner may let go on another thread a little later, so the test allows about ten
    // seconds before it fails.
    for (int wait = 0; wait < 1000 && !left.expired(); ++wait)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_TRUE(left.expired());
}

TEST_F(Drawing, ADamagedFileIsLoggedAndSeen)
{
    std::string logged;
    const LogSink log([&](LogLevel, std::string_view text) { logged += text; });
    const auto damaged = std::make_shared<Texture>(1, 1,
                                                   [](int) -> std::shared_ptr<const Texture>
                                                   { throw ContentError("pictures/7.png: it is cut off"); });
    stage.Root().AddChild("Picture").Add<SpriteRenderer>().Picture = Square(damaged);
    // Magenta stands in for a picture that can't be read.
    EXPECT_EQ(At(*Draw(), 0, 0), (Pixel{255, 0, 255, 255}));
    EXPECT_THAT(logged, testing::HasSubstr("pictures/7.png"));
}

TEST_F(Drawing, CamerasTellWhereThingsAre)
{
    stage.Screen.Size = {1080, 2340};
    // Half the height of the view in units: 23.4 units on 2340 pixels make 100 pixels a unit. One
    // unit to the right of the camera is therefore 540 + 100 = 640, whatever the depth.
    camera->Size = 11.7f;
    camera->Owner().LocalPosition = {2, 1, -10};
    EXPECT_EQ(camera->ToScreen({2, 1, 0}), (Vec2f{540, 1170}));
    EXPECT_NEAR(camera->ToScreen({3, 1, 5}).x, 640, 1e-3);
    // Half the width is 5.4 units and the top lies at 1 + 11.7, so this is the upper left corner.
    EXPECT_NEAR(camera->ToViewport({2 - 5.4f, 12.7f, 0}).x, 0, 1e-5);
    EXPECT_NEAR(camera->ToViewport({2 - 5.4f, 12.7f, 0}).y, 1, 1e-5);

    camera->Owner().LocalRotation.z = 90;
    // Turned by 90 degrees, the right edge of the screen points upwards in the world, to 1 + 5.4 =
    // 6.4. The distance 10 leads from z = -10 to 0.
    const Vec3f point = camera->ToWorld({1080, 1170}, 10);
    EXPECT_TRUE(IsNear(point, {2, 6.4f, 0})) << point.x << ' ' << point.y << ' ' << point.z;
    EXPECT_NEAR(camera->ToScreen(point).x, 1080, 1e-3);
}

TEST_F(Drawing, ThousandMovingSpritesNeedFewCallsAndNoMemory)
{
    stage.SortingLayers = {"Back", "Items", "Overlay"};
    const Asset<Sprite> pictures[] = {Square(Plain(red)), Square(Plain(green)), Square(Plain(blue))};
    std::vector<Object*> objects;
    for (int index = 0; index < 1000; ++index)
    {
        SpriteRenderer& renderer = Show(red, 0, 0);
        // Layer and picture change together, so there are only six pairs of layer and order, and
        // each pair uses a single texture.
        renderer.SortingLayer = stage.SortingLayers[std::size_t(index % 3)];
        renderer.SortingOrder = index % 2;
        renderer.Picture = pictures[index % 3];
        objects.push_back(&renderer.Owner());
    }
    const auto frame = [&](int number)
    {
        for (std::size_t index = 0; index < objects.size(); ++index)
            objects[index]->LocalPosition = {float(index % 37) * 0.1f, float(number) * 0.1f, 0};
        stage.Step(std::chrono::milliseconds(16));
        renderer->Draw(stage);
    };
    // The first frame may allocate what the later ones use again, so counting starts after it.
    frame(0);
    const std::size_t before = AllocationCount();
    for (int number = 1; number < 10; ++number)
        frame(number);
    EXPECT_EQ(AllocationCount(), before);
    EXPECT_LE(renderer->LastFrame().DrawCalls, 30);
}

} // namespace Engine
