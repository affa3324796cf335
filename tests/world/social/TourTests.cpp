#include "app/EventPlayer.h"
#include "events/races/EnduranceLeaderboardView.h"
#include "online/SocialRecords.h"
#include "people/PlayerTutorialData.h"
#include "people/SaveLureData.h"
#include "people/social/SocialContactView.h"
#include "world/plugins/EventIconController.h"
#include "world/screens/NavBarView.h"

#include <chrono>
#include <cstdint>
#include <cstdlib>
#include <utility>
#include <vector>

namespace Vorsk::World
{

using namespace Shared;
using namespace std::chrono_literals;

// What the game is like, in the five screens at the top of the README: those of a player with friends, guests
// in the yard and a race.
class Tour : public EventPlayer
{
protected:
    Tour()
        : EventPlayer("tests/world/social/golden")
    {
        auto& friends = Game.Get<IMutableStorage<Online::PlayerFriends>>();
        for (int number = 0; number < 12; ++number)
            friends.Data().list.push_back({.id = Neighbour(number)});
        friends.Save();
        auto& lessons = Game.Get<IMutableStorage<PlayerTutorialData>>();
        lessons.Data() = {.hasSeenSocialGiftTutorial = true, .hasSeenNeighbor1Tutorial = true};
        lessons.Save();
        Game.Restart();
        EXPECT_TRUE(Game.StepUntilHome());
        Own(Consumable::Coin, 4350);
        JoinRace();
    }

    // Made up, with a cat or a dog. No two of the first twelve have the same name.
    static std::int64_t Neighbour(int number)
    {
        return -1000 * (195 + number) - (number % 2 == 0 ? 100 : 200);
    }

    void JoinRace()
    {
        Offer(Online::PluginId::ENDURANCE_RACE,
              {.eventId = "run", .eventInstanceId = "group", .numberOfLevels = 12});
        Online::WorldEventInstanceEntry race{.eventId = "run",
                                             .eventInstanceId = "group",
                                             .endsAt = (Game.Clock.UtcNow() + 40h).UnixMilliseconds()};
        for (int place = 0; place < 9; ++place)
            race.items.push_back({.userId = Neighbour(place), .score = 10 - place, .active = true});
        race.items[1].userId = Game.Get<IUserProfileManager>().LocalUserId();
        Stored<std::vector<Online::WorldEventInstanceEntry>>().push_back(std::move(race));
    }
    void InviteGuests()
    {
        auto& yard = Stored<SaveLureData>();
        for (const int cat : {12, 14, 16, 18, 20})
            yard.SavedPets.push_back({.UserId = Neighbour(cat)});
        for (const int dog : {13, 15})
            yard.LuredPets.push_back({.UserId = Neighbour(dog)});
        yard.SavedPets.back().StartFoodAmount = 3; // at the bowl
    }

    // Sends a rocket up the column of this cell, and watches it for so long.
    void FireAt(Switcher::GridCoordinate cell, int frames)
    {
        Tap(*InLevel<Game::GameScreenView>().bottomBarView->boosters[2]->button);
        Game.Step(30);
        Game.TouchBoard({cell});
        Game.Step(frames);
    }

    void Photograph()
    {
        const Engine::Texture screen = Engine::Shrink(TakePicture({1080, 2340}));
        Engine::Paste(screen, _screens, _left);
        _left += screen.Width() + Gap;
    }
    void Publish() const
    {
        if (std::getenv("SWITCHER_NEW_PICTURES"))
            Engine::WriteFileSafely("tests/world/social/golden/tour.png", _screens.ToPng());
    }

private:
    static constexpr int Gap = 12;

    Engine::Texture _screens{5 * 270 + 4 * Gap, 585};
    int _left = 0;
};

TEST_F(Tour, ShowsTheGame)
{
    ComeHomeAt(117);
    InviteGuests();
    ASSERT_TRUE(Game.ComeHome());
    CloseOffers();
    Photograph();

    OpenLevel(117); // a heart by the sea
    FireAt({4, 3}, 53);
    Photograph();

    OpenLevel(120); // about a pet
    FireAt({1, 3}, 65);
    Photograph();

    ASSERT_TRUE(Game.ComeHome());
    const auto& tabs = Game.Home().Services.Get<NavBarView>();
    Tap(*tabs.GetButtonIconRect(MetaScreenId::Social).Owner().Parent()->Find<ButtonView>());
    Game.Step(400); // until they have all come to their windows
    EXPECT_TRUE(Game.Home().Services.Get<SocialContactView>().FriendSlot(11).HasActiveFriend());
    Photograph();

    ASSERT_TRUE(Game.ComeHome());
    const auto& icons = Game.Home().Services.Get<EventIconController>();
    Tap(*icons.GetEventIconView(FeatureId::EnduranceRaceEvent)->iconButton);
    Game.Step(240); // until the pets have run in
    EXPECT_TRUE(InLevel<EnduranceLeaderboardView>().Owner().IsActive());
    Photograph();
    Publish();
}

} // namespace Vorsk::World
