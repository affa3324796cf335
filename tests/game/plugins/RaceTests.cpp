#include "app/EventPlayer.h"
#include "core/KeyValueStore.h"
#include "economy/LevelStakes.h"
#include "game/plugins/InGameSocialBoosterSave.h"
#include "game/session/OutOfMovesView.h"
#include "levels/GameLostFlag.h"

#include <chrono>
#include <vector>

namespace Vorsk::Game
{

using namespace Shared;
using namespace std::chrono_literals;

// A player who has won two levels of a hurdle race and runs out of moves in the third.
class RaceInLevel : public EventPlayer
{
protected:
    RaceInLevel()
        : EventPlayer("tests/game/plugins/golden")
    {
        Join(Online::PluginId::AGILITY_RACE, "hurdles");
    }

    void Join(Online::PluginId race, const std::string& id)
    {
        Offer(race, {.eventId = id, .eventInstanceId = "group", .numberOfLevels = 5});
        const std::int64_t player = Game.Get<IUserProfileManager>().LocalUserId();
        Stored<std::vector<Online::WorldEventInstanceEntry>>().push_back(
            {.eventId = id,
             .eventInstanceId = "group",
             .endsAt = (Game.Clock.UtcNow() + 48h).UnixMilliseconds(),
             .items = {{.userId = Stranger, .score = 4, .active = true},
                       {.userId = player, .score = 2, .active = true}}});
    }

    void LoseLevel()
    {
        OpenLevel(Level);
        RunOutOfMoves();
    }
    void RunOutOfMoves()
    {
        Board().Simulation().Moves().SetAmount(1);
        Move();
        ASSERT_TRUE(WaitForView<OutOfMovesView>());
        const auto& offer = InLevel<OutOfMovesView>();
        while (View<PlayPopupView>().HasBottomAttachment(Online::EventId::AgilityRace) &&
               offer.Owner().Get<Shared::Popup>().IsShown())
            Tap(*offer.EndButton);
    }

    void Save()
    {
        Game.Get<IMutableStorage<std::vector<Online::WorldEventInstanceEntry>>>().Save();
        Game.Get<IMutableStorage<std::vector<OnlineEventInfo>>>().Save();
    }

    bool IsOutOfTheRace() { return EventManagerUtil::GetGameLostFlag(Game.Get<Core::IKeyValueStore>()); }
};

TEST_F(RaceInLevel, IsSavedByABooster)
{
    Own(Consumable::SocialBooster1, 2);
    LoseLevel();
    EXPECT_EQ(Owned(Consumable::SocialBooster1), 1);
    EXPECT_FALSE(IsOutOfTheRace()) << "who closes the game now has paid already";
    auto& save = InLevel<InGameSocialBoosterSave>();
    ASSERT_TRUE(save.Owner().IsActive());
    Game.Step(80);
    Look("race-saved");
    EXPECT_EQ(save.boosterAmount->Content, "1");
    ASSERT_TRUE(Game.StepUntil([this] { return View<PlayPopupView>().IsShown(); }));
    EXPECT_FALSE(save.Owner().IsActive());
    Game.Step(60);
    Look("race-retry");
    Tap(*View<PlayPopupView>().closeButton);
    ASSERT_TRUE(Game.StepUntilHome());
    EXPECT_FALSE(View<PlayPopupView>().HasBottomAttachment(Online::EventId::AgilityRace));
}

TEST_F(RaceInLevel, IsSavedFasterForWhoHasSeenItBefore)
{
    Own(Consumable::SocialBooster1, 1);
    LoseLevel();
    int touches = 0;
    for (; !View<PlayPopupView>().IsShown() && touches < 100; ++touches)
        Game.Touch({270, 60}, {270, 60});
    EXPECT_LT(touches, 50);
    EXPECT_FALSE(InLevel<InGameSocialBoosterSave>().Owner().IsActive());
    Game.Step(60);
    Look("race-retry");
}

TEST_F(RaceInLevel, IsLostWithoutOne)
{
    Own(Consumable::SocialBooster1, 0);
    LoseLevel();
    EXPECT_TRUE(Game.StepUntilIn("World"));
    EXPECT_FALSE(View<PlayPopupView>().IsShown());
}

TEST_F(RaceInLevel, CostsNothingMoreWhenItHasEndedMeanwhile)
{
    Own(Consumable::SocialBooster1, 2);
    OpenLevel(Level);
    Game.Clock.Advance(49h);
    RunOutOfMoves();
    ASSERT_TRUE(Game.StepUntil([this] { return View<PlayPopupView>().IsShown(); }));
    EXPECT_EQ(Owned(Consumable::SocialBooster1), 2);
}

TEST_F(RaceInLevel, GoesOnForWhoClosesTheGameBeforeTheLevelIsShown)
{
    Save();
    ComeHomeAt(Level);
    OpenPlayPopup();
    Game.Tap(*View<PlayPopupView>().playButtonView);
    ASSERT_TRUE(Game.StepUntil([this] { return IsOutOfTheRace(); }));
    ASSERT_FALSE(Stored<LevelStakes>().IsLevelShown);
    Game.Restart();
    ASSERT_TRUE(Game.StepUntilHome());
    EXPECT_TRUE(Stored<std::vector<Online::WorldEventInstanceEntry>>().at(0).items[1].active);
}

TEST_F(RaceInLevel, IsOverForWhoClosesTheGameUnlessItIsALongRun)
{
    Join(Online::PluginId::ENDURANCE_RACE, "run");
    Save();
    OpenLevel(Level);
    Game.Kill();
    ASSERT_TRUE(Game.StepUntilHome());
    const auto& races = Stored<std::vector<Online::WorldEventInstanceEntry>>();
    ASSERT_EQ(races.size(), 2u);
    EXPECT_FALSE(races[0].items[1].active);
    EXPECT_TRUE(races[1].items[1].active);
}

} // namespace Vorsk::Game
