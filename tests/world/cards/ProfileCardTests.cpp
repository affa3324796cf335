/*
 * Opens the profile cards of made-up players in a running game and checks their texts, buttons and
 * pictures while the statistics come late or not at all. The fixture puts a slow request sender
 * behind the statistics manager before the world loads. A neighbour's level, face and pet follow
 * from his id, so a test can work out what the card must show. Frame counts matter: what has
 * arrived after a step depends on the delay set in the server.
 */
#include "online/IRPCHandler.h"
#include "people/IFriendManager.h"
#include "people/SaveLureManager.h"
#include "people/UserProfileManager.h"
#include "people/UserStatsManager.h"
#include "people/avatars/editor/AvatarEditorView.h"
#include "people/cards/PlayerProfileView.h"
#include "people/pets/OwnPet.h"
#include "people/pets/creator/PetCreatorView.h"
#include "ui/popups/Popup.h"
#include "ui/popups/StatusPopupView.h"
#include "world/cards/SocialProfileController.h"
#include "world/screens/MetaTopAreaView.h"
#include "world/screens/PagesOfHome.h"
#include "world/screens/WorldUIController.h"

#include <random>

namespace Vorsk::World
{

namespace
{

using Online::PetType;
using Online::UserProfile;

// Says of player 12 that he has won 12 levels at the first try: late, or never.
class SlowServer final : public Online::IRequestSender
{
public:
    explicit SlowServer(Engine::FrameClock& clock)
        : _clock(clock)
    {
    }

    // The delay is MinFrames plus a random number below MaxFrames, so MaxFrames is the width of
    // the spread and not an upper bound: 100 and 1 give exactly 100 frames. It must stay above 0,
    // being the divisor of a remainder.
    int MinFrames = 0;
    int MaxFrames = 1;

private:
    Engine::Task<Online::Result<std::string>> SendTextAsync(std::string_view method,
                                                            std::string request) override
    {
        if (method != "UserStatisticsService.LoadUserStats")
            co_return Online::Result<std::string>::Error("Not today");
        const auto id = Engine::FromJson<Online::PlayerId>(request).id;
        co_await _clock.FramesAsync(MinFrames + int(_random() % unsigned(MaxFrames)));
        // The failure comes after the wait, so the card has to cope with late errors as well as
        // with late answers.
        if (id % 3 == 0)
            co_return Online::Result<std::string>::Error("The connection broke");
        co_return Online::Result<std::string>::Success(
            Engine::ToJson(Online::UserStats{{{Online::Statistic::FirstTry, id}}}));
    }

    Engine::FrameClock& _clock;
    std::minstd_rand _random{3};
};

// At home, where the statistics of others come from the slow server.
class ProfileCards : public PagesOfHome
{
protected:
    ProfileCards()
    {
        // Has to be queued before the load, so that the world's scope is built with _calls and a
        // statistics manager that asks the slow server.
        Engine::Scope& app = Game.Root->Services();
        _installer = app.QueueInstaller(
            [this](Engine::ContainerBuilder& builder)
            {
                builder.Instance(_calls);
                builder.Single<UserStatsManager::Parties>();
                builder.Single<UserStatsManager>();
            });
        Game.Get<Engine::TaskScope>().Start(Game.Root->Scenes().LoadWorldAsync(nullptr));
        Game.Step(10);
        EXPECT_TRUE(Game.StepUntil([&] { return !Get<WorldInputToggler>().IsAnythingLocked(); }));
    }

    // Odd ones have cats, even ones dogs. Some have neither face nor pet.
    static UserProfile Neighbour(std::int64_t id)
    {
        // The level repeats the id, so a test can read from the card whose it is. Multiples of 5
        // lack a face and multiples of 7 a pet: 5 has just a pet, 7 just a face, 35 neither, and
        // 22 has head 3, hair 2 and a dog of colour 3.
        UserProfile profile{.id = id,
                            .name = "Player " + std::to_string(id),
                            .country = "FI",
                            .level = id,
                            .created = 1'700'000'000'000};
        if (id % 5 != 0)
            profile.avatar = Online::PlayerAvatar{.headId = 1 + id % 5, .hairId = id % 20};
        if (id % 7 != 0)
            profile.pet = Online::PlayerPet{.name = "Pet " + std::to_string(id),
                                            .type = id % 2 == 1 ? PetType::Cat : PetType::Dog,
                                            .colorId = 1 + id % 10};
        return profile;
    }

