/*
 * Opens the social screen of a whole game in an offscreen window and checks what its slots and
 * tabs show. The fixture prepares the player, loads the world and navigates there; the tests then
 * set slots or switch tabs directly, step the game, and read fields or compare screenshots. Views
 * and controllers come from the services of the scene that is loaded now, managers and storage
 * from the game itself.
 */
#include "app/PlayedGame.h"
#include "engine/stage/GoldenPicture.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/window/Window.h"
#include "people/SaveLureManager.h"
#include "people/cards/RivalsBait.h"
#include "people/pets/OwnPet.h"
#include "people/social/SocialContactView.h"
#include "people/social/SocialGiftRewardOverlayView.h"
#include "people/social/SocialScreenView.h"
#include "ui/screen/ExtensionMethods.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/WorldScene.h"
#include "world/screens/MetaNavigationController.h"
#include "world/social/SocialScreenController.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <string>

namespace Vorsk::World
{

using namespace Shared;
using namespace std::chrono_literals;
using Online::PetType;

// The page of somebody who plays for the cats, without a server.
class SocialSlots : public testing::Test
{
protected:
    // The pet and the level are set before the world loads, so the scene starts with them.
    // Navigation waits until no input lock is left. The checks are EXPECT because a fatal gtest
    // assertion returns from its function, which a constructor doesn't allow.
    SocialSlots()
    {
        Game.GivePet();
        Game.Get<ILevelProgressionManager>().SetCurrentLevel(20);
        Game.Get<Engine::TaskScope>().Start(Game.Root->Scenes().LoadWorldAsync(nullptr));
        EXPECT_TRUE(Game.StepUntilIn("World"));
        EXPECT_TRUE(Game.StepUntil([&] { return !Get<WorldInputToggler>().IsAnythingLocked(); }));
        Game.Get<Engine::TaskScope>().Start(Get<MetaNavigationController>().NavigateTo(MetaScreenId::Social));
        Game.Step(60);
    }

    template <class T>
    T& Get()
    {
        // The cast to a reference throws when another kind of scene is loaded. After a change of
        // scene, ask again instead of keeping the old reference.
        return dynamic_cast<WorldScene&>(*Game.Root->Scenes().Scene()).Services().Get<T>();
    }

    Online::UserProfile Player(const std::string& name, PetType team, std::chrono::hours away)
    {
        // The length of the name serves as id and as hair, so "Ann" gets 3 and "Bertram" 7. Names
        // of equal length would be the same person to the game. The time away is taken off the
        // game's own clock in milliseconds.
        return {.id = std::int64_t(name.size()),
                .name = name,
                .country = "FR",
                .avatar =
                    Online::PlayerAvatar{.headId = 5, .skinToneId = 3, .hairId = std::int64_t(name.size())},
                .pet = Online::PlayerPet{.name = "Rex", .type = team, .colorId = 3},
                .level = 31,
                .lastSeen = Game.Clock.UtcNow().UnixMilliseconds() - std::chrono::milliseconds(away).count()};
    }

