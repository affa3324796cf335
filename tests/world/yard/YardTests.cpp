#include "engine/stage/BoxCollider.h"
#include "engine/stage/GoldenPicture.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/window/Window.h"
#include "people/pets/PetView.h"
#include "world/yard/AmbientMotion.h"
#include "world/yard/MetaAmbienceHandler.h"
#include "world/yard/YardStage.h"

#include <gmock/gmock.h>

#include <cmath>
#include <functional>
#include <set>
#include <string>

namespace Vorsk::World
{

using Shared::Online::PetType;

namespace
{

// The yard with the player's cat.
class Yard : public testing::Test, protected YardStage
{
protected:
    Yard() { Pets.Init(*Players.Player.pet); }

    Engine::Object& Place(std::int64_t userId)
    {
        return *Pets.SetUpCollectedPet(KnownPlayers::Profile(userId));
    }
    bool HasFlowers(std::size_t place) const { return Geometry.Places[place]->Flowers->IsActive(); }
    Engine::Vec2f OnScreen(Engine::Vec3f world) const
    {
        return Root.GetInTree<Engine::Camera>().ToScreen(world);
    }

    WorldGeometryContainer& Geometry = Root.Get<WorldGeometryContainer>();
    HomeSequenceHandler& Scenes = Root.Get<HomeSequenceHandler>();
    HomeView& Pets = Services.Get<HomeView>();
};

} // namespace

TEST_F(Yard, LooksAsItShould)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const Engine::Window window{{.Size = {270, 480}, .FramesPerSecond = 0, .WaitsForScreen = false}};
    Engine::Renderer renderer;
    const auto expect = [&](const std::string& picture)
    {
        Wait(0.1f);
        Engine::ExpectGolden(*renderer.Screenshot(Stage), "tests/world/yard/golden/yard-" + picture + ".png");
    };
    Geometry.HousePlaceholder->SetActive(false);
    for (int guest = 0; guest < 9; ++guest)
        Place(10 + guest).Get<Shared::PetAnimator>().SetPose(Shared::PetAnimationTrigger::Idle);
    Pets.GetPlayerPetView()->Get<Shared::PetAnimator>().SetPose(Shared::PetAnimationTrigger::Idle);
    const auto expectOnAllScreens = [&](const std::string& picture)
    {
        for (const auto& [name, size] : {std::pair{"short", Engine::Vec2f{540, 960}},
                                         {"long", Engine::Vec2f{540, 1170}},
                                         {"tablet", Engine::Vec2f{720, 960}}})
        {
            Stage.Screen.Size = Stage.Screen.SafeMax = size;
            Stage.Screen.Resized.Raise();
            expect(picture + name);
        }
    };
    expectOnAllScreens("");
    Pets.ToggleEnvironment(HomeScreenEnvironmentTypes::EndOfContent);
    expect("show");
    Pets.ToggleEnvironment(HomeScreenEnvironmentTypes::Default);
    Pets.SetNurtureMode();
    expectOnAllScreens("feeding-");
}

TEST_F(Yard, HasTheBowlInItsPlaceAtOnce)
{
    Pets.SetNurtureMode();
    const Engine::Object& bowl = Root.GetInTree<AboveLowerEdge>().Owner();
    const float height = bowl.WorldPosition().y;
    Stage.Screen.Resized.Raise();
    EXPECT_FLOAT_EQ(bowl.WorldPosition().y, height);
}

TEST_F(Yard, GivesEachGuestTheFirstFreePlace)
{
    for (const std::int64_t user : {10, 11, 12})
        Place(user);
    EXPECT_FALSE(HasFlowers(1));
    auto leaves = Pets.NonPlayerPetLeaveAnimation(11, PetType::Cat, false);
    Wait(6);
    EXPECT_TRUE(leaves.IsDone());
    EXPECT_EQ(Pets.GetPetView(11), nullptr);
    EXPECT_TRUE(HasFlowers(1));

    Engine::Object& next = Place(13);
    EXPECT_EQ(next.Parent(), Geometry.PetAttachmentPoints[1].Get());
    EXPECT_EQ(next.Get<Shared::PetView>().Animator->Figure->SortingOrder, HomeView::DefaultSortOrder + 1);
    EXPECT_FALSE(HasFlowers(1));
    EXPECT_TRUE(HasFlowers(3));
}

TEST_F(Yard, HasRoomForTenGuestsAndOnePetOfThePlayers)
{
    EXPECT_EQ(Pets.SetUpCollectedPet(Players.Player), nullptr) << "the player's own pet is no guest";
    EXPECT_EQ(Pets.SetUpCollectedPet({.id = 20}), nullptr) << "there is no pet to show";
    for (std::int64_t user = 10; user < 20; ++user)
        Place(user);
    EXPECT_EQ(Pets.SetUpCollectedPet(KnownPlayers::Profile(20)), nullptr);
    EXPECT_EQ(Root.AllInTree<Shared::PetView>(Engine::Inactive::Skip).size(), 11);

    Pets.ResetAllPets();
    EXPECT_EQ(Pets.SetUpCollectedPet(KnownPlayers::Profile(20)), nullptr)
        << "hidden guests keep their places";
    EXPECT_FALSE(Pets.GetPetView(10)->IsActive());
}

