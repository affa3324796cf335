#include "events/nurture/NurtureBowlView.h"
#include "world/plugins/FeedingPlayer.h"
#include "world/yard/HomeView.h"

#include <gtest/gtest.h>

namespace Vorsk::World
{

using Shared::Online::EventId;
using Shared::Online::PetType;

TEST(Feeding, GivesAPetAPortionWithEveryWinAndThenAPlace)
{
    FeedingPlayer player;
    const Shared::Online::UserProfile owner = player.Owner(PetType::Cat);
    const auto eaten = [&] { return player.Yard().CollectedPets().SavedPets.front().EatenFoodAmount; };
    const auto isAtBowl = [&] { return player.Get<Shared::NurtureBowlView>().Guest().Owner().IsActive(); };
    const auto isInYard = [&] { return player.Get<HomeView>().GetPetView(owner.id) != nullptr; };

    player.Win(owner, 3);
    EXPECT_FALSE(isAtBowl()) << "it has yet to come";
    player.Watch();
    for (int portion = 0; portion < 3; ++portion)
    {
        EXPECT_EQ(eaten(), portion);
        EXPECT_TRUE(isAtBowl());
        EXPECT_FALSE(isInYard());
        player.Win();
        EXPECT_TRUE(isAtBowl()) << "it waits for what was won";
        player.Watch();
    }
    EXPECT_EQ(eaten(), 3);
    EXPECT_FALSE(isAtBowl());
    EXPECT_TRUE(isInYard());
    EXPECT_EQ(player.Game.Get<Shared::WorldEventManager>().FindParticipation(EventId::Nurture)->NumCollected,
              300);

    player.Win();
    EXPECT_TRUE(isInYard()) << "it was there before";
    player.Watch();
    EXPECT_EQ(eaten(), 3);
    EXPECT_FALSE(isAtBowl());
}

TEST(Feeding, ShowsWhoEatsAfterALostLevel)
{
    FeedingPlayer player;
    player.FillYard(1, 1);
    player.Yard().TrySavePet(player.Owner(PetType::Cat), 2);
    player.ComeHome({.Empty = false, .SaveLureTarget = player.Owner(PetType::Cat)});
    EXPECT_TRUE(player.Get<Shared::NurtureBowlView>().Guest().Owner().IsActive());
    player.Watch();
    EXPECT_EQ(player.Yard().GetEatingPet()->EatenFoodAmount, 0);
    EXPECT_EQ(player.Get<HomeView>().CollectedPetsByUserId().size(), 2u);
}

TEST(Feeding, BeginsWithTheRescueOfThePlayersOwnPet)
{
    FeedingPlayer player(5);
    auto& profiles = player.Game.Get<Shared::IUserProfileManager>();
    player.Yard().SetPetLured(player.Owner(PetType::Dog));
    player.Win(profiles.PlayerUserProfile());
    Engine::Object& pet = *player.Get<HomeView>().GetPlayerPetView();
    EXPECT_FALSE(pet.IsActive());
    player.Watch();
    EXPECT_FALSE(pet.IsActive());
    EXPECT_TRUE(player.Get<Shared::NurtureBowlView>().Guest().Owner().IsActive());

    player.Game.Get<Shared::ILevelProgressionManager>().SetCurrentLevel(6);
    player.Win();
    player.Watch();
    EXPECT_TRUE(player.Get<HomeView>().GetPlayerPetView()->IsActive());
    EXPECT_FALSE(player.Yard().IsPlayerPetLured());
}

// As after a level about nobody's pet.
TEST(Feeding, ExplainsItselfWithoutAPetToo)
{
    FeedingPlayer player(5);
    player.Win();
    player.Watch();
    EXPECT_TRUE(player.Get<HomeView>().GetPlayerPetView()->IsActive());
    EXPECT_FALSE(player.Get<Shared::NurtureBowlView>().Guest().Owner().IsActive());
}

} // namespace Vorsk::World