    // Fields are built in the order of their declaration, so the variable is set before the window
    // below it opens. The final 0 keeps a value that the environment already has.
    const int Offscreen = setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Engine::Window Window{{.Size = {270, 480}, .FramesPerSecond = 0, .WaitsForScreen = false}};
    Engine::Renderer Renderer;
    PlayedGame Game;
};

TEST_F(SocialSlots, ShowNothingOfThePlayerBefore)
{
    const SocialContactView& page = Get<SocialContactView>();
    SocialScreenSlotView& slot = page.FriendSlot(0);
    // Gives the picture of the whole stage as PNG bytes, so two looks are equal only if no pixel
    // differs. The slot is unlocked at once, without its animation.
    const auto look = [&](const Online::UserProfile& player)
    {
        slot.SetContact(PetType::Cat, player, player.level);
        slot.ToggleUnlocked();
        return Renderer.Screenshot(Game.Root->Stage())->ToPng();
    };
    const Online::UserProfile invited = Player("Bertram", PetType::Cat, 0h);
    // The first picture is the measure. Ann's must differ from it, which proves that the
    // comparison notices a face; then the slot goes through the pending state and must give the
    // first picture again.
    const std::string expected = look(invited);
    EXPECT_FALSE(look(Player("Ann", PetType::Cat, 0h)) == expected);
    slot.TogglePending(invited);
    EXPECT_TRUE(look(invited) == expected) << "his face behind the curtain was another one";

    // Loads the slot with things to forget: a face, a name, a flame and the inactive look. The
    // label shows the level passed as the third argument, 12, and not the 31 in the profile.
    slot.SetContact(PetType::Cat, Player("Ann", PetType::Dog, 0h), 12);
    slot.ToggleUnlocked();
    slot.ToggleBurn();
    slot.SetInactiveAppearance();
    EXPECT_EQ(slot.levelLabel->Content, "12");

    // This profile has no name, country or avatar, so anything of Ann that still shows was left
    // over. The name falls back to "Player" and the flag to that of "ZZ".
    slot.SetContact(PetType::Cat, {.id = 9, .level = 4, .lastSeen = Game.Clock.UtcNow().UnixMilliseconds()},
                    4);
    EXPECT_EQ(slot.playerName->Content, "Player");
    EXPECT_EQ(slot.flagImage->Picture, GetFlagSprite(Game.Get<Engine::Assets>(), "ZZ"));
    EXPECT_FALSE(slot.burnFx->IsActiveSelf());
    EXPECT_FALSE(slot.bgImageInactive->Owner().IsActiveSelf());
    // The slot has held several contacts by now. Avatars that were added without removing the one
    // before would raise this count.
    EXPECT_EQ(slot.avatarContainer->Children().size(), 1u);
    slot.TogglePending({.id = 9});
    EXPECT_FALSE(slot.pendingAvatarContainer->Avatar()->Owner().IsActive());
}

TEST_F(SocialSlots, LetNobodyInWhoIsNoFriendAnyMore)
{
    const SocialContactView& page = Get<SocialContactView>();
    SocialScreenSlotView& slot = page.FriendSlot(0);
    const Online::UserProfile player = Player("Ann", PetType::Cat, 0h);
    for (const bool isAskedAgain : {false, true})
    {
        slot.SetContact(PetType::Cat, player, player.level);
        // The unlocking is interrupted after 10 frames, by an empty slot in the first round and by
        // a pending request in the second. The 90 frames after that give an animation that wasn't
        // stopped the time to finish and let the friend in after all.
        slot.Start(slot.UnlockAnimated());
        Game.Step(10);
        if (isAskedAgain)
            slot.TogglePending(player);
        else
            slot.ToggleEmptySlot();
        Game.Step(90);
        EXPECT_FALSE(slot.HasActiveFriend());
        EXPECT_EQ(slot.emptySlotRect->Owner().IsActiveSelf(), !isAskedAgain);
    }
}

// Whom the game has made up isn't listed among those who lured it.
TEST_F(SocialSlots, SayWhereThePetIs)
{
    const auto isPetShownOn = [this](SocialTab tab)
    {
        Get<SocialScreenController>().ShowTab(tab);
        Game.Step(2);
        // Inactive objects are skipped, so finding one OwnPet means that the tab before has put
        // its own away. The OwnPet may be active while neither its cat nor its dog is, which is
        // how a lured pet looks.
        const auto pets = Get<Engine::Object>().AllInTree<OwnPet>(Engine::Inactive::Skip);
        EXPECT_EQ(pets.size(), 1u);
        return std::ranges::any_of(pets, [](const OwnPet* pet)
                                   { return pet->Cat->Owner().IsActive() || pet->Dog->Owner().IsActive(); });
    };
    // Asks both tabs, which must agree, and reads the sentence while Revenge is open.
    const auto read = [&](bool isHome)
    {
        EXPECT_EQ(isPetShownOn(SocialTab::Requests), isHome);
        EXPECT_EQ(isPetShownOn(SocialTab::Revenge), isHome);
        return Get<SocialContactView>().noCatchersText->Owner().Get<Engine::Text>().Content;
    };
    EXPECT_EQ(read(true), "Tom is safe at home.");
    Game.Get<SaveLureManager>().SetPetLured(
        Game.Get<IUserProfileManager>().GetPlayerNemesisProfile(PetType::Cat));
    EXPECT_EQ(read(false), "A “Save” level brings Tom home.");
    // The overlay has an OwnPet of its own, which must follow the lure too. It is closed again
    // before read counts the active ones.
    Engine::Object& gift = Get<SocialScreenView>().giftOverlay->Owner();
    gift.SetActive(true);
    EXPECT_FALSE(gift.GetInTree<OwnPet>().Cat->Owner().IsActive());
    gift.SetActive(false);
    Game.Get<SaveLureManager>().SavePlayerPet();
    EXPECT_EQ(read(true), "Tom is safe at home.");
}

TEST_F(SocialSlots, OfferFishToTheCatsOfRivals)
{
    // With a dog the player's rivals are the cats, so the bait has to change as well. The social
    // screen is opened anew after coming home.
    Game.Get<Engine::TaskScope>().Start(
        Game.Get<IUserProfileManager>().SavePet({.name = "Rex", .type = PetType::Dog}));
    ASSERT_TRUE(Game.ComeHome());
    Game.Get<Engine::TaskScope>().Start(Get<MetaNavigationController>().NavigateTo(MetaScreenId::Social));
    Game.Step(60);
    Get<SocialScreenController>().ShowTab(SocialTab::Revenge);
    Game.Step(2);
    const auto baits = Get<Engine::Object>().AllInTree<RivalsBait>(Engine::Inactive::Skip);
    // Without this check the loop below would pass on an empty list.
    EXPECT_GT(baits.size(), 1u) << "on the tab and in free windows";
    for (const RivalsBait* bait : baits)
        EXPECT_EQ(bait->Owner().Get<Engine::Image>().Picture,
                  Game.Get<UISpriteLookup>().RequestPetBaitIcon(PetType::Cat));
}

TEST_F(SocialSlots, LookLikeWhatTheyAre)
{
    SocialContactView& page = Get<SocialContactView>();
    // Fills twelve places, then gives places 3 to 10 a state of their own; 0, 1, 2 and 11 stay as
    // the loop leaves them. Names of 6 to 17 letters give twelve different ids.
    for (int place = 0; place < 12; ++place)
    {
        // Place 2 was last seen 744 hours ago and the others 720, so a single day separates the
        // one that is away from the rest.
        const bool isAway = place == 2;
        page.SetSlotData(place, PetType::Cat,
                         Player("Friend" + std::string(std::size_t(place), 'i'),
                                place % 2 == 0 ? PetType::Cat : PetType::Dog, isAway ? 24h * 31 : 24h * 30),
                         7 + place);
    }
    page.FriendSlot(3).SetContact(PetType::Cat, {.id = 9, .name = "Nobody"}, 4);
    page.FriendSlot(4).ToggleExtraLife(true, false);
    page.FriendSlot(5).ToggleExtraLife(true, true);
    page.FriendSlot(6).ToggleGiftReceived(true);
    page.FriendSlot(7).ToggleSentState(true, 3h);
    page.SetPendingSlotData(8, Player("Asked", PetType::Dog, 0h));
    page.ToggleSlotAvailable(9, true);
    page.ToggleSlotAvailable(10, false);
    Game.Step(120);
    Engine::ExpectGolden(*Renderer.Screenshot(Game.Root->Stage()), "tests/world/social/golden/slots.png");
}

} // namespace Vorsk::World
