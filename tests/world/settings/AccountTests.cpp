/*
 * Plays a player's move between two accounts on one phone against a scripted server: signing in,
 * choosing whose progress to go on with, and coming home with it. The fixture fills both accounts
 * with different values, and Now() gathers what the game holds into one comparable record. The
 * usual path is SignIn, Choose and ComeHomeAnew, which waits for the start scene and then for
 * home. Other tests disturb that path with server faults, lost answers, kills and random taps, and
 * expect the game to end up in one account or the other.
 */
#include "LongRun.h"
#include "app/PlayerAtHome.h"
#include "app/ServerSettings.h"
#include "core/storage/Storage.h"
#include "economy/shop/ShopController.h"
#include "economy/store/OvrinIAPManager.h"
#include "engine/base/Json.h"
#include "events/WorldMissionManager.h"
#include "online/IInboxManager.h"
#include "online/ISignInManager.h"
#include "online/ISignInService.h"
#include "people/SaveLureData.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/popups/ErrorPopupView.h"
#include "world/screens/HomeSettingsButtonView.h"
#include "world/settings/ChooseProgressView.h"
#include "world/settings/SaveProgressPopupView.h"
#include "world/settings/SettingsPopupView.h"
#include "world/settings/SignInStatusPopupView.h"

#include <gtest/gtest.h>

#include <array>
#include <cstdint>
#include <random>
#include <string>
#include <vector>

namespace Vorsk::World
{

using namespace Shared;
using Online::SignInSource;
using Tests::Fault;
using Tests::GameServer;

namespace
{

// What belongs to an account, as the player sees it.
struct Progress
{
    std::int64_t User = 0;
    std::int32_t Level = 0;
    std::int32_t Streak = 0;
    std::int32_t Coins = 0;
    std::string Pet;
    std::size_t PetsInYard = 0;
    // The whole mission data as JSON, so that a change in any field that is written there makes
    // two records differ.
    std::string Missions;
    std::vector<std::int64_t> FriendRequests;

    // Compares every field, User included, so records of two accounts are never equal even if all
    // else agrees.
    bool operator==(const Progress&) const = default;
};

// Ann's phone, and the game that she has begun on another one and saved with Google.
class Accounts : protected WithServer, public PlayerAtHome
{
protected:
    // The other account is written straight to the server, this one mostly through the running
    // game. Each value differs between the two (level 50 and 60, streak 3 and 1, coins 1234 and
    // 777, a friend request from 70 and from 71), so a value that leaks from one into the other
    // shows up in Now().
    Accounts()
        : PlayerAtHome(Settings())
    {
        Server.Link(Here, "META", "here");
        Server.Write(There, "/progression/currentLevel", "60");
        Server.Write(There, "/progression/levelStreak", "1");
        Server.Write(There, "/wallet/items/4", "777");
        Server.Write(There, "/profile/name", R"("Ann")");
        Server.Write(There, "/profile/avatar", R"({"headId":1})");
        Server.Write(There, "/profile/pet", R"({"name":"Rex","type":200})");
        Server.PutIntoInbox(There, 101, R"({"fromUserId":71,"operation":1,"fromCode":false})");
        Server.Link(There, "GOOGLE", "there");

        ComeHomeAt(50);
        Game.Get<ILevelProgressionManager>().SetLevelStreak(3);
        Own(Consumable::Coin, 1234);
        Server.PutIntoInbox(Here, 101, R"({"fromUserId":70,"operation":1,"fromCode":false})");
        auto& yard = Game.Get<IMutableStorage<SaveLureData>>();
        yard.Data().SavedPets.assign(2, {.UserId = -5});
        yard.Save();
        auto& missions = Game.Get<IMutableStorage<WorldMissionParticipation>>();
        missions.Data().weeklyCollected = 7;
        missions.Data().missionData.at(0).isClaimed = true;
        missions.Save();
        // The request arrives through the connection some frames later. Without this wait a record
        // taken at the start of a test could lack it and would not match the one taken after
        // coming back.
        EXPECT_TRUE(Game.StepUntil([this] { return Now().FriendRequests.size() == 1; }));
    }

