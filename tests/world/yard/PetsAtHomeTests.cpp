/*
 * Plays with the pets of the yard in a running game: asking whose they are, luring them away,
 * moving them in, feeding them and changing them when the profile changes. Longer scenes are tasks
 * that a test starts, steps for some frames and checks midway or at the end. OpenAt loads the
 * world again, which is also how a test lets the player leave in the middle of a scene; what Get
 * returned before belongs to the old world.
 */
#include "app/PlayedGame.h"
#include "core/storage/Storage.h"
#include "engine/stage/BoxCollider.h"
#include "events/nurture/NurtureBowlView.h"
#include "levels/ILevelProgressionManager.h"
#include "people/SaveLureManager.h"
#include "people/cards/PlayerProfileView.h"
#include "people/pets/PetView.h"
#include "world/WorldScene.h"
#include "world/screens/MetaTopAreaView.h"
#include "world/yard/HomeScreenView.h"
#include "world/yard/HomeSequenceHandler.h"
#include "world/yard/HomeView.h"
#include "world/yard/InspectPetView.h"
#include "world/yard/LuredPet.h"
#include "world/yard/NurtureVisuals.h"
#include "world/yard/OwnHouse.h"
#include "world/yard/WorldGeometryContainer.h"
#include "world/yard/YardPets.h"

#include <gtest/gtest.h>

#include <cstddef>
#include <utility>

namespace Vorsk::World
{

using Shared::Online::PetType;

// In the real game, by touch.
class PetsAtHome : public testing::Test
{
protected:
    // Level 3 is the last one here at which the pet stays at home; at 4 it is lured away.
    PetsAtHome()
    {
        Game.GivePet();
        OpenAt(3);
    }

    // The level is set before loading, so the new world starts with it. The fatal assertion leaves
    // only this method, and the caller goes on.
    void OpenAt(int level)
    {
        Game.Get<Shared::ILevelProgressionManager>().SetCurrentLevel(level);
        Game.Get<Engine::TaskScope>().Start(Game.Root->Scenes().LoadWorldAsync(nullptr));
        ASSERT_TRUE(Game.StepUntilIn("World"));
        Game.Step(120); // until all may be touched
    }
    template <class T>
    T& Get()
    {
        return dynamic_cast<WorldScene&>(*Game.Root->Scenes().Scene()).Services().Get<T>();
    }
    Shared::IUserProfileManager& Profiles() { return Game.Get<Shared::IUserProfileManager>(); }
    // Aims at the middle of the collider, carried from the pet's own space to the world and then
    // through the camera to the screen.
    Engine::Vec2f PixelOf(const Engine::Object& pet)
    {
        const auto& body = pet.Get<Engine::BoxCollider>();
        return Get<Engine::Camera>().ToScreen(pet.World().Point({body.Center.x, body.Center.y, 0}));
    }
    // Down and up at the same pixel make a touch. The place is worked out anew each time, so a pet
    // that has moved is still hit.
    void Touch(const Engine::Object& pet)
    {
        Game.Touch(PixelOf(pet), PixelOf(pet));
        Game.Step(8);
    }
    void Tap(const Engine::Component& target)
    {
        Game.Tap(target);
        Game.Step(40);
    }
    // Counts both kinds, so 1 also means that cat and dog don't stand there together.
    std::size_t OwnPets()
    {
        const auto& yard = Get<WorldGeometryContainer>();
        return std::size_t(yard.Cat.Pet->IsActive()) + std::size_t(yard.Dog.Pet->IsActive());
    }

