/*
 * Steps the home screen by exact numbers of frames and checks what its announcements show in
 * between. One test follows a gift banner from start to end, one reads the texts of the tutorial
 * panel, and one moves the end-of-content bar from level to level. The frame counts add up within
 * a test, so changing one step shifts the later checks.
 */
#include "PagesOfHome.h"
#include "core/storage/Storage.h"
#include "events/OnlineEventRecords.h"
#include "people/cards/MetaSwipe.h"
#include "ui/tutorial/TutorialPanelView.h"
#include "world/screens/EndOfContentBarView.h"
#include "world/screens/MetaTextTutorialPop.h"

namespace Vorsk::World
{

class Banners : public PagesOfHome
{
};

TEST_F(Banners, LetAGiftBeginWhileItIsAnnounced)
{
    auto& banner = Game.Root->Stage()
                       .Instantiate(Game.Get<Engine::Assets>().Get<Engine::Template>("home/GiftBanner"),
                                    Get<MetaScreensView>().Owner())
                       .Get<MetaSwipe>();
    int begun = 0;
    const Engine::Task<> sweep = banner.PlaySocialBooster2([&] { begun = 1; });
    // The callback must come between frames 58 and 63, while the banner is still sweeping. By
    // frame 111 (58 + 5 + 48) the sweep is over and the banner hidden.
    Game.Step(58);
    EXPECT_TRUE(banner.Owner().IsActive());
    EXPECT_EQ(begun, 0);
    Game.Step(5);
    EXPECT_EQ(begun, 1);
    Game.Step(48);
    EXPECT_TRUE(sweep.IsDone());
    EXPECT_FALSE(banner.Owner().IsActive());
}

TEST_F(Banners, SpeakOfThePlayersPetAndItsRival)
{
    auto& lessons = Get<MetaTextTutorialPop>();
    const std::string rival =
        *Game.Get<IUserProfileManager>().GetPlayerNemesisProfile(Online::PetType::Cat).name;
    TutorialPanelView& panel = lessons.ShowTextTutorial(MetaTutorialTextKey::EnemyTeamGroltPet);
    EXPECT_TRUE(panel.Owner().IsActive());
    EXPECT_EQ(panel.text->Content, "Play to save Tom from " + rival + ".");
    // The same panel is used again, so the reference from the first call shows the new text too.
    lessons.ShowTextTutorial(MetaTutorialTextKey::YouGroltOtherTeamPet);
    EXPECT_EQ(panel.text->Content, "Tom the cat lured the pet of " + rival + ".");
    lessons.CloseTutorialTextPop();
    EXPECT_FALSE(panel.Owner().IsActive());
}

TEST_F(Banners, WalkThroughTheShowToThePet)
{
    auto& bar = Get<EndOfContentBarView>();
    const Engine::Task<> shown = bar.Show(false);
    // Compares positions exactly, so it holds only once the bar has fully arrived, not on the way.
    const auto isAt = [&](std::size_t place)
    { return bar.bar->LocalPosition == bar.endPositions[place]->LocalPosition; };
    // The player has joined it.
    Game.Get<IMutableStorage<std::vector<OnlineEventInfo>>>().Data() = {
        {.eventId = "show", .eventIdType = Online::PluginId::END_OF_CONTENT}};
    // The same id ties this entry to the event above.
    Game.Get<IMutableStorage<std::vector<Online::WorldEventInstanceEntry>>>().Data() = {{.eventId = "show"}};
    auto& progression = Game.Get<ILevelProgressionManager>();
    progression.SetEndOfContentCurrentLevel(5);
    bar.UpdateBar(true);
    // At level 5 the bar stops at place 1 by frame 59 and reaches place 2 by frame 139.
    Game.Step(59);
    EXPECT_TRUE(isAt(1));
    Game.Step(80);
    EXPECT_TRUE(isAt(2));

    const PlayButtonView& play = Get<PlayButtonView>();
    progression.SetEndOfContentCurrentLevel(6);
    bar.UpdateBar(true);
    Game.Step(105);
    // The play button must wait for the bar: its burst is not yet set after 105 frames, but is
    // after 110, with the bar back at place 0.
    EXPECT_NE(play.animator->Default, play.bounceBurstClip);
    Game.Step(5);
    EXPECT_EQ(play.animator->Default, play.bounceBurstClip);
    EXPECT_TRUE(isAt(0));
    // No frame is stepped afterwards, so this update must leave the bar in place at once.
    bar.UpdateBar(false);
    EXPECT_TRUE(isAt(0));
}

} // namespace Vorsk::World
