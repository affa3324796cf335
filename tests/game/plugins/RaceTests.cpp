#include "app/PlayerInLevel.h"
#include "app/ScreenShapes.h"
#include "core/KeyValueStore.h"
#include "events/OnlineEventRecords.h"
#include "game/plugins/InGameSocialBoosterSave.h"
#include "game/session/OutOfMovesView.h"
#include "levels/GameLostFlag.h"

#include <chrono>
#include <vector>

namespace Vorsk::Game
{

using namespace Shared;
using namespace std::chrono_literals;
using Online::PluginId;

// A player who has won two levels of a hurdle race and runs out of moves in the third.
class RaceInLevel : public PlayerInLevel
{
protected:
    void LoseLevel()
    {
        const Engine::DateTime now = Game.Clock.UtcNow();
        Stored<Online::PluginClientState>().state[PluginId::AGILITY_RACE] = {.id = "race"};
        Stored<std::vector<OnlineEventInfo>>() = {{.eventId = "race",
                                                   .eventInstanceId = "group",
                                                   .eventIdType = PluginId::AGILITY_RACE,
                                                   .startTime = now - 1h,
                                                   .eventEndTime = now + 48h,
                                                   .isActive = true,
                                                   .numberOfLevels = 5}};
        const Online::UserProfile other = Game.Get<IUserProfileManager>().RandomUserProfile(
            Online::PetType::Dog, IUserProfileManager::FreshId);
        Stored<std::vector<Online::WorldEventInstanceEntry>>() = {
            {.eventId = "race",
             .eventInstanceId = "group",
             .endsAt = (now + 48h).UnixMilliseconds(),
             .items = {
                 {.userId = other.id, .score = 4, .active = true},
                 {.userId = Game.Get<IUserProfileManager>().LocalUserId(), .score = 2, .active = true}}}};
        OpenLevel(Level);
        Board().Simulation().Moves().SetAmount(1);
        Move();
        ASSERT_TRUE(WaitForView<OutOfMovesView>());
        const auto& offer = InLevel<OutOfMovesView>();
        while (View<PlayPopupView>().HasBottomAttachment(Online::EventId::AgilityRace) &&
               offer.Owner().IsActive())
            Tap(*offer.EndButton);
    }

    template <class T>
    T& Stored()
    {
        return Game.Get<IMutableStorage<T>>().Data();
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
    Game.Step(120);
    ScreenShapes().Expect(Game, "tests/game/plugins/golden/race-saved.png");
    EXPECT_EQ(save.boosterAmount->Content, "1");
    ASSERT_TRUE(Game.StepUntil([this] { return View<PlayPopupView>().IsShown(); }));
    EXPECT_FALSE(save.Owner().IsActive());
    Game.Step(60);
    ScreenShapes().Expect(Game, "tests/game/plugins/golden/race-retry.png");
    Tap(*View<PlayPopupView>().closeButton);
    ASSERT_TRUE(Game.StepUntilHome());
    EXPECT_FALSE(View<PlayPopupView>().HasBottomAttachment(Online::EventId::AgilityRace));
}

TEST_F(RaceInLevel, IsLostWithoutOne)
{
    Own(Consumable::SocialBooster1, 0);
    LoseLevel();
    EXPECT_TRUE(Game.StepUntilIn("World"));
    EXPECT_FALSE(View<PlayPopupView>().IsShown());
}

} // namespace Vorsk::Game