TEST_F(Yard, LetsATouchHitThePetInFront)
{
    for (std::int64_t user = 10; user < 20; ++user)
        Place(user);
    Stage.Step({});
    const auto& touch = Stage.Root().GetInTree<Engine::EventSystem>();
    const auto all = Root.AllInTree<Shared::PetView>(Engine::Inactive::Skip);
    for (const Shared::PetView* pet : all)
    {
        const auto& body = pet->Owner().Get<Engine::BoxCollider>();
        const Engine::Vec3f chest = pet->Owner().World().Point({body.Center.x, body.Center.y, 0});
        // Of all whose body is here, the one that is drawn last.
        const Shared::PetView* inFront = nullptr;
        for (const Shared::PetView* other : all)
            if (other->Owner().Get<Engine::BoxCollider>().Contains({chest.x, chest.y}) &&
                (!inFront || other->Animator->Figure->SortingOrder > inFront->Animator->Figure->SortingOrder))
                inFront = other;
        EXPECT_EQ(touch.HitAt(OnScreen(chest)), &inFront->Owner()) << pet->Owner().Parent()->Name;
    }
}

// A pet of scale 1 runs 3.11 units in a second at the animation's own speed.
TEST_F(Yard, LetsNoRunningFootSlide)
{
    for (const Engine::Vec2f screen : {Engine::Vec2f{1080, 2340}, {1440, 1080}})
    {
        Stage.Screen.Size = Stage.Screen.SafeMax = screen;
        Stage.Screen.Resized.Raise();
        const auto runIn = Pets.SetUpPetRunIn(KnownPlayers::Profile(30));
        const float start = runIn.Pet->WorldPosition().x;
        EXPECT_LT(start * 100, -Engine::Canvas::FromScreen(Stage.Screen, screen).x / 2)
            << "it comes from outside";
        const auto run = Pets.RunTo(*runIn.Pet, runIn.Place->WorldPosition().x, 1);
        Wait(0.1f);
        const float before = runIn.Pet->WorldPosition().x;
        Wait(0.5f);
        const float pace = (runIn.Pet->WorldPosition().x - before) / (32 * 0.016f);
        const float scale = runIn.Pet->World().Scale().x;
        EXPECT_NEAR(runIn.Pet->Get<Shared::PetAnimator>().Figure->TimeScale, pace / scale / 3.11f, 0.01f);
        EXPECT_GT(runIn.Pet->World().X.x, 0) << "it looks where it runs";
        Wait(0.5f);
        EXPECT_NEAR(runIn.Pet->WorldPosition().x, runIn.Place->WorldPosition().x, 0.001f);
        Pets.TriggerPetRunOut(30);
        Wait(0.5f);
        EXPECT_LT(runIn.Pet->World().X.x, 0);
        Wait(2);
        EXPECT_FALSE(runIn.Pet->IsActive());
    }
}

TEST_F(Yard, UnpacksTheHouseOfTheTeam)
{
    Geometry.Cat.Root->SetActive(false);
    for (const auto& [type, team, other] : {std::tuple(PetType::Dog, &Geometry.Dog, &Geometry.Cat),
                                            {PetType::Cat, &Geometry.Cat, &Geometry.Dog}})
    {
        Geometry.HousePlaceholder->SetActive(true);
        const auto unpacks = Scenes.PlayPetHouseUnlocked({.name = "Rex", .type = type});
        Wait(2);
        EXPECT_TRUE(team->House->IsActive());
        EXPECT_EQ((type == PetType::Cat ? Scenes._catBannerName : Scenes._dogBannerName)->Content, "Rex");
        EXPECT_FALSE(other->Root->IsActive());
        EXPECT_FALSE(unpacks.IsDone());
        Wait(3.7f);
        EXPECT_TRUE(unpacks.IsDone());
        EXPECT_FALSE(Geometry.HousePlaceholder->IsActive());
        EXPECT_NEAR(team->Pet->LocalPosition.x, 0, 0.001f);
        team->Root->SetActive(false);
    }
    EXPECT_THAT(Audio.Played, testing::Contains(Audio::AudioEvents::PetSelectedHomeDog));
}

TEST_F(Yard, PutsALuredPetBackToItsPlaceWhenItReturns)
{
    for (const auto& [type, team] : {std::pair(PetType::Cat, &Geometry.Cat), {PetType::Dog, &Geometry.Dog}})
    {
        team->Root->SetActive(true);
        const auto lured = Scenes.PlayerPetLured(type);
        Wait(3.3f);
        EXPECT_GT(team->Pet->LocalPosition.x, 3);
        Wait(1.3f);
        EXPECT_TRUE(lured.IsDone());
        EXPECT_FALSE(team->Pet->IsActive());
        EXPECT_NEAR(team->Pet->LocalPosition.x, 0, 0.001f);
    }
}