    RootSettings Settings() const
    {
        RootSettings settings = SettingsFor(Server);
        settings.Online.StorePackageId = ""; // as the game's scripted store names its prices
        return settings;
    }

    // Reads what the game itself holds, not what the server has stored. The pet stays an empty
    // string both when there is no pet and when it has no name.
    Progress Now()
    {
        Progress now{.User = Game.Get<Online::ISignInService>().UserId(),
                     .Level = Game.Get<ILevelProgressionManager>().CurrentLevel(),
                     .Streak = Game.Get<ILevelProgressionManager>().LevelStreak(),
                     .Coins = Owned(Consumable::Coin),
                     .PetsInYard = Game.Get<IMutableStorage<SaveLureData>>().Data().SavedPets.size(),
                     .Missions =
                         Engine::ToJson(Game.Get<IMutableStorage<WorldMissionParticipation>>().Data())};
        if (const auto& pet = Game.Get<IUserProfileManager>().PlayerUserProfile().pet)
            now.Pet = pet->name.value_or("");
        for (const auto& [id, request] :
             Game.Get<Online::IInboxManager>().Messages<Online::FriendRequestMessage>())
            now.FriendRequests.push_back(request.fromUserId);
        return now;
    }

    // Finds a view only while it is active and gives null otherwise, so the same call serves to
    // wait for a window and to check that it has gone.
    template <class View>
    View* Shown()
    {
        return Game.Root->Stage().Root().FindInTree<View>(Engine::Inactive::Skip);
    }

    void OpenAccounts()
    {
        Tap(*Game.Home().Services.Get<HomeSettingsButtonView>().buttonView);
        Game.Step(60);
        Tap(*Shown<SettingsPopupView>()->saveProgressButton);
        Game.Step(60);
    }
    // Taps without stepping further, so that the caller decides what happens in the frames after
    // it. A source without a button is passed over silently.
    void TapSource(SignInSource source)
    {
        for (const auto& container : Shown<SaveProgressPopupView>()->buttons)
            if (container.source == source)
                Game.Tap(*container.button);
    }
    // Whoever the platform knows by this token.
    void SignIn(SignInSource source, const std::string& token)
    {
        // A new answer takes the place of the one from an earlier sign-in. It is completed before
        // the button is tapped, so the platform answers at once; a test that wants it late
        // completes it by itself.
        Game.SignIn.Answer = {};
        Game.SignIn.Answer.Complete(Engine::SignInAnswer{.Token = token});
        OpenAccounts();
        TapSource(source);
    }
    // True keeps the progress on this phone, false takes the one that the sign-in found. The last
    // tap steps no frames, so a test can stop the game or count frames right after the choice. A
    // failed ASSERT_TRUE leaves only this helper, not the test that called it.
    void Choose(bool isHere)
    {
        ASSERT_TRUE(Game.StepUntil([this] { return Shown<ChooseProgressView>() != nullptr; }, 600));
        Game.Step(60);
        const ChooseProgressView& view = *Shown<ChooseProgressView>();
        Tap(*(isHere ? view.local : view.remote)->selectButton);
        Game.Tap(*view.confirmButton);
    }
    // A change of account leads through the start scene. Both accounts stand at level 50 or above,
    // so a lower level there would mean that the game goes on before the account has been loaded.
    void ComeHomeAnew()
    {
        ASSERT_TRUE(Game.StepUntilIn("Start"));
        EXPECT_GE(Now().Level, 50) << "all of the account is loaded";
        ComeHome();
    }
    void ComeHome()
    {
        ASSERT_TRUE(Game.StepUntilHome());
        CloseOffers();
    }
    Engine::Task<> BuyCoinsAsync()
    {
        co_await Game.Get<OvrinIAPManager>().Purchase(
            *Game.Get<OvrinProductCatalogue>().GetOvrinProduct(OvrinProductId::CoinPackage1));
    }
    // Waits up to 1200 frames, as an error may come only after further attempts.
    bool ShowsError()
    {
        return Game.StepUntil([this] { return Shown<ErrorPopupView>() != nullptr; }, 60 * 20);
    }

