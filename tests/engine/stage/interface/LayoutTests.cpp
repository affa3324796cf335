/*
 * Checks where a layout group puts its children and how large it makes them and itself. The
 * fixture hangs one group on the canvas, the tests add plates to it, and a frame or a direct call
 * of LayOutNow arranges them. Results are mostly read through Places, which measures from the
 * group's lower left corner with y upwards, so a column filled from the top has falling y values.
 */
#include "engine/stage/Content.h"
#include "engine/stage/Font.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/InterfaceTest.h"
#include "engine/stage/interface/Layout.h"

#include <gmock/gmock.h>

namespace Engine
{

using testing::ElementsAre;

class Layouts : public InterfaceTest
{
protected:
    Layouts()
    {
        // Centred at (500, 500) with a size of 400 by 600, the group has its lower left corner at
        // (300, 200) on the canvas. Alignment {0, 1} packs children towards the upper left.
        group = &AddPlate(*canvas, "Group", {500, 500}, {400, 600}).Add<LayoutGroup>();
        group->Alignment = {0, 1};
    }

    // The child begins at the world's origin, outside the group, so it reaches an expected place
    // only if the layout moves it.
    Object& Add(Vec2f size) { return AddPlate(group->Owner(), "Child", {}, size); }

    // Left edge, lower edge, width and height of each child, from the lower left corner of the group.
    std::vector<std::vector<float>> Places() const
    {
        std::vector<std::vector<float>> places;
        const Rect& area = group->Owner().Get<Rect>();
        // Corners are compared in world space, so the result depends neither on a child's pivot
        // nor on what its local position is measured from.
        const Vec3f origin = group->Owner().World().Point({area.LowerLeft().x, area.LowerLeft().y, 0});
        for (const auto& child : group->Owner().Children())
        {
            const Rect& rect = child->Get<Rect>();
            const Vec3f low = child->World().Point({rect.LowerLeft().x, rect.LowerLeft().y, 0}) - origin;
            places.push_back({low.x, low.y, rect.Width(), rect.Height()});
        }
        return places;
    }

    LayoutGroup* group;
};

TEST_F(Layouts, PutActiveChildrenInARowOrColumn)
{
    Add({100, 50}).Get<Rect>().Pivot = {0, 0};
    Object& hidden = Add({100, 70});
    Add({200, 100});
    hidden.SetActive(false);
    // In the order left, right, top, bottom. The first child's lower edge is at 600 - 30 - 50 =
    // 520, the next one's at 520 - 5 - 100 = 415; the hidden child takes neither room nor spacing.
    group->Padding = {10, 20, 30, 40};
    group->Spacing = 5;
    stage.Step(Frame);
    EXPECT_THAT(Places()[0], ElementsAre(10, 520, 100, 50));
    EXPECT_THAT(Places()[2], ElementsAre(10, 415, 200, 100));

    hidden.Destroy();
    group->Direction = Direction::Horizontal;
    // Negative spacing overlaps the children: 100 - 30 + 200 = 270 wide, ending at 400 - 20 = 380,
    // hence the left edges 110 and 180.
    group->Spacing = -30;
    group->Alignment = {1, 0};
    LayOutNow(group->Owner());
    EXPECT_THAT(Places(), ElementsAre(ElementsAre(110, 40, 100, 50), ElementsAre(180, 40, 200, 100)));
}

TEST_F(Layouts, ShareTheRoom)
{
    Add({100, 50}).Add<LayoutElement>().Flexible = 0;
    auto& wide = Add({100, 50}).Add<LayoutElement>();
    wide.Flexible = 3;
    wide.MinimalSize = {-1, 100};
    Add({100, 50});
    Add({100, 50}).Add<LayoutElement>().IsIgnored = true;
    // The minimum of 100 is taken from the 600 first, and the other 500 are shared 3 to 1: 100 +
    // 375 = 475 and 125. The child with no flexibility and no minimum shrinks to 0.
    group->StretchesAcross = group->StretchesAlong = true;
    for (int frame = 0; frame < 2; ++frame) // and stay as they are
    {
        stage.Step(Frame);
        const auto places = Places();
        EXPECT_THAT(places[0], ElementsAre(0, 600, 400, 0));
        EXPECT_THAT(places[1], ElementsAre(0, 125, 400, 475));
        EXPECT_THAT(places[2], ElementsAre(0, 0, 400, 125));
        EXPECT_EQ(places[3][2], 100);
    }
}

// A panel with a text that wraps and a row of buttons, before it is shown.
TEST_F(Layouts, GrowAroundWordsAndInnerGroups)
{
    const auto typeface = ContentFolder() / "fonts/round.ttf";
    stage.DefaultFont = std::make_shared<Font>(std::vector{typeface}, nullptr);
    Object& words = Add({400, 10});
    words.Add<LayoutElement>().FitsText = true;
    Text& text = words.Add<Text>();
    text.Content = "Enough words for a second line";
    Object& row = Add({10, 10});
    auto& inner = row.Add<LayoutGroup>();
    inner.Direction = Direction::Horizontal;
    inner.FitsWidth = inner.FitsHeight = true;
    inner.Spacing = 10;
    AddPlate(row, "Button", {}, {100, 80});
    Object& second = AddPlate(row, "Button", {}, {100, 60});
    group->FitsHeight = true;
    group->Owner().SetActive(false);

    // Starting at the innermost button has to lay out the outer group too, though the panel is
    // inactive.
    LayOutNow(second);
    const float line = text.PreferredSize().y;
    EXPECT_EQ(group->Owner().Get<Rect>().Size(), (Vec2f{400, 2 * line + 80}));
    EXPECT_THAT(Places(), ElementsAre(ElementsAre(0, 80, 400, 2 * line), ElementsAre(0, 0, 210, 80)));
    // Counted from the row's upper left corner: 100 + 10 + 50 to the right, and 40 down, the
    // middle of the 80 high row.
    EXPECT_EQ(second.LocalPosition, (Vec3f{160, -40, 0}));

    text.Content = "One line";
    LayOutNow(group->Owner());
    EXPECT_EQ(group->Owner().Get<Rect>().Height(), line + 80);
}

TEST_F(Layouts, LeaveChildrenAloneWhileSwitchedOff)
{
    Object& child = Add({100, 50});
    group->SetEnabled(false);
    child.LocalPosition = {7, 7, 0};
    stage.Step(Frame);
    LayOutNow(child);
    EXPECT_EQ(child.LocalPosition, (Vec3f{7, 7, 0}));
    // Switching the group on is enough for the next frame to arrange the child again.
    group->SetEnabled(true);
    stage.Step(Frame);
    EXPECT_EQ(child.LocalPosition, (Vec3f{50, -25, 0}));
}

} // namespace Engine