    const PlayerProfileView& Open(const UserProfile& profile)
    {
        // Sixty frames outlast the card's patience with a slow server, so it is open on return
        // even if the statistics are still under way.
        Get<SocialProfileController>().Show(profile);
        Game.Step(60);
        return Card();
    }
    const PlayerProfileView& Card() { return Game.Root->Stage().Root().GetInTree<PlayerProfileView>(); }
    static bool IsOffered(const ButtonView& button) { return button.Owner().IsActive(); }

private:
    SlowServer _server{Game.Root->Stage().Clock};
    Online::NotificationHandlerRegistry _notifications;
    // Built from the two members above it. Members are constructed in the order of their
    // declaration, so it has to stay below them.
    Online::IRPCHandler _calls{_server, _notifications};
    Engine::Connection _installer;

protected:
    SlowServer& Server = _server;
};

} // namespace

TEST_F(ProfileCards, ShowOnePlayerHoweverLateTheAnswersCome)
{
    std::mt19937 random{7};
    Server.MaxFrames = 12;
    auto& cards = Get<SocialProfileController>();
    for (std::int64_t id = 4; id <= 1'000; id += 4)
        Game.Get<IMutableStorage<Online::PlayerFriends>>().Data().list.push_back({.id = id});
    Open(Neighbour(1));
    int seen = 0;
    for (std::int64_t id = 2; id < 1'000; ++id)
    {
        cards.Show(Neighbour(id));
        if (random() % 4 == 0)
            cards.Show(Neighbour(id)); // a double tap
        // One to eight frames against delays of 0 to 11: the next player is often asked for before
        // the answer about this one has come.
        Game.Step(1 + int(random() % 8));

        const PlayerProfileView& card = Card();
        // The card may still show somebody from before. The level tells whom, and all the texts,
        // pictures and buttons must then fit that same player: a new name beside old statistics
        // fails here.
        const std::int64_t shown = std::stoll(card.level->Content);
        const UserProfile profile = Neighbour(shown);
        seen += shown == id ? 1 : 0;
        ASSERT_EQ(card.playerName->Content, *profile.name);
        ASSERT_EQ(card.petName->Content, profile.pet ? *profile.pet->name : "Room for a pet");
        ASSERT_EQ(card.noPet->IsActiveSelf(), !profile.pet);
        ASSERT_EQ(card.profilePic->Owner().IsActiveSelf(), !profile.avatar);
        // The server answers with the id itself, but with an error for multiples of 3, which the
        // card shows as 0.
        ASSERT_EQ(card.firstTry->Content, shown % 3 == 0 ? "0" : std::to_string(shown));
        ASSERT_EQ(IsOffered(*card.revengeButton), profile.pet && profile.pet->type == PetType::Dog);
        ASSERT_EQ(IsOffered(*card.removeButton), shown % 4 == 0);
        ASSERT_EQ(IsOffered(*card.addButton), shown % 4 != 0);
        ASSERT_LE(card.petContainer->Owner().Children().size(), 1);
    }
    // Of 998 players some must be seen in time and some not. Beyond these bounds early and late
    // answers would hardly have mixed, and the checks above would prove little.
    EXPECT_GT(seen, 100);
    EXPECT_LT(seen, 900);
    EXPECT_EQ(Game.Root->Stage().Root().AllInTree<PlayerProfileView>().size(), 1);
}

TEST_F(ProfileCards, DontWaitForASlowServer)
{
    Server.MinFrames = 100;
    // Open steps 60 of the 100 frames, so the card stands there with a 0. Sixty more make 120, and
    // the answer has come.
    const PlayerProfileView& card = Open(Neighbour(1));
    EXPECT_TRUE(card.Owner().IsActive());
    EXPECT_EQ(card.firstTry->Content, "0");
    Game.Step(60);
    EXPECT_EQ(card.firstTry->Content, "1");

    // Player 2 is left after 60 frames, so his answer comes about 40 frames into the time of
    // player 3, whose own request ends in an error. The 2 must not appear on a card that shows
    // somebody else by now.
    Open(Neighbour(2));
    Open(Neighbour(3)); // about whom the server knows nothing
    Game.Step(120);
    EXPECT_EQ(card.firstTry->Content, "0") << "this is what the player before has won";
}

TEST_F(ProfileCards, LetThePlayerChangeHimselfAndHisPet)
{
    // A copy and not a reference, as it must keep the old names until the end of the test.
    const UserProfile before = Game.Get<IUserProfileManager>().PlayerUserProfile();
    const auto& elsewhere =
        *Game.Root->Stage()
             .Instantiate(Game.Get<Engine::Assets>().Get<Engine::Template>("people/pets/OwnPet"),
                          Get<Engine::Object>())
             .Get<OwnPet>()
             .Cat;
    Tap(*Get<MetaTopAreaView>().Avatar);
    const PlayerProfileView& card = Card();
    ASSERT_TRUE(card.Owner().IsActive());
    EXPECT_FALSE(IsOffered(*card.addButton) || IsOffered(*card.removeButton) ||
                 IsOffered(*card.revengeButton));

    Tap(*card.petEditButton, 60);
    const auto& pets = Game.Root->Stage().Root().GetInTree<PetCreatorView>();
    ASSERT_TRUE(pets.Owner().IsActive());
    Tap(pets._colorButtons[4]->InactiveButton());
    Tap(*pets._nextButton);
    pets._nameInputField->SetContent("Miezi");
    Tap(*pets._saveButton);
    EXPECT_FALSE(pets.Owner().IsActive());
    EXPECT_EQ(card.petName->Content, "Miezi");
    EXPECT_EQ(elsewhere.ColorId, pets._colorButtons[4]->Index()) << "all its pictures follow";

    Tap(*card.avatarEditButton, 60);
    auto& editor = Game.Root->Stage().Root().GetInTree<AvatarEditorView>();
    ASSERT_TRUE(editor.Owner().IsActive());
    Tap(*editor._topBarButtons.back());
    editor._nameInputField->SetContent("Ann");
    Tap(*editor._saveButton, 120);
    EXPECT_EQ(card.playerName->Content, "Ann");
    const UserProfile& player = Game.Get<IUserProfileManager>().PlayerUserProfile();
    EXPECT_EQ(*player.name + *player.pet->name, "AnnMiezi");

    Tap(*card.closeButton);
    // The profile passed in carries the old names, but the player's own card has to show the
    // current ones.
    Open(before); // as a list does that was there before
    EXPECT_EQ(card.playerName->Content + card.petName->Content, "AnnMiezi");
    Tap(*card.closeButton);
    EXPECT_FALSE(card.Owner().IsActive());
}

TEST_F(ProfileCards, PutFourPlayersOnAListOfThree)
{
    int added = 0;
    const auto counted = Get<SocialProfileController>().OnNewRevengeTarget.Connect([&] { ++added; });
    const auto& full = *Get<WorldUIController>().slotsFullPopup;
    // These ids are even and not divisible by 7, so all four have dogs and are offered revenge.
    // Three fill the list; the fourth gets the popup, and his card stays open.
    for (const std::int64_t id : {2, 4, 6, 8})
    {
        const PlayerProfileView& card = Open(Neighbour(id));
        ASSERT_TRUE(IsOffered(*card.revengeButton));
        Tap(*card.revengeButton, 2);
        // A second, hasty tap must not add the same player again, or the count at the end would be
        // wrong.
        Game.TapInHaste(*card.revengeButton);
        Game.Step(90);
        EXPECT_EQ(card.Owner().IsActive(), id == 8);
        EXPECT_EQ(full.Owner().IsActive(), id == 8);
    }
    EXPECT_EQ(added, 3);
    EXPECT_FALSE(IsOffered(*Open(Neighbour(4)).revengeButton));
}

TEST_F(ProfileCards, OfferNoFriendshipWithWhomTheGameHasMadeUp)
{
    UserProfile player = Neighbour(1);
    EXPECT_TRUE(IsOffered(*Open(player).addButton));
    // The id is the one thing that differs from the card before, so it alone must take the button
    // away.
    player.id = UserProfileManager::OnboardingId;
    EXPECT_FALSE(IsOffered(*Open(player).addButton));
}

// Names say what their owners have typed, whatever it could mean to a computer.
TEST_F(ProfileCards, ShowNamesOfAllTheWorld)
{
    const auto expect = [this](const UserProfile& profile, const std::string& picture)
    {
        Open(profile);
        Engine::ExpectGolden(*Renderer.Screenshot(Game.Root->Stage()),
                             "tests/world/cards/golden/" + picture + ".png");
    };
    // Player 22 has a dog and 17 a cat, which gives the two teams. Player 35 has no pet at all, so
    // there is no pet name to set for him.
    UserProfile player = Neighbour(22);
    player.name = "<b>{0}</b> %s";
    player.pet->name = "小花";
    expect(player, "profile-other-team");
    player = Neighbour(17);
    player.name = "مرحبا";
    player.pet->name = "{1}</color>";
    expect(player, "profile-own-team");
    player = Neighbour(35);
    player.name = "王小明";
    expect(player, "profile-without-pet");
    expect(Game.Get<IUserProfileManager>().PlayerUserProfile(), "profile-own");
}

} // namespace Vorsk::World
