/*
 * Checks a toast that tells who lured the player's pet: a tap opens its text, a tap on the open
 * text leads to the profile of who did it, and later it closes by itself. The fixture sets it up
 * for player 2, and the test takes it through these states in one sequence, where each step needs
 * the one before.
 */
#include "people/KnownPlayers.h"
#include "people/avatars/AvatarFactory.h"
#include "people/avatars/Registration.h"
#include "people/social/GroltToasterView.h"
#include "people/social/Registration.h"
#include "ui/KitTest.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UISpriteLookup.h"

#include <gtest/gtest.h>

namespace Vorsk::Shared
{

class GroltToaster : public KitTest
{
protected:
    GroltToaster()
    {
        AddAvatars(Components);
        AddSocial(Components);
        Sprites =
            Engine::ReadRecordFile<UISpriteLookup>(Engine::ContentFolder(), "lookups/UISprites.json", Assets);
        Provide(
            [this](Engine::ContainerBuilder& builder)
            {
                builder.Instance(Random).As<Core::RandomSource>();
                builder.Instance(Players).As<IUserProfileManager>();
                builder.Instance(Words);
                builder.Instance(Sprites);
                InstallAvatars(builder, Engine::ContentFolder());
            });
        Toaster = &Make("friends/LureToaster", AddCanvas()).Get<GroltToasterView>();
        Toaster->Setup(KnownPlayers::Profile(2));
    }

    Core::MersenneTwisterRandom Random{1};
    KnownPlayers Players;
    LocalizationUtil Words{Texts, Stage.Clock};
    UISpriteLookup Sprites;
    GroltToasterView* Toaster;
    int Cards = 0;
    Engine::Connection Clicked;
};

TEST_F(GroltToaster, SaysWhoItWasAndThenLeadsThereOnce)
{
    // Player 2 counts 1 and anyone else 100, so a total of 1 proves both the right profile and a
    // single call.
    Clicked = Toaster->OnProfileClicked.Connect([this](const Online::UserProfile& by)
                                                { Cards += by.id == 2 ? 1 : 100; });
    const auto shown = Toaster->Show(true);
    Wait(1);
    EXPECT_TRUE(shown.IsDone());
    EXPECT_EQ(Toaster->groltText->Content, "Player 2 lured Pet 1");
    EXPECT_EQ(Toaster->petIcon->Picture, Sprites.teamDogRed);
    Toaster->DisableInput = true;
    Tap(*Toaster->buttonView);
    EXPECT_FALSE(Toaster->groltText->Owner().IsActive());
    Toaster->DisableInput = false;

    // Changed after Setup and Show, so the new name appears only if the text is put together on
    // opening.
    Players.Player.pet->name = "Tom";
    Tap(*Toaster->buttonView);
    EXPECT_EQ(Toaster->groltText->Content, "Player 2 lured Tom") << "it has a new name";
    // Falls into the opening, and must neither lead to the profile nor close the text.
    Tap(*Toaster->buttonView);
    Wait(0.6f);
    EXPECT_TRUE(Toaster->groltText->Owner().IsActive());
    EXPECT_EQ(Cards, 0) << "it is still opening";
    Tap(*Toaster->buttonView);
    Tap(*Toaster->buttonView);
    EXPECT_EQ(Cards, 1);
    Wait(4.5f);
    EXPECT_FALSE(Toaster->groltText->Owner().IsActive());

    Tap(*Toaster->buttonView);
    Wait(1);
    // Hidden while open, so the next Show has to start closed again.
    Toaster->Hide();
    const auto again = Toaster->Show(false);
    EXPECT_FALSE(Toaster->groltText->Owner().IsActive());
}

} // namespace Vorsk::Shared
