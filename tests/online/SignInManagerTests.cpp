/*
 * Signs in through the manager with a scripted platform in place of the real ones, and checks
 * which token or error comes out, that a silent platform cannot hold it up, and what it does to
 * game time and stored links. The fixture needs no server, as its environment is empty. Whatever
 * the manager takes up at its start must be set before Game.Restart.
 */
#include "online/ISignInManager.h"
#include "online/OnlineGame.h"
#include "online/ScriptedPlatform.h"

#include <gtest/gtest.h>

namespace Vorsk::Shared::Online
{

namespace
{

using namespace std::chrono_literals;
using Engine::SignInAnswer;

struct SignInManagerTest : testing::Test
{
    SignInManagerTest()
    {
        // Game has already built its services without a platform, so they are built again.
        // Platform is declared before Game because Game keeps pointers to it.
        Game.Platform = {&Platform, &Platform, &Platform};
        Game.Restart();
    }

    std::string TokenOrError(SignInSource source, SignInAnswer answer)
    {
        // A fresh Answer is completed before the sign-in begins, so nothing is left over from the
        // call before.
        Platform.Answer = {};
        Platform.Answer.Complete(std::move(answer));
        const Result<std::string> result = *Game.Finish(Game.Get<ISignInManager>().SignInAsync(source));
        return result.Value ? *result.Value : "error: " + result.ErrorMessage;
    }

    ScriptedPlatform Platform;
    OnlineGame Game{OnlineEnvironment{}};
};

TEST_F(SignInManagerTest, HandsOverThePlatformsAnswer)
{
    using enum SignInSource;
    EXPECT_EQ(TokenOrError(Google, {.Token = "g"}), "g");
    EXPECT_EQ(TokenOrError(Google, {.Error = "Cancelled"}), "error: Cancelled");
    EXPECT_EQ(TokenOrError(Apple, {.Token = "a"}), "a");
    EXPECT_EQ(TokenOrError(Apple, {.Error = "Not now"}), "error: Not now");
    EXPECT_EQ(TokenOrError(Meta, {.Token = "m"}), "m");
    // This must come right after the first Meta sign-in, as later ones add to Calls.
    EXPECT_EQ(Platform.Calls, "active public_profile");
    // For Meta the platform's own error is replaced by "Error"; Google and Apple pass theirs on.
    EXPECT_EQ(TokenOrError(Meta, {}), "error: Error");
    EXPECT_EQ(TokenOrError(Meta, {.Error = "Cancelled"}), "error: Error");
    EXPECT_EQ(TokenOrError(None, {}), "error: Error");
    EXPECT_EQ(TokenOrError(Editor, {}).size(), 36u);
    EXPECT_NE(TokenOrError(Editor, {}), TokenOrError(Editor, {}));
}

TEST_F(SignInManagerTest, EndsAlsoWhenThePlatformDoesNot)
{
    ISignInManager& manager = Game.Get<ISignInManager>();
    // Nobody completes Answer here, so only the manager's own time limit can end the call, and
    // Speed brings it closer.
    Game.Speed = 100;
    EXPECT_EQ(Game.Finish(manager.SignInAsync(SignInSource::Google))->ErrorMessage, "Error");
    Platform.CanInitialise = false;
    EXPECT_EQ(Game.Finish(manager.SignInAsync(SignInSource::Meta))->ErrorMessage, "Error");

    Game.Platform = {};
    Game.Restart();
    // The restart has ended the manager used above, so it is asked for again.
    for (const auto source : {SignInSource::Google, SignInSource::Apple, SignInSource::Meta})
        EXPECT_EQ(Game.Finish(Game.Get<ISignInManager>().SignInAsync(source))->ErrorMessage, "Error");
    EXPECT_NE(Game.LogText.find("This device offers no sign-in with \"Facebook\""), std::string::npos);
}

TEST_F(SignInManagerTest, StopsTheGameBehindThePlatformsScreen)
{
    // The result is not used: the call makes sure that the manager exists before the event is
    // raised.
    Game.Get<ISignInManager>();
    Platform.OnGameHidden.Raise(true);
    EXPECT_EQ(Game.GameTime.TimeScale, 0);
    Platform.OnGameHidden.Raise(false);
    EXPECT_EQ(Game.GameTime.TimeScale, 1);
}

TEST_F(SignInManagerTest, ForgetsALinkAndSaysSo)
{
    Game.Preferences.SetString("sign_in_data", R"({"SignedInSources":[1,3]})");
    Game.Restart();
    ISignInManager& manager = Game.Get<ISignInManager>();
    int updates = 0;
    const auto updated = manager.OnSingInDataUpdated.Connect([&] { ++updates; });
    manager.SignOut(SignInSource::Google);
    // The second sign-out finds no link to remove and still has to raise the event, hence two
    // updates. Of the stored sources 1 goes and 3 stays.
    manager.SignOut(SignInSource::Google);
    EXPECT_EQ(updates, 2);
    EXPECT_EQ(Game.Preferences.GetString("sign_in_data"), R"({"SignedInSources":[3],"HasSignedOut":true})");
}

} // namespace
} // namespace Vorsk::Shared::Online
