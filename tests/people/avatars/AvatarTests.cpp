/*
 * Checks how an avatar's record turns into skins, vertices and colours, and how its view passes
 * from one expression to another. The choice of skins is tested on bare figures, without a stage.
 * The other tests run the real avatar content on the kit's stage, let time pass with Wait and read
 * the name of the current clip to learn what is played. Chance is scripted, so a test decides
 * beforehand which way each draw falls.
 */
#include "engine/stage/RenderQueue.h"
#include "people/avatars/AvatarAppearance.h"
#include "people/avatars/AvatarFactory.h"
#include "people/avatars/Registration.h"
#include "ui/KitTest.h"

#include <gmock/gmock.h>

#include <deque>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

namespace
{

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

// The figure has nothing but skin names, with no bones or pictures, which is enough for the tests
// of SkinsOf.
Engine::SkeletonData FigureWith(std::vector<std::string> skins)
{
    Engine::SkeletonData figure;
    for (std::string& name : skins)
        figure.Skins.push_back({.Name = std::move(name)});
    return figure;
}

// Answers these parts of 1, one after the other.
class ScriptedRandom final : public Core::RandomSource
{
public:
    // Scales a part to the whole range of 32 bits, so 0.5 becomes 2147483647. A test must put in
    // at least as many parts as will be drawn, because the front of an empty deque may not be
    // read.
    std::uint32_t NextUInt32() override
    {
        const double part = Parts.front();
        Parts.pop_front();
        return static_cast<std::uint32_t>(part * 4294967295.0);
    }

    std::deque<double> Parts;
};

class Avatars : public KitTest
{
protected:
    Avatars()
    {
        AddAvatars(Components);
        Provide(
            [this](Engine::ContainerBuilder& builder)
            {
                // Bound as an instance, so that parts which a test sets after the factory is built
                // still reach it.
                builder.Instance(random).As<Core::RandomSource>();
                InstallAvatars(builder, Engine::ContentFolder());
            });
    }

    static std::string Playing(const AvatarView& view) { return view.Figure->Current()->Name; }

    // All that is drawn, in its colours.
    std::vector<float> PictureOf(const Online::PlayerAvatar& avatar)
    {
        AvatarView& view = Factory().GetAvatarViewUI(avatar, AddCanvas());
        // Two pictures can be compared only if both show the same pose, so the clip is held at one
        // frame before anything is drawn.
        view.FreezeAtFirstFrameOfIdleAnimation();
        Wait(0.016f);
        Engine::RenderQueue queue;
        Stage.Draw(queue);
        std::vector<float> picture;
        // Positions and texture coordinates tell the shapes apart; the gradient pixels added below
        // tell the colours apart, which the vertices alone would not show.
        for (const Engine::Vertex& vertex : queue.Vertices())
            picture.insert(picture.end(), {vertex.Position.x, vertex.Position.y, vertex.Uv.x, vertex.Uv.y});
        queue.Sort();
        for (const Engine::RenderQueue::Piece& piece : queue.Pieces())
            for (const Engine::Pixel& pixel : piece.Brush.Gradient->Pixels())
                picture.insert(picture.end(), {float(pixel.r), float(pixel.g), float(pixel.b)});
        // Takes the view's parent off the stage too. Otherwise the next picture, drawn from the
        // same stage, would contain this avatar as well.
        view.Owner().Parent()->Destroy();
        return picture;
    }

    ScriptedRandom random;
    AvatarFactory& Factory() { return More->Get<AvatarFactory>(); }
};

} // namespace

TEST(AvatarLooks, DressInOrder)
{
    // The names are irregular on purpose: number 3 has a suffix, and number 7 occurs without a
    // leading zero and once more under another folder. Glasses 7 must find Glasses/Glasses_7, not
    // the one under Shades.
    const auto figure =
        FigureWith({"Hair/Hair_05", "Glasses/Glasses_3_Round", "Glasses/Glasses_7", "Shades/Glasses_07"});
    EXPECT_THAT(SkinsOf({.Head = 2, .Hair = 5, .Glasses = 7, .FacialHair = 1}, figure),
                ElementsAre("Skin_color/Head_02", "Iris/Iris_Col_01", "Hair/Hair_05", "Eyelash/Eyelash_01",
                            "Eyebrow/Eyebrow_02", "Glasses/Glasses_7", "Beard/Beard_01_Head_2",
                            "Shared/Shared"));

    struct Case
    {
        AvatarLook Look;
        std::string Skin;
    };
    // Hair 90 falls back to Hair_18, while hair 0 keeps its own name. Head gear 5 shares the skin
    // Crown_01-10, but 12 has one to itself. Beard_02 carries no head number, unlike
    // Beard_01_Head_2 above.
    for (const auto& [look, skin] :
         {Case{{.FacialHair = 2}, "Beard/Beard_02"}, Case{{.Glasses = 3}, "Glasses/Glasses_3_Round"},
          Case{{.Hair = 0}, "Hair/Hair_00"}, Case{{.Hair = 90}, "Hair/Hair_18"},
          Case{{.HeadGear = 0}, "Crown/Crown_00"}, Case{{.HeadGear = 5}, "Crown/Crown_01-10"},
          Case{{.HeadGear = 12}, "Crown/Crown_12"}})
        EXPECT_THAT(SkinsOf(look, figure), Contains(skin));
    // With this head gear no hair skin may be put on at all.
    EXPECT_THAT(SkinsOf({.HeadGear = 30}, figure), Not(Contains(testing::HasSubstr("Hair"))));
}

