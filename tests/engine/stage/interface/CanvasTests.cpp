#include "engine/stage/RenderQueue.h"
#include "engine/stage/interface/InterfaceTest.h"

#include <gmock/gmock.h>

namespace Engine
{

using testing::ElementsAre;

class Canvases : public InterfaceTest
{
protected:
    // Corners and opacity of what is drawn: left, bottom, right, top.
    std::vector<std::vector<float>> Drawn()
    {
        queue.Clear();
        stage.Draw(queue);
        queue.Sort();
        std::vector<std::vector<float>> boxes;
        for (const RenderQueue::Piece& piece : queue.Pieces())
            boxes.push_back({piece.Bounds.Min.x, piece.Bounds.Min.y, piece.Bounds.Max.x, piece.Bounds.Max.y,
                             queue.Vertices()[queue.Indices()[piece.FirstIndex]].Light.a});
        return boxes;
    }

    RenderQueue queue;
};

TEST_F(Canvases, FitTheWholeReferenceScreenOnEveryScreen)
{
    const Rect& area = canvas->Get<Rect>();
    EXPECT_EQ(area.Size(), (Vec2f{1080, 2340}));
    EXPECT_EQ(canvas->WorldPosition(), (Vec3f{540, 1170, 0}));

    stage.Screen.Size = {1440, 960};
    stage.Screen.Resized.Raise();
    EXPECT_EQ(area.Size(), (Vec2f{2880, 1920}));
    EXPECT_EQ(Canvas::FromScreen(stage.Screen, {500, 0}), (Vec2f{1000, 0}));
    EXPECT_EQ(Canvas::ToScreen(stage.Screen, {1000, 0}), (Vec2f{500, 0}));
}

TEST_F(Canvases, HaveTheirSizesWhenTheirContentsAreMade)
{
    Object source;
    source.Add<Rect>();
    source.Add<Canvas>();
    source.AddChild("Track").Add<Rect>().Stretch();
    const Object& copy = stage.Instantiate(source, stage.Root());
    EXPECT_EQ(copy.Children()[0]->Get<Rect>().Width(), 1080);
}

TEST_F(Canvases, FadeGroupsTogether)
{
    Object& outer = AddPlate(*canvas, "Outer", {100, 100}, {100, 100});
    AddPlate(outer, "Inner", {100, 100}, {50, 50}).Add<CanvasGroup>().Alpha = 0.5f;
    outer.Add<CanvasGroup>().Alpha = 0.5f;
    outer.Get<Image>().Tint.a = 0.5f;
    EXPECT_THAT(Drawn(), ElementsAre(ElementsAre(50, 50, 150, 150, 0.25f)));
    outer.Get<Image>().SetEnabled(false);
    EXPECT_THAT(Drawn(), ElementsAre(ElementsAre(75, 75, 125, 125, 0.25f)));
}

TEST_F(Canvases, StretchPicturesBetweenTheirBorders)
{
    auto& image = AddPlate(*canvas, "Panel", {500, 500}, {400, 200}).Get<Image>();
    image.Picture =
        std::make_shared<Sprite>(Sprite{.Size = {100, 100}, .BorderMin = {20, 30}, .BorderMax = {40, 10}});
    Drawn();
    EXPECT_EQ(queue.Vertices().size(), 9 * 4u);
    const auto vertexAt = [&](Vec2f place)
    {
        for (const Vertex& vertex : queue.Vertices())
            if (IsNear(vertex.Position, place))
                return vertex.Uv;
        ADD_FAILURE() << place.x << ' ' << place.y;
        return Vec2f();
    };
    EXPECT_TRUE(IsNear(vertexAt({320, 430}), {0.2f, 0.3f}));
    EXPECT_TRUE(IsNear(vertexAt({660, 590}), {0.6f, 0.9f}));

    // Without room for them, the borders shrink.
    image.Owner().Get<Rect>().SetSize({30, 200});
    Drawn();
    EXPECT_EQ(queue.Vertices().size(), 6 * 4u);
    EXPECT_TRUE(IsNear(vertexAt({495, 430}), {0.2f, 0.3f}));

    image.SetNativeSize();
    EXPECT_EQ(image.Owner().Get<Rect>().Size(), (Vec2f{100, 100}));
}

TEST_F(Canvases, InATextureKeepTheirSizeAndTheirTouches)
{
    Object source;
    source.Add<Rect>();
    source.Add<Canvas>().DrawsInto = {200, 100};
    Object& inner = stage.Instantiate(source, *canvas);
    AddPlate(inner, "Plate", {100, 50}, {200, 100});
    EXPECT_EQ(inner.Get<Rect>().Size(), (Vec2f{200, 100}));
    EXPECT_EQ(events->HitAt({50, 25}), nullptr);

    EXPECT_EQ(Drawn().size(), 1u);
    EXPECT_EQ(queue.Pieces()[0].CanvasTarget, inner.Get<Canvas>().Picture().get());
    EXPECT_EQ(queue.CanvasTargets().size(), 1u);
}

TEST_F(Canvases, ColorPicturesByTheRowOfTheirColoring)
{
    const auto colors = std::make_shared<Texture>(1, 8);
    Image& image = AddPlate(*canvas, "Plate", {540, 500}, {100, 100}).Get<Image>();
    image.Coloring = std::make_shared<Coloring>(Coloring{colors, 5});
    for (const Fill fill : {Fill::None, Fill::Clockwise})
    {
        image.Fill = fill;
        RenderQueue queue;
        stage.Draw(queue);
        queue.Sort();
        ASSERT_EQ(queue.Pieces().size(), 1u);
        EXPECT_EQ(queue.Pieces()[0].Brush.Gradient, colors.get());
        for (const Vertex& vertex : queue.Vertices())
            EXPECT_EQ(vertex.GradientRow, 5);
    }
}

TEST_F(Canvases, FillPicturesInPart)
{
    auto& image = AddPlate(*canvas, "Health", {500, 500}, {200, 100}).Get<Image>();
    struct
    {
        Fill How;
        float Amount;
        std::vector<float> Bounds;
    } const cases[] = {
        {Fill::FromLeft, 0.25f, {400, 450, 450, 550, 1}},  {Fill::FromRight, 0.25f, {550, 450, 600, 550, 1}},
        {Fill::FromBottom, 0.5f, {400, 450, 600, 500, 1}}, {Fill::FromTop, 0.5f, {400, 500, 600, 550, 1}},
        {Fill::FromLeft, 7, {400, 450, 600, 550, 1}},      {Fill::Clockwise, 0.25f, {500, 500, 600, 550, 1}},
        {Fill::Clockwise, 1, {400, 450, 600, 550, 1}},
    };
    for (const auto& [how, amount, bounds] : cases)
    {
        image.Fill = how;
        image.FillAmount = amount;
        const auto drawn = Drawn();
        ASSERT_EQ(drawn.size(), 1u);
        EXPECT_THAT(drawn[0], testing::Pointwise(testing::FloatNear(0.001f), bounds)) << int(how);
    }
    image.FillAmount = 0;
    EXPECT_TRUE(Drawn().empty());
}

} // namespace Engine
