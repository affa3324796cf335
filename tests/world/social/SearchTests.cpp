/*
 * Plays through finding players by code or by their saved pets, asking them to be friends and
 * opening their cards. The tests prepare a server of their own: they write codes and friend lists
 * for a player, and spoil, delay or lose its answers. What the game must know from the start is
 * written before ComeHome; OpenSearch then leads to the tab and Find types a code and returns what
 * is shown. Many checks compare the page with what the server holds, or with a second place that
 * shows the same player.
 */
#include "FriendsPage.h"
#include "people/UserInteractionHistoryManager.h"
#include "people/cards/PlayerProfileView.h"
#include "people/social/SocialSearchView.h"
#include "ui/popups/ErrorPopupView.h"

#include <SDL_keycode.h>

#include <chrono>
#include <string>

namespace Vorsk::World
{

class FriendSearch : public FriendsPage
{
protected:
    // Needs the game to be at home already, so ComeHome goes first.
    void OpenSearch()
    {
        GoTo(MetaScreenId::Social);
        OpenTab(SocialTab::Search);
    }
    SocialSearchView& View() { return Get<SocialSearchView>(); }
    // What the player reads after the search.
    std::string Find(const std::string& code)
    {
        View().searchField->SetContent(code);
        Tap(*View().searchButton);
        const auto found = [this] { return View().foundState->IsActiveSelf(); };
        Game.StepUntil([&] { return found() || View().errorState->IsActiveSelf(); }, 300);
        // If neither state appears in time, this returns the error text as it stands, so a
        // comparison fails on the text and not on the wait.
        return found() ? View().slotView->playerName->Content : View().errorStateText->Content;
    }
    // Writes the code straight to the server and returns it, so that a call can be nested in Find
    // or kept. The expiry is in milliseconds and lies in 2096, out of reach of the clock here. The
    // code goes into the JSON unescaped, so it must not contain quotes.
    std::string CodeOf(std::int64_t id, const std::string& code)
    {
        Server.Write(id, "/inviteCode", R"({"code":")" + code + R"(","expiryTime":4000000000000})");
        return code;
    }
};

TEST_F(FriendSearch, FindsWhoHasSharedACode)
{
    // A placeholder, markup and a character outside ASCII: the name must be shown letter for
    // letter on the slot and on the card, neither formatted nor styled.
    const std::int64_t bob = Meet("{0}<i>王</i>", 12);
    const std::string code = CodeOf(bob, "B0BB0B12");
    CodeOf(Ann, "ANNA1234");
    ComeHome();
    OpenSearch();
    // The space is for reading only. The text that is shared has the code without it.
    ASSERT_TRUE(Game.StepUntil([this] { return View().ownCodeText->Content == "ANNA 1234"; }, 300));
    Tap(*View().shareButton);
    EXPECT_EQ(Game.ShareSheet.Shared,
              (std::vector<Engine::SharedText>{
                  {.Title = "Play with me",
                   .Subject = "Play with me",
                   .Text = "ANNA1234 is my friend code, and here is the game: https://our.game"}}));

    // One character short: seven, not counting the space.
    EXPECT_EQ(Find("B0BB 0B1"), "Please check the code.");
    EXPECT_EQ(Find("ANNA1234"), "This is your own code.");
    // Written after the page has shown the first code, so the older one and the newer one must
    // both be known as her own.
    CodeOf(Ann, "ANNA5678"); // on another phone
    EXPECT_EQ(Find("ANNA5678"), "This is your own code.");
    EXPECT_EQ(Find("N0B0DY00"), "Please check the code.");
    EXPECT_EQ(Find(code), "{0}<i>王</i>");
    Tap(*View().slotView->contactButton, 90);
    const auto& card = Game.Root->Stage().Root().GetInTree<PlayerProfileView>();
    EXPECT_EQ(card.playerName->Content, "{0}<i>王</i>");
    Tap(*card.closeButton);
    EXPECT_TRUE(View().sendRequestButton->SelfButton().IsInteractable);
    Game.Tap(*View().sendRequestButton);
    EXPECT_FALSE(View().sendRequestButton->SelfButton().IsInteractable) << "while the server is asked";
    // A second tap while the first request is under way. It must not ask twice, which the single
    // pending entry on the server proves below.
    Game.Tap(*View().sendRequestButton);
    EXPECT_TRUE(Game.StepUntil([this] { return View().sentRequestButton->IsActiveSelf(); }, 300));
    EXPECT_TRUE(Game.StepUntil([this] { return View().searchField->Content().empty(); }, 300))
        << "once the server has told the new list of friends";
    const auto asked = Engine::FromJson<Online::PlayerFriends>(Server.Read(Ann, "/friends")).pending;
    ASSERT_EQ(asked.size(), 1);
    EXPECT_EQ(asked.front().id, bob);

    OpenTab(SocialTab::Friends);
    EXPECT_TRUE(Game.StepUntil([this] { return Windows() == std::vector<std::string>{"asked"}; }, 300));
}

TEST_F(FriendSearch, KnowsWhomThePlayerAsksOnHisCard)
{
    const std::string code = CodeOf(Meet("Bob", 12), "B0BB0B12");
    const std::int64_t cleo = Meet("Cleo", 12);
    ComeHome();
    // Filled before the tab opens, so that Cleo is offered there as somebody whose pet was saved.
    Game.Get<IMutableStorage<UserInteractionHistoryData>>().Data().PetSaves = {cleo};
    OpenSearch();
    const auto& saved = *Get<SocialContactView>().saveHistoryContactByIndex[0];
    ASSERT_TRUE(Game.StepUntil([&] { return saved.Owner().IsActive(); }, 300));
    ASSERT_EQ(Find(code), "Bob");
    // Bob is the search result and Cleo a saved contact. Both are asked on their cards, and the
    // page behind must learn of it in either case.
    for (const auto& slot : {View().slotView, saved.slotView})
    {
        Game.Step(60);
        slot->contactButton->SelfButton().Clicked.Raise(); // one may lie below the edge
        Game.Step(90);
        const auto& card = Game.Root->Stage().Root().GetInTree<PlayerProfileView>();
        Tap(*card.addButton);
        EXPECT_TRUE(Game.StepUntil([&] { return card.addLabel->String.Key == "Profile_Sent"; }, 300));
        Tap(*card.closeButton);
    }
    // The search result stays and changes its button, while the saved contact is no longer
    // offered.
    EXPECT_TRUE(View().sentRequestButton->IsActiveSelf());
    EXPECT_FALSE(saved.Owner().IsActive());
}

TEST_F(FriendSearch, KnowsWhoIsAFriend)
{
    const std::int64_t bob = Meet("Bob", 12);
    const std::int64_t cleo = Meet("Cleo", 15);
    const std::int64_t dora = Meet("Dora", 15);
    BeFriends({bob});
    CodeOf(bob, "B0BB0B12");
    CodeOf(cleo, "CLE0CLE0");
    CodeOf(dora, "D0RAD0RA");
    ComeHome();
    OpenSearch();
    // Waits for the label that replaces the button, compares the text as shown, and then makes
    // sure that the button itself is gone.
    const auto says = [this](const std::string& text)
    {
        const auto isSaid = [&]
        {
            return View().sentRequestButton->IsActiveSelf() &&
                   View().sentRequestText->Owner().Get<Engine::Text>().Content == text;
        };
        return Game.StepUntil(isSaid, 300) && !View().sendRequestButton->Owner().IsActiveSelf();
    };
    ASSERT_EQ(Find("b0bb0b12"), "Bob") << "as phones write it";
    EXPECT_TRUE(says("Friends"));

    // The second round finds Cleo again after she was asked, and the button must be there to ask
    // her once more.
    for (int time = 0; time < 2; ++time) // she may have declined
    {
        ASSERT_EQ(Find("CLE0CLE0"), "Cleo");
        Tap(*View().sendRequestButton);
        EXPECT_TRUE(says("Asked"));
        EXPECT_TRUE(Game.StepUntil([this] { return View().searchField->Content().empty(); }, 300))
            << "or the next code would be cleared";
    }
    // Cleo asks Ann in turn, and two requests that meet make a friendship. The page still shows
    // her, and must change without another search.
    Server.Call(cleo, "FriendService.SendFriendRequest",
                R"({"userId":)" + std::to_string(Ann) + R"(,"fromCode":false})");
    EXPECT_TRUE(says("Friends"));

    // She has asked before, and the answer that makes them friends gets lost, as does the next one.
    Ask(dora);
    ASSERT_EQ(Find("D0RAD0RA"), "Dora");
    // With both answers lost the game can't know that the request has worked, so it shows the
    // error. Asking again must then end in the friendship that exists already, not in another
    // error.
    Server.Spoil("FriendService.SendFriendRequest", Tests::Fault::Lost());
    Server.Spoil("FriendService.LoadFriends", Tests::Fault::Lost());
    Tap(*View().sendRequestButton);
    const auto& error = Game.Root->Stage().Root().GetInTree<ErrorPopupView>();
    ASSERT_TRUE(Game.StepUntil([&] { return error.IsVisible(); }, 600));
    Game.Step(60); // until it has come in
    Tap(*error.closeButton, 60);
    Tap(*View().sendRequestButton);
    EXPECT_TRUE(says("Friends"));
    EXPECT_FALSE(error.IsVisible());
}

TEST_F(FriendSearch, BlamesNoCodeWhenNoAnswerComes)
{
    CodeOf(Meet("Bob", 12), "B0BB0B12");
    ComeHome();
    OpenSearch();
    // The code is valid, so only the missing answer can lead to the error state. Its text must
    // therefore differ from the one for a wrong code.
    Server.Spoil("InviteCodeService.Translate", Tests::Fault::Lost());
    View().searchField->SetContent("B0BB0B12");
    Tap(*View().searchButton);
    EXPECT_TRUE(View().emptyState->IsActive());
    // A reference, so the check after the tab is opened again reads the text of that moment.
    const std::string& hint = View().emptyStateText->Owner().Get<Engine::Text>().Content;
    EXPECT_EQ(hint, "One moment");
    ASSERT_TRUE(Game.StepUntil([this] { return View().errorState->IsActiveSelf(); }, 600));
    EXPECT_EQ(View().errorStateText->Content, "Please try again.");
    OpenTab(SocialTab::Search);
    EXPECT_EQ(hint, "Type a code to find a friend.");
}

// She has looked the code up in a message, and the connection has broken meanwhile.
TEST_F(FriendSearch, WaitsForTheConnectionOfWhoComesBack)
{
    using namespace std::chrono_literals;
    const std::string code = CodeOf(Meet("Bob", 12), "B0BB0B12");
    ComeHome();
    OpenSearch();
    Game.Clock.Advance(10min);
    // Closing the streams isn't noticed at once, so the test waits until the game itself sees that
    // it is offline.
    Server.CloseStreams(1000);
    const auto& connection = Game.Get<Online::IConnectionHandler>();
    ASSERT_TRUE(Game.StepUntil([&] { return !connection.IsConnected(); }));
    Server.Freeze(); // so that the next one takes its time
    View().searchField->SetContent(code);
    // Searched while there is no connection. The server thaws only afterwards, so the search has
    // to wait and must not fail.
    Game.Tap(*View().searchButton);
    Server.Thaw();
    Game.FramePause = 200ms; // she waits for a second of the game, which a busy machine may need
    EXPECT_TRUE(Game.StepUntil([this] { return View().foundState->IsActiveSelf(); }, 180));
}

TEST_F(FriendSearch, SaysWhenTheFirstCodeComes)
{
    // No code was written for Ann, so the game has to ask for one. The refusals are set before
    // ComeHome and are plenty, so that no later try brings a code while the test looks.
    Server.Spoil("InviteCodeService.Create", Tests::Fault::Refused("No"), 100);
    ComeHome();
    OpenSearch();
    EXPECT_EQ(View().ownCodeText->Content, "Comes when you are online");
}

TEST_F(FriendSearch, KeepsACodeThatMayHaveBeenShared)
{
    using namespace std::chrono_literals;
    const auto tell = [this](const char* code)
    {
        // Counted from the game's clock, so a code written after the clock was moved is valid for
        // seven days from then.
        const std::int64_t end = (Game.Clock.UtcNow() + 7 * 24h).UnixMilliseconds();
        Server.Write(Ann, "/inviteCode",
                     R"({"code":")" + std::string(code) + R"(","expiryTime":)" + std::to_string(end) + "}");
    };
    const auto shows = [this](const char* code)
    { return Game.StepUntil([&] { return View().ownCodeText->Content == code; }, 300); };
    tell("ANNA1234");
    ComeHome();
    OpenSearch();
    ASSERT_TRUE(shows("ANNA 1234"));

    // The server now has another code, but the one she may have passed on is still valid and must
    // survive the restart.
    tell("0THER123");
    Game.Restart();
    ASSERT_TRUE(Game.StepUntilHome());
    ASSERT_TRUE(Game.StepUntil([this] { return Game.Get<Online::IConnectionHandler>().IsConnected(); }));
    // Time for the server's code to arrive, without which the old one would still be shown for
    // lack of news.
    Game.Step(120);
    OpenSearch();
    Game.Step(120);
    EXPECT_TRUE(shows("ANNA 1234"));

    // Eight days exceed the seven for which either code was valid. The new code is written again
    // to get a fresh expiry.
    Game.Clock.Advance(8 * 24h);
    tell("0THER123");
    // Leaving the tab and returning makes the page look at its code anew.
    OpenTab(SocialTab::Friends);
    OpenTab(SocialTab::Search);
    EXPECT_TRUE(shows("0THE R123"));
}

TEST_F(FriendSearch, OffersThoseWhosePetsWereSaved)
{
    std::vector<std::int64_t> saved;
    for (const char* name : {"Bob", "Cleo", "Dora", "Emil"})
        saved.push_back(Meet(name, 12));
    // Cleo, the second of the four, has been asked already and waits in the pending list, so she
    // must not be offered.
    Server.Write(Ann, "/friends",
                 R"({"assignedCount":0,"list":[],"pending":[{"id":)" + std::to_string(saved[1]) +
                     R"(,"since":1,"type":0}]})");
    ComeHome();
    auto& history = Game.Get<IMutableStorage<UserInteractionHistoryData>>();
    history.Data().PetSaves = saved;
    OpenSearch();
    // Entries that aren't needed are switched off and not removed, so only active ones count, in
    // the order of the list.
    const auto offered = [this]
    {
        std::vector<std::string> names;
        for (const auto& entry : Get<SocialContactView>().saveHistoryContactByIndex)
            if (entry->Owner().IsActiveSelf())
                names.push_back(entry->slotView->playerName->Content);
        return names;
    };
    EXPECT_TRUE(Game.StepUntil(
        [&] {
            return offered() == std::vector<std::string>{"Bob", "Dora", "Emil"};
        },
        300));
    // Cleo is dropped from the stored history as well, not just hidden on the page.
    EXPECT_EQ(history.Data().PetSaves, (std::vector<std::int64_t>{saved[0], saved[2], saved[3]}));

    // Bob leaves the list under her finger.
    Game.FitScreen({540, 1170});
    Game.Step(60);
    // Bob, Dora and Emil are offered, so index 1 is Dora.
    const Engine::Vec2f dora = Game.PixelOf(*Get<SocialContactView>().saveHistoryContactByIndex[1]->button);
    Game.Root->Stage().Input.Press(0, dora);
    Game.Step();
    // Without Bob, Dora moves to index 0 and Emil takes the place under the finger. The lift must
    // still ask Dora, so that Emil alone is left to offer.
    history.Data().PetSaves = {saved[2], saved[3]};
    Game.Get<IFriendManager>().OnFriendsUpdated.Raise();
    Game.Step(2);
    Game.Root->Stage().Input.Lift(0, dora);
    EXPECT_TRUE(Game.StepUntil(
        [this] {
            return Windows() == std::vector<std::string>{"asked", "asked"};
        },
        300));
    OpenTab(SocialTab::Search);
    EXPECT_EQ(offered(), std::vector<std::string>{"Emil"});

    // Both before the server answers.
    history.Data().PetSaves = {saved[0], saved[3]};
    OpenTab(SocialTab::Search);
    // Late answers keep both requests open at the same time.
    Server.Spoil("FriendService.SendFriendRequest", Tests::Fault::Late(std::chrono::milliseconds(300)), 2);
    // Index 0 is Bob at first. Once he is asked, Emil must move up without waiting for the server,
    // or the second tap would hit Bob again. Together with Cleo and Dora that makes four who are
    // asked.
    for (int tap = 0; tap < 2; ++tap)
        Get<SocialContactView>().saveHistoryContactByIndex[0]->button->SelfButton().Clicked.Raise();
    EXPECT_TRUE(Game.StepUntil([this] { return Windows() == std::vector<std::string>(4, "asked"); }, 300));
}

// He may change it on the card to which his picture leads.
TEST_F(FriendSearch, ShowsTheFaceThatThePlayerHasNow)
{
    ComeHome();
    auto& profiles = Game.Get<IUserProfileManager>();
    profiles.SaveAvatar("", {}); // none yet
    OpenSearch();
    // Stays the same object throughout. It must appear as soon as the avatar is saved, as no step
    // lies between saving and checking.
    const Engine::Object& face = View().avatarView->avatarViewTransform->Owner();
    EXPECT_FALSE(face.IsActive());
    profiles.SaveAvatar("Ann", {.headId = 1});
    EXPECT_TRUE(face.IsActive());
}

TEST_F(FriendSearch, SpacesCodesWhileTheyAreTyped)
{
    ComeHome();
    OpenSearch();
    Engine::InputField& field = *View().searchField;
    // Eight characters are complete, and anything beyond is cut: "ABCD12345" becomes "ABCD 1234".
    // The space comes only with the fifth character, so "ab cd" loses the one that was typed. The
    // umlauts and the euro sign take several bytes each and must be counted as characters.
    for (const auto& [typed, shown, isComplete] :
         {std::tuple{"abcd", "abcd", false}, std::tuple{"abcde", "abcd e", false},
          std::tuple{"ABCD12345", "ABCD 1234", true}, std::tuple{"ab cd", "abcd", false},
          std::tuple{"öäüß€éèêë", "öäüß €éèê", true}, std::tuple{"", "", false}})
    {
        field.SetContent(typed);
        EXPECT_EQ(field.Content(), shown);
        EXPECT_EQ(View().checkmark->IsActiveSelf(), isComplete) << typed;
    }
}

TEST_F(FriendSearch, LetsPlayersCorrectEachLetterOfACode)
{
    ComeHome();
    OpenSearch();
    Engine::InputField& field = *View().searchField;
    Engine::Input& keyboard = Game.Root->Stage().Input;
    const std::string code = "K7PM 42QX";
    // Each position is tried, as the space moves while a letter is missing. With the M wrong,
    // deleting it turns "K7PW 42QX" into "K7P4 2QX", and the caret has to stay behind the P for
    // the M to land there. The code is ASCII, so an index counts bytes and characters alike.
    for (int letter = 0; letter < int(code.size()); ++letter)
    {
        if (code[letter] == ' ')
            continue;
        std::string misheard = code;
        // W doesn't occur in the code, so this is a mistake at every position.
        misheard[letter] = 'W';
        field.SetContent(misheard);
        field.Focus();
        field.SetCaret(letter + 1);
        keyboard.PressKey(SDLK_BACKSPACE);
        Game.Step();
        keyboard.Type(code.substr(letter, 1));
        Game.Step();
        EXPECT_EQ(field.Content(), code) << "instead of " << misheard;
    }
    field.SetContent("");
    // Typed letter by letter, without the space, which the field has to add itself while the caret
    // stays at the end.
    for (const char* typed : {"K", "7", "P", "M", "4", "2", "Q", "X"})
    {
        keyboard.Type(typed);
        Game.Step();
    }
    EXPECT_EQ(field.Content(), code);
}

TEST_F(FriendSearch, LeadsToCardsAndFromThereToThePranks)
{
    const std::int64_t bob = Meet("Bob", 12, 200);
    BeFriends({bob});
    ComeHome();
    GoTo(MetaScreenId::Social);
    ASSERT_TRUE(Game.StepUntil([this] { return !Windows().empty(); }, 600));
    Game.Step(60);
    Tap(*Get<SocialContactView>().FriendSlot(0).contactButton);
    // Looked up anew on each call and allowed to find nothing, since the card may not be there
    // before the first tap.
    const auto card = [this] { return Game.Root->Stage().Root().FindInTree<PlayerProfileView>(); };
    ASSERT_TRUE(Game.StepUntil([&] { return card() && card()->Owner().IsActive(); }, 300));
    Game.Step(40);
    EXPECT_EQ(card()->playerName->Content, "Bob");
    EXPECT_TRUE(card()->removeButton->Owner().IsActive());

    // Closes the card and leads to the pranks, where Bob must come first.
    Tap(*card()->revengeButton, 120);
    EXPECT_FALSE(card()->Owner().IsActive());
    const SocialScreenSlotView& target = *Get<SocialContactView>().burnContactByIndex.front();
    EXPECT_TRUE(target.Owner().IsActive());
    EXPECT_EQ(target.playerName->Content, "Bob");

    Tap(*target.contactButton, 80);
    ASSERT_TRUE(card()->Owner().IsActive());
    // The card was opened from the pranks this time, so it doesn't offer the way there again.
    EXPECT_FALSE(card()->revengeButton->Owner().IsActive());
    Tap(*card()->removeButton);
    // The card stays open and turns from removing to adding, once the friendship has ended for
    // both players.
    EXPECT_TRUE(Game.StepUntil([&] { return card()->addButton->Owner().IsActive(); }, 300));
    EXPECT_TRUE(FriendsOf(Ann).empty() && FriendsOf(bob).empty());
}

} // namespace Vorsk::World