TEST_F(Avatars, HaveClipsForAllThatTheyExpress)
{
    const AvatarView& view = Factory().CreateAvatarViewUI(AddCanvas());
    // Exactly one match is asked for, so a clip that occurs twice fails just like one that is
    // missing.
    const auto has = [&](const std::string& clip) {
        return std::ranges::count(view.Figure->Data->Animations, clip, &Engine::SkeletonAnimation::Name) == 1;
    };
    for (const auto& [animation, name] : Engine::NamedValues<AvatarViewAnimation>)
        if (animation != AvatarViewAnimation::None)
        {
            // The enum's value is the place in the table, so the two must keep the same order; the
            // check of the loop's name below catches a shift.
            const AnimationAssets& clips = view.Animations.at(static_cast<std::size_t>(animation));
            EXPECT_EQ(clips.LoopAnimation, name);
            EXPECT_TRUE(has(clips.LoopAnimation)) << name;
            EXPECT_TRUE(!clips.HasStartStopAnimations() ||
                        (has(clips.StartAnimation) && has(clips.StopAnimation)))
                << name;
        }
}

TEST_F(Avatars, DrawARecordOfZeros)
{
    EXPECT_EQ(PictureOf({}), PictureOf({.headId = 1,
                                        .skinToneId = 1,
                                        .hairColorId = 1,
                                        .eyeColorId = 1,
                                        .accessoryId = -1,
                                        .facialHairColorId = 1}));
    // Shows that PictureOf does notice a change of colour, without which the equality above would
    // prove little.
    EXPECT_NE(PictureOf({}), PictureOf({.skinToneId = 2}));
    // From a later version of the game, or from nobody who means well.
    EXPECT_NO_THROW(PictureOf(
        {INT64_MAX, INT64_MIN, INT64_MAX, INT64_MIN, INT64_MAX, INT64_MIN, INT64_MAX, INT64_MIN, INT64_MIN}));
}

TEST_F(Avatars, ReturnToWhatTheyDidBefore)
{
    AvatarView& view = Factory().CreateAvatarViewUI(AddCanvas());
    EXPECT_EQ(Playing(view), "Idle1");
    view.Start(view.PlayAnimationAsync(AvatarViewAnimation::Sad1, true, false));
    // An expression with a start clip plays that first and goes over to its loop within the second
    // that follows.
    EXPECT_EQ(Playing(view), "Sad1Start");
    Wait(1);
    EXPECT_EQ(Playing(view), "Sad1");
    view.Start(view.PlayAnimationAsync(AvatarViewAnimation::Waving, false, true));
    Wait(1);
    EXPECT_EQ(Playing(view), "Waving");
    // Waving is still playing here. When the thumb is done, the view goes back past it to Sad1,
    // the last expression that was meant to stay.
    view.Start(view.PlayAnimationAsync(AvatarViewAnimation::ThumbsUp, false, true));
    Wait(4);
    EXPECT_EQ(Playing(view), "Sad1") << "what was to be seen once doesn't come back";
}

TEST_F(Avatars, DropWhatAnotherExpressionReplaces)
{
    AvatarView& view = Factory().CreateAvatarViewUI(AddCanvas());
    bool wentOn = false;
    // The lambda has a name because its coroutine reaches the captures through it, also after it
    // has been suspended.
    const auto wave = [&]() -> Engine::Task<>
    {
        co_await view.PlayAnimationAsync(AvatarViewAnimation::Waving, false, true);
        wentOn = true;
    };
    view.Start(wave());
    Wait(0.5f);
    view.Start(view.PlayAnimationAsync(AvatarViewAnimation::Angry2, true, false));
    Wait(4.5f);
    EXPECT_EQ(Playing(view), "Angry2");
    // The replaced task is dropped at its co_await and not resumed, so nothing that follows it
    // runs.
    EXPECT_FALSE(wentOn);
}

TEST_F(Avatars, TakeTheirChances)
{
    using enum AvatarViewAnimation;
    AvatarView& view = Factory().CreateAvatarViewUI(AddCanvas());
    // Each animation gets a draw of its own, in order: 0.6 misses the 0.5 of Happy2, then 0.3 is
    // within the 0.4 of Smirk. Sad1 isn't reached, so two parts are enough.
    random.Parts = {0.6, 0.3};
    view.Start(view.PlayAnimationWithChanceAsync({Happy2, Smirk, Sad1}, true, false, {0.5f, 0.4f, 1}));
    EXPECT_EQ(Playing(view), "SmirkStart");
    // 0.9 is beyond the chance of 0.8, so Cursing doesn't start and what was playing goes on.
    random.Parts = {0.9};
    view.Start(view.PlayAnimationWithChanceAsync(Cursing, true, false, 0.8f));
    EXPECT_EQ(Playing(view), "SmirkStart");
    // There must be a chance for each animation. The error stays in the task instead of being
    // thrown at the caller.
    EXPECT_TRUE(view.PlayAnimationWithChanceAsync(std::vector{Happy2}, true, false, {}).HasFailed());
}

TEST_F(Avatars, StandStillWhenFrozen)
{
    AvatarView& view = Factory().GetAvatarViewUI(std::nullopt, AddCanvas());
    view.FreezeAtFirstFrameOfIdleAnimation();
    Wait(1);
    // A whole second has passed, yet the clip's time hasn't moved.
    EXPECT_FLOAT_EQ(view.Figure->Current()->Time, 0.01f);
    view.Start(view.PlayAnimationAsync(AvatarViewAnimation::Happy2, true, false)); // nobody has no face
    EXPECT_EQ(Playing(view), "Idle1");
}

} // namespace Vorsk::Shared