TEST_F(Yard, SaysWhatIsMissingOnThePoster)
{
    std::string log;
    Scenes.SetupCallbacks({.ToggleUI = [&](bool toggle) { log += toggle ? "show " : "hide "; },
                           .ToggleAvatarToaster = [&](const Shared::Online::UserProfile& target, bool toggle)
                           { log += *target.name + (toggle ? " on " : " off "); }});
    const auto shows = Scenes.PlayMissingPosterSequence(KnownPlayers::Profile(40));
    Wait(2.3f);
    EXPECT_TRUE(shows.IsDone());
    EXPECT_EQ(log, "hide Player 40 on Player 40 off ");
    EXPECT_EQ(Scenes._posterName->Content, "Pet 40");
    EXPECT_TRUE(Scenes._posterDog->Owner().IsActive());
    EXPECT_FALSE(Scenes._posterCat->Owner().IsActive());
    const auto hides = Scenes.HideMissingPosterSequence();
    Wait(2);
    EXPECT_TRUE(hides.IsDone());
    EXPECT_FALSE(Scenes._missingPoster->IsActive());
    EXPECT_TRUE(log.ends_with("show "));
}

TEST_F(Yard, CarriesOffAPetInTheShow)
{
    Engine::Object& pet = Place(50);
    const auto leaves = Pets.NonPlayerPetLeaveAnimation(50, PetType::Dog, true);
    Wait(1);
    EXPECT_TRUE(pet.IsActive());
    EXPECT_NE(Root.FindInTree<Shared::AvatarView>(), nullptr);
    Wait(2.1f);
    EXPECT_TRUE(leaves.IsDone());
    EXPECT_FALSE(pet.IsActive());
    EXPECT_EQ(Root.FindInTree<Shared::AvatarView>(), nullptr);
}

TEST_F(Yard, MovesOnlyWhatIsThere)
{
    std::set<std::string> sounds;
    const std::function<void(const std::vector<Engine::TimelineTrack>&)> collect =
        [&](const std::vector<Engine::TimelineTrack>& tracks)
    {
        for (const Engine::TimelineTrack& track : tracks)
        {
            collect(track.Tracks);
            if (track.Kind == Engine::TrackKind::Sound)
                for (const Engine::TimelinePart& part : track.Parts)
                    sounds.insert(part.Name);
        }
    };
    const auto check = [&](Engine::TimelinePlayer& player, const Engine::Asset<Engine::Timeline>& timeline)
    {
        player.Timeline = timeline;
        EXPECT_EQ(player.Mistakes(), "");
        collect(timeline->Tracks);
    };
    for (const auto& timeline : Scenes._timelines)
        check(*Scenes.homeTimelineDirector, timeline);
    Engine::Object& intro = Stage.Instantiate(Assets.Get<Engine::Template>("home/Intro"), Stage.Root());
    check(intro.Get<Engine::TimelinePlayer>(), intro.Get<Engine::TimelinePlayer>().Timeline);
    EXPECT_GT(sounds.size(), 8);
}

TEST_F(Yard, StaysClearOfTheButtonsOnShortScreens)
{
    Engine::Object& world = *Root.FindPath("World");
    const auto riseAt = [&](Engine::Vec2f size)
    {
        Stage.Screen.Size = size;
        Stage.Screen.Resized.Raise();
        return world.LocalPosition.y;
    };
    EXPECT_FLOAT_EQ(riseAt({1080, 1920}), 1.1f);
    EXPECT_FLOAT_EQ(riseAt({1536, 2048}), 1.1f);
    EXPECT_NEAR(riseAt({540, 1170}), 0, 0.001f);
    EXPECT_FLOAT_EQ(riseAt({1080, 2640}), 0);
}

TEST_F(Yard, HasCloudsThatComeAgainAndEyesThatBlink)
{
    auto& cloud = Root.GetInTree<CloudMovement>();
    Stage.Step({});
    cloud.Owner().SetWorldPosition({cloud.endPositionX - 0.01f, 7, 0});
    Wait(0.5f);
    EXPECT_NEAR(cloud.Owner().WorldPosition().x, cloud.resetPositionX, 0.1f);
    Stage.Clock.TimeScale = 0;
    const float place = cloud.Owner().WorldPosition().x;
    Wait(1);
    EXPECT_EQ(cloud.Owner().WorldPosition().x, place);
    Stage.Clock.TimeScale = 1;

    const auto& blink = Geometry.Cat.House->Get<EyeAnimationRandomOffset>();
    int blinks = 0;
    float last = 1;
    for (int frame = 0; frame < 60 * 60; ++frame)
    {
        Stage.Step(std::chrono::milliseconds(16));
        const float open = blink.eyes.front()->LocalScale.y;
        EXPECT_EQ(open, blink.eyes.back()->LocalScale.y) << "it doesn't wink";
        blinks += open < 0.5f && last >= 0.5f ? 1 : 0;
        last = open;
    }
    EXPECT_GT(blinks, 57 / 7);
    EXPECT_LT(blinks, 57 / 2);
}

} // namespace Vorsk::World