    // These are kept as they are when the fixture is built. PlayerOf can give another id for the
    // same phone later, once it has been bound to the other account, and some tests wait for just
    // that.
    const GameServer::PlayerId Here = Server.PlayerOf("Ann's phone");
    const GameServer::PlayerId There = Server.PlayerOf("Ann's other phone");
};

} // namespace

TEST_F(Accounts, EachKeepsWhatIsItsOwn)
{
    const Progress here = Now();
    SignIn(SignInSource::Google, "there");
    Choose(false);
    ComeHomeAnew();
    const Progress there = Now();
    EXPECT_EQ(there.User, There);
    EXPECT_EQ(there.Level, 60);
    EXPECT_EQ(there.Streak, 1);
    EXPECT_EQ(there.Coins, 777);
    EXPECT_EQ(there.Pet, "Rex");
    EXPECT_EQ(there.PetsInYard, 0u);
    // Only a difference is asked for here, since the other account has no missions written on the
    // server; the next line checks that it still gets three.
    EXPECT_NE(there.Missions, here.Missions);
    EXPECT_EQ(Game.Get<WorldMissionManager>().FetchAllMissions().size(), 3u);
    EXPECT_EQ(there.FriendRequests, std::vector<std::int64_t>{71});
    EXPECT_TRUE(Game.Get<Online::ISignInManager>().GetSignInData().IsSourceSignedIn(SignInSource::Google));

    SignIn(SignInSource::Meta, "here");
    Choose(false);
    ComeHomeAnew();
    // The whole record has to come back, including the pets in the yard and the claimed mission
    // that were saved only through the game.
    EXPECT_EQ(Now(), here);

    // The other one is given up for this one.
    SignIn(SignInSource::Google, "there");
    // This time the local progress is kept. The game passes through the start scene all the same,
    // but nothing in the record may have changed.
    Choose(true);
    ComeHomeAnew();
    EXPECT_EQ(Now(), here);
}

// It may take days, and what it brings must not stay where nobody finds it again.
TEST_F(Accounts, GetWhatIsPaidLateForOneThatIsGivenUp)
{
    const auto buyCoins = [this]
    {
        // The store is scripted to answer None, so the purchase is still open when the account
        // changes. The payment is announced later through Paid.
        Game.Store.Script = {{Engine::StoreAnswer::None}};
        Game.Get<Engine::TaskScope>().Start(BuyCoinsAsync());
    };
    const auto pay = [this](const char* transaction)
    { Game.Store.Paid.Raise({.Id = ".iap_2", .TransactionId = transaction, .Receipt = "receipt"}); };
    buyCoins();
    SignIn(SignInSource::Google, "there");
    Choose(false);
    ComeHomeAnew();
    pay("first");
    // The purchase was begun in the first account, but its 1000 coins land in the one that is now
    // played: 777 + 1000 = 1777.
    EXPECT_EQ(Now().Coins, 777 + 1000);
    Game.Step(30); // until the player reads so
    Tap(*View<ShopScreenStatusPopupHolder>().successView->continueButton);
    ComeHome();

    // Who has only signed out can come back.
    Game.Get<Online::ISignInManager>().SignOut(SignInSource::Google);
    buyCoins();
    SignIn(SignInSource::Meta, "here");
    Choose(false);
    ComeHomeAnew();
    pay("second");
    // The second purchase was begun in the account that has only been signed out, so its coins are
    // not given to this one, which still has the 1234 of the beginning.
    EXPECT_EQ(Now().Coins, 1234);
}

TEST_F(Accounts, StayAsTheyAreWhenTheSignInFails)
{
    const Progress here = Now();
    // Runs one failed attempt and puts everything back for the next: the record is the same, the
    // game still reconnects by itself, nobody is signed in, and both windows are closed again so
    // that SignIn can open them anew.
    const auto fails = [&](const char* token)
    {
        SignIn(SignInSource::Google, token);
        EXPECT_TRUE(ShowsError());
        EXPECT_EQ(Now(), here);
        EXPECT_TRUE(Game.Get<Online::IConnectionHandler>().AutoReconnect);
        EXPECT_FALSE(Game.Get<Online::ISignInManager>().GetSignInData().IsSignedIn());
        Game.Step(30);
        Tap(*Shown<ErrorPopupView>()->closeButton);
        Tap(*Shown<SaveProgressPopupView>()->closeButton);
    };
    fails("");
    for (const Fault& fault : {Fault::Refused("No"), Fault::Cut()})
    {
        // The fault is set before each attempt, since it has to meet the bind request of that
        // attempt.
        Server.Spoil("/v2/bind", fault);
        fails("there");
    }
}

TEST_F(Accounts, AreShownWithTheCoinsThatThePlayerHasJustWon)
{
    // Sets the coins in the game right before the sign-in. The window has to show these 900 and
    // not the 1234 from the constructor, while the other side shows what the server holds.
    Own(Consumable::Coin, 900);
    SignIn(SignInSource::Google, "there");
    ASSERT_TRUE(Game.StepUntil([this] { return Shown<ChooseProgressView>() != nullptr; }, 600));
    EXPECT_EQ(Shown<ChooseProgressView>()->local->coins->Content, "900");
    EXPECT_EQ(Shown<ChooseProgressView>()->remote->coins->Content, "777");
}

// The platform may ask the player after he has closed the window and gone on.
TEST_F(Accounts, ShowTheirWindowAgainBeforeTheServerIsAsked)
{
    // The answer is left open here, so the platform is still asking while the window is closed and
    // the play popup is opened over home.
    Game.SignIn.Answer = {};
    OpenAccounts();
    TapSource(SignInSource::Google);
    Tap(*Shown<SaveProgressPopupView>()->closeButton);
    OpenPlayPopup();
    Game.SignIn.Answer.Complete(Engine::SignInAnswer{.Token = "there"});
    Game.Step(60);
    // While the play popup is open the late answer must neither lock the input nor bring up the
    // accounts. Only after that popup is closed does their window return, within 60 frames.
    EXPECT_FALSE(Game.Home().Services.Get<WorldInputToggler>().IsAnythingLocked());
    EXPECT_FALSE(Shown<SaveProgressPopupView>());
    Game.Tap(*View<PlayPopupView>().closeButton);
    EXPECT_TRUE(Game.StepUntil([this] { return Shown<SaveProgressPopupView>() != nullptr; }, 60));
    EXPECT_FALSE(Shown<SaveProgressPopupView>()->closeButton->Owner().IsActive()) << "he has to wait now";
    Choose(false);
    ComeHomeAnew();
    EXPECT_EQ(Now().User, There);
}

// The server has given the phone to the other account already.
TEST_F(Accounts, ComeAsSoonAsTheyCanBeReached)
{
    const Progress here = Now();
    SignIn(SignInSource::Google, "there");
    ASSERT_TRUE(Game.StepUntil([this] { return Shown<ChooseProgressView>() != nullptr; }, 600));
    Server.Spoil("/v2/login", Fault::Refused("No"));
    Choose(false);
    EXPECT_TRUE(ShowsError());
    EXPECT_TRUE(Game.Get<Online::IConnectionHandler>().AutoReconnect);
    // Nothing is tapped between the error and this line: the game has to reconnect and go to the
    // start scene by itself.
    ComeHomeAnew();
    EXPECT_EQ(Now().Coins, 777);

    SignIn(SignInSource::Meta, "here");
    ASSERT_TRUE(Game.StepUntil([this] { return Shown<ChooseProgressView>() != nullptr; }, 600));
    // Loading the level is hit by both sorts of fault, two cuts and two refusals, and the account
    // must still arrive whole in the end.
    Server.Spoil("LevelProgressionService.Load", Fault::Cut(), 2);
    Server.Spoil("LevelProgressionService.Load", Fault::Refused("Busy"), 2);
    Choose(false);
    ComeHomeAnew();
    EXPECT_EQ(Now(), here);
}

// That window would outlive the home in which it was opened.
TEST_F(Accounts, WaitForWhoIsInTheShopWhenTheyCanBeReached)
{
    SignIn(SignInSource::Google, "there");
    ASSERT_TRUE(Game.StepUntil([this] { return Shown<ChooseProgressView>() != nullptr; }, 600));
    Server.Spoil("/v2/login", Fault::Refused("No"));
    Choose(false);
    EXPECT_TRUE(ShowsError());
    Game.Step(30);
    Tap(*Shown<ErrorPopupView>()->closeButton);
    Game.Get<ShopController>().Start(true, true);
    const auto& connection = Game.Get<Online::IConnectionHandler>();
    // Being connected alone must not take the player out of the shop. A further 60 frames pass
    // without the loading screen, and only closing the shop lets the change go on.
    ASSERT_TRUE(Game.StepUntil([&] { return connection.IsConnected(); }));
    Game.Step(60);
    EXPECT_FALSE(Game.Get<LoadingScreen>().Owner().IsActive());
    Game.Tap(*View<ShopScreenPopupView>().closeButton);
    ComeHomeAnew();
    EXPECT_EQ(Now().User, There);
}

TEST_F(Accounts, CoverNobodyUpWhileTheServerCantTellTheirProgress)
{
    SignIn(SignInSource::Google, "there");
    ASSERT_TRUE(Game.StepUntil([this] { return Shown<ChooseProgressView>() != nullptr; }, 600));
    Server.Spoil("LevelProgressionService.Load", Fault::Refused("Busy"), 7);
    Choose(false);
    EXPECT_TRUE(ShowsError());
    Game.Step(60);
    // The error has to stay within reach: a loading screen above it would leave the player unable
    // to close it while the server goes on refusing.
    EXPECT_FALSE(Game.Get<LoadingScreen>().Owner().IsActive());
    Tap(*Shown<ErrorPopupView>()->closeButton);
    ComeHomeAnew();
    EXPECT_EQ(Now().Level, 60);
}

// Each time it tells a little of the account, and the next attempt to connect comes later.
TEST_F(Accounts, ComeSoonThroughAConnectionThatBreaksAgainAndAgain)
{
    SignIn(SignInSource::Google, "there");
    ASSERT_TRUE(Game.StepUntil([this] { return Shown<ChooseProgressView>() != nullptr; }, 600));
    Server.Spoil("FriendService.GatheredLivesLoad", Fault::Cut(), 9);
    Choose(false);
    // Allows 1500 frames, because the waits between the attempts add up. The start scene has been
    // reached by then, so ComeHome follows and not ComeHomeAnew, which would wait for it once
    // more.
    EXPECT_TRUE(Game.StepUntil([this] { return Game.Root->Scenes().Name() == "Start"; }, 60 * 25));
    ComeHome();
    EXPECT_EQ(Now().Coins, 777);
    EXPECT_EQ(Now().Pet, "Rex");
}

// Nobody knows then to whom the phone belongs, but the next login does.
TEST_F(Accounts, ComeAlsoWhenTheAnswerToTheChoiceIsLost)
{
    SignIn(SignInSource::Google, "there");
    ASSERT_TRUE(Game.StepUntil([this] { return Shown<ChooseProgressView>() != nullptr; }, 600));
    Server.Spoil("/v2/bind", Fault::Lost());
    Choose(false);
    ComeHomeAnew();
    EXPECT_EQ(Now().Coins, 777);
    EXPECT_TRUE(Game.Get<Online::ISignInManager>().GetSignInData().IsSourceSignedIn(SignInSource::Google));
}

TEST_F(Accounts, ComeAlsoWhenTheGameIsKilledBeforeTheAnswer)
{
    SignIn(SignInSource::Google, "there");
    ASSERT_TRUE(Game.StepUntil([this] { return Shown<ChooseProgressView>() != nullptr; }, 600));
    Server.Spoil("/v2/bind", Fault::Lost());
    Choose(false);
    // Steps until the server counts the phone as the other account's, and kills the game before it
    // has learned of this. After the start the game has to find out from the login alone.
    ASSERT_TRUE(Game.StepUntil([this] { return Server.PlayerOf("Ann's phone") == There; }, 600));
    Game.Kill();
    ComeHome();
    EXPECT_EQ(Now().Coins, 777);
    EXPECT_TRUE(Game.Get<Online::ISignInManager>().GetSignInData().IsSourceSignedIn(SignInSource::Google));
}

TEST_F(Accounts, OutliveTheGameWheneverItIsKilled)
{
    const Progress here = Now();
    // The number of frames between the choice and the kill: 13 moments in a long run, 3 otherwise.
    for (const int frames :
         IsLongRun ? std::vector{1, 2, 4, 7, 10, 14, 20, 30, 45, 60, 80, 110, 150} : std::vector{2, 10, 45})
    {
        SCOPED_TRACE(frames);
        SignIn(SignInSource::Google, "there");
        Choose(false);
        Game.Step(frames);
        Game.Kill();
        ComeHome();
        // Either account is a good outcome, as long as the game and the server agree on it. If the
        // kill came before the change, the first account must be untouched and the round ends;
        // otherwise the way back is played, so that each round starts from the same state.
        EXPECT_EQ(Now().User, Server.PlayerOf("Ann's phone"));
        if (Now().User == Here)
        {
            EXPECT_EQ(Now(), here);
            continue;
        }
        EXPECT_EQ(Now().Coins, 777);
        EXPECT_TRUE(Game.Get<Online::ISignInManager>().GetSignInData().IsSignedIn());
        SignIn(SignInSource::Meta, "here");
        Choose(false);
        ComeHomeAnew();
        EXPECT_EQ(Now(), here);
    }
}

// Whatever the player touches on the way, and however the platform and the server answer.
TEST_F(Accounts, OutliveHastyFingers)
{
    const Progress here = Now();
    // The fixed seed makes the same choices on every run with the same standard library. roll
    // gives 0 to count - 1 and must not be called with 0, which is why an empty list of buttons is
    // checked before it.
    std::mt19937 chance{7};
    const auto roll = [&](std::size_t count)
    { return std::uniform_int_distribution<std::size_t>(0, count - 1)(chance); };
    // Most fingers head for the accounts.
    const auto isTouched = [&](const ButtonView& button)
    {
        // The path runs from the button upwards, so its beginning is the button's own name and a
        // part between slashes is something above it. A close button below Settings reads
        // "Close/.../Settings/...": it is let through once in four times, so that windows stay
        // open long enough to get somewhere. Music and sound switches are left out.
        std::string path;
        for (const Engine::Object* object = &button.Owner(); object; object = object->Parent())
            path += object->Name + "/";
        const bool isThere = path.find("/Settings/") != std::string::npos ||
                             path.find("Progress/") != std::string::npos ||
                             path.find("/SignInStatus/") != std::string::npos ||
                             path.find("/ErrorPopup/") != std::string::npos;
        return isThere && !path.starts_with("Music/") && !path.starts_with("Sounds/") &&
               (!path.starts_with("Close/") || roll(4) == 0);
    };
    int changes = 0;
    const int taps = IsLongRun ? 3000 : 100;
    // Goes on past the planned number of taps until the account has changed at least once, as a
    // run without a change would prove nothing. The first failure ends it.
    for (int tap = 0; (tap < taps || changes == 0) && !HasFailure(); ++tap)
    {
        if (roll(6) == 0)
        {
            // About every sixth round the platform gets a new answer. One in four of these stays
            // open, and the others carry "there" twice as often as "here".
            Game.SignIn.Answer = {};
            if (roll(4) != 0)
                Game.SignIn.Answer.Complete(
                    Engine::SignInAnswer{.Token = std::array{"here", "there", "there", ""}[roll(4)]});
        }
        if (roll(20) == 0)
            Server.Spoil(std::array{"/v2/bind", "/v2/login", "/v1/stream"}[roll(3)], Fault::Cut());
        auto buttons = Game.Buttons();
        std::erase_if(buttons, [&](const ButtonView* button) { return !isTouched(*button); });
        // A change of account shows itself as another scene. Without one there is nothing to
        // compare and the next tap follows.
        const IScene* before = Game.Root->Scenes().Scene();
        if (!buttons.empty())
            Game.Tap(*buttons[roll(buttons.size())]);
        Game.Step(static_cast<int>(roll(20)));
        if (Game.Root->Scenes().Scene() == before)
            continue;
        ++changes;
        ComeHome();
        const Progress now = Now();
        // In the first account the whole record must match. In the other one only the coins are
        // compared, since hasty taps may have altered the rest.
        if (now.User == Here)
            EXPECT_EQ(now, here);
        else
            EXPECT_EQ(now.Coins, 777);
        Server.Link(There, "GOOGLE", "there"); // it may have been given up
    }
    EXPECT_TRUE(Game.Get<Online::IConnectionHandler>().AutoReconnect);
}

} // namespace Vorsk::World
