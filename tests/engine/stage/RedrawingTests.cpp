/*
 * Checks that drawing only the changed parts of a screen leaves the same picture as drawing all of
 * it. ChangedPlaces is tried alone first, with lists of marks from one frame to the next. The
 * other tests draw a stage with the shared renderer of ScreenTest and either read the window's
 * pixels back or look at what the renderer says of its last frame. Pictures that load late, come
 * in several sizes or are masked get tests of their own, and a long random run compares partial
 * frames with full screenshots.
 */
#include "engine/stage/ChangedPlaces.h"
#include "engine/stage/Rect.h"
#include "engine/stage/ScreenTest.h"
#include "engine/stage/SpriteRenderer.h"

#include <GLES3/gl3.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <cstdlib>
#include <future>
#include <memory>
#include <random>
#include <vector>

namespace Engine
{

namespace
{

using Mark = ChangedPlaces::Mark;

// A box of 8 by 8 that begins at x. Two marks with the same look and place stand for an unchanged
// picture.
Mark MarkAt(int look, float x)
{
    return {static_cast<std::uint64_t>(look), {{x, 10}, {x + 8, 18}}};
}

// Clear around a disc, which has an opaque middle.
Asset<Sprite> Disc(Pixel color)
{
    constexpr int size = 64;
    auto texture = std::make_shared<Texture>(size, size);
    const std::span<Pixel> pixels = texture->Change();
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
        {
            // Four times the squared distance from the middle, which avoids halves. Below 40 * 40
            // means a radius of 20 pixels, opaque; up to 24 pixels alpha is 100; beyond that it is
            // clear. At x = 32, y = 10 it is 44 * 44 = 1936, so alpha is 100.
            const int distance = (2 * x - size) * (2 * x - size) + (2 * y - size) * (2 * y - size);
            Pixel& pixel = pixels[std::size_t(y * size + x)];
            pixel = color;
            pixel.a = distance < 40 * 40 ? 255 : distance < 48 * 48 ? 100 : 0;
        }
    // The parts must fit the pixels. The two visible halves reach 26 pixels from the middle and so
    // hold the whole disc of 24. The opaque square reaches 12 each way, and its corners, about 17
    // away, are still within the opaque 20.
    return std::make_shared<Sprite>(
        Sprite{.Texture = texture,
               .Parts = {.Visible = {{{6.0f / size, 6.0f / size}, {32.0f / size, 58.0f / size}},
                                     {{32.0f / size, 6.0f / size}, {58.0f / size, 58.0f / size}}},
                         .Opaque = {{20.0f / size, 20.0f / size}, {44.0f / size, 44.0f / size}}}});
}

class DrawnOnCanvas : public Component
{
public:
    // Has the tree below drawn as a canvas, where the test places things in pixels from the corner
    // instead of world units around the middle.
    void OnDrawTree(DrawPlace& place) override { place.CanvasOrder = 0; }
};
BOOST_DESCRIBE_STRUCT(DrawnOnCanvas, (), ())

} // namespace

TEST(ChangedPlaces, AreThoseOfPicturesThatHaveComeGoneOrChanged)
{
    const Vec2f screen{1000, 1000};
    struct Case
    {
        std::vector<Mark> Before;
        std::vector<Mark> Now;
        std::vector<float> Changed; // where boxes begin
    };
    const Mark a = MarkAt(1, 100);
    const Mark b = MarkAt(2, 200);
    const Mark c = MarkAt(3, 300);
    // Boxes come out one unit wider, so a mark at 200 begins at 199. A moved mark gives its old
    // and its new place. Two marks that swap their order give just one place, as redrawing one of
    // them is enough.
    const Case cases[] = {{{a, b, c}, {a, b, c}, {}},
                          {{a, b, c}, {a, c}, {199}},
                          {{a, c}, {a, b, c}, {199}},
                          {{a, b, c}, {a, MarkAt(9, 200), c}, {199}},
                          {{a, b, c}, {a, MarkAt(2, 400), c}, {199, 399}},
                          {{a, b}, {b, a}, {199}},
                          {{}, {a}, {99}}};
    for (const Case& each : cases)
    {
        ChangedPlaces places;
        std::vector<Mark> marks = each.Before;
        EXPECT_EQ(places.Next(marks, screen, 1), nullptr); // nobody knows what the screen shows
        // Filled anew before each call, so that nothing depends on what Next leaves in the list.
        marks = each.Now;
        const Places* changed = places.Next(marks, screen, 1);
        ASSERT_TRUE(changed);
        std::vector<float> begins;
        for (const Box& box : changed->Boxes())
            begins.push_back(box.Min.x);
        std::ranges::sort(begins);
        EXPECT_EQ(begins, each.Changed);

        // A buffer two frames old lacks the changes of both. The latest step changed nothing, so
        // the places are those of the step before.
        marks = each.Now;
        changed = places.Next(marks, screen, 2); // the buffer before that one
        EXPECT_EQ(changed ? changed->Boxes().size() : 0, each.Before.empty() ? 1 : each.Changed.size());
        // Null means that everything must be drawn: here the age of 0 says that the buffer's
        // contents are unknown, and below the screen has another size.
        EXPECT_EQ(places.Next(marks = each.Now, screen, 0), nullptr);
        EXPECT_EQ(places.Next(marks = each.Now, {500, 500}, 1), nullptr);
    }
}

class Redrawing : public ScreenTest
{
protected:
    // What the window shows.
    std::vector<Pixel> Shown() const
    {
        // The size must match the screen that ScreenTest sets. The rows run from the bottom up,
        // and framebuffer 0 is the window, whatever the renderer had bound last.
        std::vector<Pixel> pixels(400 * 400);
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glReadPixels(0, 0, 400, 400, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        return pixels;
    }
};

TEST_F(Redrawing, APictureOnItsWayHidesNothing)
{
    const auto fill = [](Pixel color)
    {
        auto texture = std::make_shared<Texture>(1, 1);
        texture->Change()[0] = color;
        return texture;
    };
    const Pixel behind{255, 0, 0, 255};
    const Pixel inFront{0, 255, 0, 255};
    std::shared_future<void> spins;
    // Loading blocks until the test releases it. Draw must not wait for that, or the first call of
    // middle would never return.
    const auto file = std::make_shared<Texture>(1, 1,
                                                [&](int)
                                                {
                                                    spins.wait();
                                                    return fill(inFront);
                                                });
    // Both pictures claim to be wholly opaque, and the later one lies in front. While it is still
    // loading, its claim must not keep the red one from being drawn.
    for (const std::shared_ptr<Texture>& texture : {fill(behind), file})
        stage.Root().AddChild("Picture").Add<SpriteRenderer>().Picture =
            std::make_shared<Sprite>(Sprite{.Texture = texture, .Parts = {.Opaque = {{0, 0}, {1, 1}}}});
    const auto middle = [&]
    {
        renderer->Draw(stage);
        return Shown()[200 * 400 + 200];
    };
    for (int context = 0; context < 2; ++context) // the first is lost
    {
        // The picture has to be loaded again after this, so each round needs a new promise, set
        // before the first Draw. With the old one, already fulfilled, the loader would not wait.
        renderer->StartAfresh();
        std::promise<void> disk;
        spins = disk.get_future().share();
        EXPECT_EQ(middle(), behind);
        disk.set_value();
        while (renderer->LastFrame().MissingPictures > 0)
            renderer->Draw(stage);
        EXPECT_EQ(middle(), inFront);
    }
}

TEST_F(Redrawing, APictureInSeveralSizesBecomesSharp)
{
    constexpr int size = 64;
    const Pixel sharp{0, 255, 0, 255};
    // Gives a reduced copy in red and the full size in green, so the colour on the screen tells
    // which one was used. With 2 halvings it is 16 by 16.
    const auto read = [=](int halvings)
    {
        auto copy = std::make_shared<Texture>(size >> halvings, size >> halvings);
        std::ranges::fill(copy->Change(), halvings == 0 ? sharp : Pixel{255, 0, 0, 255});
        return copy;
    };
    const auto picture =
        std::make_shared<Sprite>(Sprite{.Texture = std::make_shared<Texture>(size, size, read)});
    // The small object may make do with a reduced copy; the large one at the same spot then needs
    // the full size, although the picture is already in use.
    for (const float scale : {0.3f, 1.0f}) // the small one is drawn first
    {
        Object& object = stage.Root().AddChild("Picture");
        object.LocalScale = {scale, scale, 1};
        object.Add<SpriteRenderer>().Picture = picture;
    }
    // Loading takes an unknown number of frames, so drawing goes on until the middle turns green.
    do
        renderer->Draw(stage);
    while (Shown()[200 * 400 + 200] != sharp);
}

TEST_F(Redrawing, LeavesTheSamePictureAsDrawingEverything)
{
    const Asset<Sprite> pictures[] = {Disc({255, 0, 0, 255}), Disc({0, 255, 0, 255}), Disc({0, 0, 255, 255})};
    // A fixed seed makes each run alike. The remainder is used rather than a library distribution,
    // whose results differ between standard libraries.
    std::mt19937 random(7);
    const auto any = [&](int count) { return int(random() % unsigned(count)); };
    std::vector<SpriteRenderer*> shown;
    Object& canvas = stage.Root().AddChild("Canvas");
    canvas.Add<DrawnOnCanvas>();
    const auto show = [&]
    {
        Object& object = (any(3) == 0 ? canvas : stage.Root()).AddChild("Disc");
        auto& renderer = object.Add<SpriteRenderer>();
        renderer.Picture = pictures[any(3)];
        renderer.SortingOrder = any(5);
        renderer.Tint.a = any(4) == 0 ? 0.5f : 1;
        renderer.Masking = any(5) == 0 ? Masking::Inside : Masking::None;
        shown.push_back(&renderer);
        return renderer.Masking;
    };
    const auto move = [&](Object& object)
    {
        // Both kinds cover the same screen: a draw of 150 becomes 150 on the canvas, and -0.5 in
        // the world, which at 100 pixels a unit from the middle is pixel 150 too.
        const bool isOnCanvas = object.Parent() == &canvas;
        const float unit = isOnCanvas ? 100 : 1;
        object.LocalPosition = {(float(any(400)) / 100 - (isOnCanvas ? 0 : 2)) * unit,
                                (float(any(400)) / 100 - (isOnCanvas ? 0 : 2)) * unit, 0};
        object.LocalScale = Vec3f{1, 1, 1} * (isOnCanvas ? 0.5f : 0.7f) * unit;
        object.LocalRotation.z = float(any(2) * any(360));
    };
    for (int index = 0; index < 40; ++index)
    {
        show();
        move(shown.back()->Owner());
    }
    Object& opening = stage.Root().AddChild("Opening");
    opening.Add<SpriteMask>().Picture = pictures[0];

    int partly = 0;
    for (int frame = 0; frame < 300; ++frame)
    {
        switch (any(6))
        {
        case 0:
            show();
            move(shown.back()->Owner());
            break;
        case 1:
            // The pointer has to leave the list along with its object, since later frames pick
            // from the list at random.
            shown.front()->Owner().Destroy();
            shown.erase(shown.begin());
            break;
        case 2:
            move(shown[std::size_t(any(int(shown.size())))]->Owner());
            break;
        case 3:
            shown[std::size_t(any(int(shown.size())))]->SortingOrder = any(5);
            break;
        case 4:
            opening.LocalPosition.x = float(any(100)) / 100;
            break;
        default:
            break;
        }
        // Moving the camera shifts everything outside the canvas by up to 9 pixels, so now and
        // then nearly the whole screen is out of date.
        if (frame % 50 == 49)
            camera->Owner().LocalPosition.x = float(any(10)) / 100;
        stage.Step({});
        // The last argument changes every 20 frames, so partial drawing also has to survive the
        // switch between the two ways.
        renderer->Draw(stage, false, frame / 20 % 2); // also into a screen of its own
        partly += renderer->LastFrame().IsPart ? 1 : 0;
        const std::vector<Pixel> now = Shown();
        const auto whole = renderer->Screenshot(stage);
        int different = 0;
        for (std::size_t index = 0; index < now.size(); ++index)
        {
            const Pixel one = now[index];
            const Pixel other = whole->Pixels()[index];
            // Counts a pixel if its colours differ by more than 6 in sum. Small differences in
            // rounding pass, and up to 3 such pixels a frame are let through.
            different +=
                std::abs(one.r - other.r) + std::abs(one.g - other.g) + std::abs(one.b - other.b) > 6;
        }
        ASSERT_LE(different, 3) << frame;
    }
    // Without this, a renderer that drew everything each time would pass as well.
    EXPECT_GT(partly, 200);
}

TEST_F(Redrawing, LeavesMasksWhereTheyAreInTargetsOfAnySize)
{
    auto& disc = stage.Root().AddChild("Disc").Add<SpriteRenderer>();
    disc.Picture = Disc({255, 0, 0, 255});
    disc.Masking = Masking::Inside;
    stage.Root().AddChild("Opening").Add<SpriteMask>().Picture = disc.Picture;
    auto& other = stage.Root().AddChild("Other").Add<Camera>();
    other.Size = 2;
    other.Target = std::make_shared<Texture>(200, 100);
    for (int frame = 0; frame < 3; ++frame)
    {
        // The disc moves and the mask does not. Two cameras with a mask and a disc each make 4
        // calls at first; later just the disc is drawn again for each, which makes 2.
        disc.Owner().LocalPosition.x += 0.1f;
        stage.Step({});
        renderer->Draw(stage);
        EXPECT_EQ(renderer->LastFrame().DrawCalls, frame == 0 ? 4 : 2) << frame;
    }
}

} // namespace Engine