    Shared::PlayedGame Game;
};

TEST_F(PetsAtHome, SayWhoseTheyAreAsLongAsThePlayerWantsToKnow)
{
    // The ids are chosen here so that the tag can be checked against them: -7 plays for the cats
    // like the player, -8 for the dogs.
    const auto friendly = Profiles().RandomUserProfile(PetType::Cat, -7);
    const auto other = Profiles().RandomUserProfile(PetType::Dog, -8);
    Engine::Object& cat = *Get<HomeView>().SetUpCollectedPet(friendly);
    Engine::Object& dog = *Get<HomeView>().SetUpCollectedPet(other);
    const auto& tag = Get<InspectPetView>();

    Touch(cat);
    ASSERT_TRUE(tag.Owner().IsActive());
    EXPECT_EQ(tag.CurrentUserId(), -7);
    EXPECT_EQ(tag._petNameText->Content, *friendly.pet->name);
    EXPECT_TRUE(tag._yourTeamToaster->IsActive());
    EXPECT_TRUE(cat.Get<Shared::PetView>().BluePedestal->Owner().IsActive());
    Touch(dog);
    EXPECT_EQ(tag.CurrentUserId(), -8) << "the next pet is asked at once";
    EXPECT_TRUE(tag._enemyTeamToaster->IsActive());
    Touch(dog);
    EXPECT_FALSE(tag.Owner().IsActive()) << "a second touch closes it";
    Touch(cat);
    EXPECT_TRUE(tag.Owner().IsActive());
    Game.Touch({270, 700}, {270, 700});
    Game.Step(8);
    EXPECT_FALSE(tag.Owner().IsActive()) << "a touch elsewhere closes it";
    Touch(cat);
    // The size stays the same, so fitting the screen is by itself enough to close the tag.
    Game.FitScreen(Game.ScreenSize);
    EXPECT_FALSE(tag.Owner().IsActive()) << "so does a phone that is unfolded, as its pet stands elsewhere";
    Touch(cat);
    // Pressed on the button but released in the yard. Whatever this leaves behind, the whole touch
    // after it must still close the tag.
    Game.Touch(Game.PixelOf(*tag.avatarButton), {270, 700}); // a finger that has changed its mind
    Game.Step(8);
    Game.Touch({270, 700}, {270, 700});
    Game.Step(8);
    EXPECT_FALSE(tag.Owner().IsActive()) << "and so does the next one";

    // Both the tag and the face on it lead to the same card. The casts give the two pointers one
    // type, which the list in the loop needs.
    for (const Engine::Component* way : {static_cast<Engine::Component*>(tag.tagButton.Get()),
                                         static_cast<Engine::Component*>(tag.avatarButton.Get())})
    {
        Touch(cat);
        Tap(*way);
        const auto& card = Game.Root->Stage().Root().GetInTree<Shared::PlayerProfileView>();
        ASSERT_TRUE(card.Owner().IsActive());
        EXPECT_EQ(card.playerName->Content, *friendly.name);
        Tap(*card.closeButton);
    }
}

TEST_F(PetsAtHome, AreLuredAwayOnceTheirRescueCanBeTaught)
{
    EXPECT_EQ(OwnPets(), 1);
    OpenAt(4);
    // The pet may still be there when the world opens, and has 360 frames to be taken. The second
    // loading at level 4 then shows that the lure was kept beyond the scene.
    EXPECT_TRUE(Game.StepUntil([&] { return OwnPets() == 0; }, 60 * 6));
    EXPECT_TRUE(Game.Get<Shared::SaveLureManager>().IsPlayerPetLured());
    OpenAt(4);
    EXPECT_EQ(OwnPets(), 0) << "it isn't back by itself";
}

TEST_F(PetsAtHome, CheerNoMoreOnTheirWay)
{
    auto& yard = Get<HomeView>();
    const auto bringGuest = [&](std::int64_t userId) -> Engine::Object&
    { return *yard.SetUpCollectedPet(Profiles().RandomUserProfile(PetType::Dog, userId)); };
    const auto action = [](const Engine::Object& pet)
    { return pet.Get<Shared::PetAnimator>().Figure->Current()->Name; };

    const Engine::Object& first = bringGuest(-9);
    const Engine::Object& second = bringGuest(-8);
    // The touch opens the tag of the second guest, so that its running away has a tag to close. No
    // frame is stepped before that is checked.
    Touch(second);
    Get<YardPets>().TriggerPetHappyAnimationAll(-1);
    EXPECT_EQ(action(first), "Celebrate");
    yard.TriggerPetRunOut(-8);
    EXPECT_FALSE(Get<InspectPetView>().Owner().IsActive()) << "nobody is left under the tag";
    const auto lured = Get<LuredPet>().HandlePlayerPetLured(Profiles().RandomUserProfile(PetType::Dog, -7));
    Game.Step(60);
    EXPECT_EQ(action(second), "Run");
    EXPECT_NE(action(*yard.GetPlayerPetView()), "Celebrate");
    // The first guest leaves later in its cheer than the second did. The 90 frames reach past the
    // end of the cheer, which must not replace the run with another action.
    yard.TriggerPetRunOut(-9);
    Game.Step(90);
    EXPECT_EQ(action(first), "Run") << "its cheer would have ended just now";
}

TEST_F(PetsAtHome, AreLuredNoFurtherOnceThePlayerHasLeft)
{
    bool hasEnded = false;
    // The pet is a reference and the profile is taken by value, so the coroutine keeps its own
    // profile while it waits. The captured flag lives in the lambda object, which therefore must
    // outlast the coroutine.
    const auto lureAsync = [&hasEnded](LuredPet& pet, Shared::Online::UserProfile by) -> Engine::Task<>
    {
        try
        {
            co_await pet.HandlePlayerPetLured(std::move(by));
        }
        catch (const Engine::ScopeEndedError&)
        {
            hasEnded = true;
        }
    };
    const auto lured = lureAsync(Get<LuredPet>(), Profiles().RandomUserProfile(PetType::Dog, -8));
    Game.Step(60);
    EXPECT_FALSE(lured.IsDone());
    OpenAt(3);
    EXPECT_TRUE(hasEnded);
}

TEST_F(PetsAtHome, MoveInThoughThePlayerLeavesMeanwhile)
{
    // Left after 60 frames, while the unpacking still runs. The new world must have the pet all
    // the same, so moving in can't depend on the scene being watched to its end.
    const auto unpacks = Get<OwnHouse>().UnlockHome();
    Game.Step(60);
    EXPECT_FALSE(unpacks.IsDone());
    OpenAt(3);
    EXPECT_EQ(OwnPets(), 1);
}

TEST_F(PetsAtHome, MoveInUnderABannerThatFliesAway)
{
    const auto unpacks = Get<OwnHouse>().UnlockHome();
    // The banner is the object two levels above its name. It must still be there after 240 frames
    // and gone once the unpacking is done, for which 180 more are allowed.
    const Engine::Object& banner = *Get<HomeSequenceHandler>()._catBannerName->Owner().Parent()->Parent();
    Game.Step(60 * 4);
    EXPECT_TRUE(banner.IsActive());
    EXPECT_TRUE(Game.StepUntil([&] { return unpacks.IsDone(); }, 60 * 3));
    EXPECT_FALSE(banner.IsActive());
}

TEST_F(PetsAtHome, EatUpAndRunToTheirPlaces)
{
    auto& feeding = Get<NurtureVisuals>();
    // The mode comes first, then the guest at the bowl, then the scene that plays with it.
    feeding.SetNurtureMode();
    feeding.SetNurtureBowlPet(-8, 1, 0);
    const auto seen = feeding.PlayNurture();
    Game.Step(30);
    const auto& bowl = Game.Root->Stage().Root().GetInTree<Shared::NurtureBowlView>();
    // A guest at the bowl answers a touch with the same tag as one in the yard.
    Touch(bowl.Guest().Owner());
    EXPECT_EQ(Get<InspectPetView>().CurrentUserId(), -8);

    // Stopped while the first task still plays. That one has to end as well, or whoever waits for
    // it would wait on.
    const auto eatenUp = feeding.StopNurture();
    EXPECT_TRUE(Game.StepUntil([&] { return eatenUp.IsDone(); }, 60 * 5));
    EXPECT_TRUE(seen.IsDone());
    EXPECT_FALSE(bowl.Guest().Owner().IsActive());
    // Only after the guest at the bowl is hidden does the pet run in to the yard, so it isn't seen
    // twice. Within 62 frames it must stand at the middle of its place, on a visible cushion and
    // with its animation back at about normal speed.
    const auto back = feeding.NurtureTriggerPetRunIn(-8);
    Game.Step(62);
    EXPECT_TRUE(back.IsDone());
    const Engine::Object& pet = *Get<HomeView>().GetPetView(-8);
    EXPECT_NEAR(pet.LocalPosition.x, 0, 0.001f);
    EXPECT_TRUE(Get<WorldGeometryContainer>().Places[0]->Cushion->IsActive());
    EXPECT_NEAR(pet.Get<Shared::PetAnimator>().Figure->TimeScale, 1, 0.1f);
}

TEST_F(PetsAtHome, ComeWithWhoSignsInLate)
{
    Game.Get<Engine::TaskScope>().Start(
        Profiles().SavePet({.name = "Rex", .type = PetType::Dog, .colorId = 4}));
    auto& player = Game.Get<Shared::IMutableStorage<Shared::Online::UserProfile>>();
    // The event is raised by hand with the stored data. The yard must change from cat to dog
    // without being loaded again.
    player.OnDataUpdated.Raise(player.Data()); // as the server knows it
    EXPECT_TRUE(Get<WorldGeometryContainer>().Dog.Root->IsActive());
    EXPECT_FALSE(Get<WorldGeometryContainer>().Cat.Root->IsActive());

    // A changed profile may swap the kind of pet but must not bring a lured one back, so neither
    // cat nor dog may show.
    Get<HomeView>().ShowPlayerPet(false); // it was lured away
    player.Data().pet->type = PetType::Cat;
    player.OnDataUpdated.Raise(player.Data());
    EXPECT_EQ(OwnPets(), 0);
}

TEST_F(PetsAtHome, HaveAnOwnerWhoseFaceMayComeLate)
{
    auto& player = Game.Get<Shared::IMutableStorage<Shared::Online::UserProfile>>();
    // Takes the face out of the profile and keeps it for later, so the world first loads for a
    // player without one and the frame stays empty.
    const auto face = std::exchange(player.Data().avatar, {});
    OpenAt(3);
    const Shared::AvatarContainerView& frame = *Get<MetaTopAreaView>().Avatar;
    EXPECT_FALSE(frame.Avatar());
    player.Data().avatar = face;
    // Writing the data alone tells nobody; the event does. The face must be in its frame at once,
    // without a frame stepped.
    player.OnDataUpdated.Raise(player.Data());
    EXPECT_TRUE(frame.Avatar());
}

} // namespace Vorsk::World
