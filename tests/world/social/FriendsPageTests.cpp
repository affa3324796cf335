/*
 * Plays Ann's social page against the test server and checks what she sees there and what the
 * server holds afterwards. A test usually writes the town first, comes home, opens a tab and steps
 * the game until the expected state shows. Answers arrive while the game steps, so expectations
 * that hang on the server sit in StepUntil with a limit in frames, and plain checks cover what
 * must be true at once. Faults are laid with Spoil before the tap whose call they are to meet. Two
 * derived fixtures prepare a waiting gift and a player who hasn't had the lessons yet.
 */
#include "FriendsPage.h"
#include "economy/LifeManager.h"
#include "levels/start/PlayPopupController.h"
#include "online/DeviceIdProvider.h"
#include "online/InboxRecords.h"
#include "people/BackToSocialManager.h"
#include "people/ExtraLifeManager.h"
#include "people/IFriendManager.h"
#include "people/SaveLureManager.h"
#include "people/SupportCompensation.h"
#include "people/UserInteractionHistoryManager.h"
#include "people/cards/PlayerProfileView.h"
#include "people/social/SocialSearchView.h"
#include "ui/popups/ErrorPopupView.h"
#include "ui/popups/StatusPopupView.h"
#include "world/screens/MetaScreenLockedView.h"
#include "world/screens/WorldUIController.h"
#include "world/yard/HomeScreenView.h"

#include <chrono>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace Vorsk::World
{

using Names = std::vector<std::string>;
using Ids = std::vector<std::int64_t>;

// The list is written with levels 12, 40 and 25 and must read 40, 25, 12, so neither the server's
// order nor its reverse would pass.
TEST_F(FriendsPage, ShowsFriendsMostAdvancedFirst)
{
    BeFriends({Meet("Bob", 12), Meet("Cleo", 40, 100), Meet("Dora", 25)});
    ComeHome();
    GoTo(MetaScreenId::Social);
    EXPECT_TRUE(Game.StepUntil([this] { return Windows() == Names{"Cleo 40", "Dora 25", "Bob 12"}; }, 600));
}

// Accepting uses the same server call as asking: once both have asked, the server lists each with
// the other. Bob is accepted and Cleo declined, so a mix-up of rows would show in the lists.
TEST_F(FriendsPage, MakesFriendsOfWhoAsksOnce)
{
    const std::int64_t bob = Meet("Bob", 12);
    const std::int64_t cleo = Meet("Cleo", 40, 100);
    ComeHome();
    // The game's clock in microseconds, milliseconds times 1000. It is set before the requests go
    // out, because the age of a row is compared below.
    Server.Write(Ann, "/lastPosition", std::to_string(Game.Clock.UtcNow().UnixMilliseconds() * 1000));
    for (const std::int64_t other : {bob, cleo})
        Ask(other);
    GoTo(MetaScreenId::Social);
    const auto& requests = Get<SocialContactRequestView>();
    ASSERT_TRUE(Game.StepUntil([&] { return requests.notificationBubble->_amount->Content == "2"; }, 600));
    OpenTab(SocialTab::Requests);
    // Looks the rows up anew at each call, since they come and go. Hidden ones are left out, so
    // the count is what Ann sees.
    const auto rows = [&] {
        return requests.requestListContainer->Owner().AllInTree<FriendRequestItemView>(
            Engine::Inactive::Skip);
    };
    ASSERT_TRUE(Game.StepUntil([&] { return rows().size() == 2; }, 600));
    EXPECT_EQ(rows()[0]->timestampText->Content, "Just now");

    // Keeps the first acceptance on its way while the second tap and the change of tab happen.
    Server.Spoil("FriendService.SendFriendRequest", Tests::Fault::Late(std::chrono::milliseconds(400)));
    Game.Tap(*rows()[0]->acceptButton);
    // This tap comes before the answer. It must neither break the first one nor accept Cleo, who
    // could move up into the same place; the windows below therefore expect Bob alone.
    Game.TapInHaste(*rows()[0]->acceptButton);
    OpenTab(SocialTab::Search);
    EXPECT_TRUE(Game.StepUntil([&] { return Game.Get<IFriendManager>().IsFriend(bob); }, 600));
    // Gives whatever follows the late answer time to happen before the search tab is checked.
    Game.Step(60);
    EXPECT_TRUE(Get<SocialSearchView>().searchButton->IsLive()) << "she may be typing";
    OpenTab(SocialTab::Friends);
    EXPECT_TRUE(Game.StepUntil([this] { return Windows() == Names{"Bob 12"}; }, 600));
    // The friendship has to stand on both sides, not just on Ann's page.
    EXPECT_EQ(FriendsOf(Ann), Ids{bob});
    EXPECT_EQ(FriendsOf(bob), Ids{Ann});

    OpenTab(SocialTab::Requests);
    // Bob's row is gone by now, so the first one is Cleo's.
    Tap(*rows()[0]->declineButton);
    EXPECT_TRUE(Game.StepUntil([&] { return requests.noRequestsDisplay->IsActive(); }, 600));
    EXPECT_EQ(FriendsOf(cleo), Ids{});
}

// She goes home and comes back to the tab that she has left.
TEST_F(FriendsPage, KnowsOnItsOpenTabWhatHasHappenedMeanwhile)
{
    const std::int64_t bob = Meet("Bob", 12);
    const std::int64_t cleo = Meet("Cleo", 12);
    ComeHome();
    // Puts Cleo among those whose pets Ann has saved, which gives the search tab a contact to
    // show.
    Game.Get<IMutableStorage<UserInteractionHistoryData>>().Data().PetSaves = {cleo};
    GoTo(MetaScreenId::Social);
    OpenTab(SocialTab::Requests);
    GoTo(MetaScreenId::Home);
    Ask(bob);
    const auto& badge = *Get<SocialContactRequestView>().notificationBubble->_amount;
    // The badge has to count while Ann is at home, with the page closed.
    ASSERT_TRUE(Game.StepUntil([&] { return badge.Content == "1"; }, 600));
    GoTo(MetaScreenId::Social);
    // Checked without waiting: the row must be there once the page has come in, although the tab
    // was opened before Bob asked.
    EXPECT_TRUE(FirstRequest() && FirstRequest()->Owner().IsActive());

    OpenTab(SocialTab::Search);
    const Engine::Object& saved = Get<SocialContactView>().saveHistoryContactByIndex[0]->Owner();
    ASSERT_TRUE(Game.StepUntil([&] { return saved.IsActive(); }, 300));
    GoTo(MetaScreenId::Home);
    // Ann asks Cleo from outside the page. The saved contact offered just that, so it must be gone
    // when she returns to the same tab.
    auto& friends = Game.Get<IFriendManager>();
    const auto asked = friends.SendFriendRequest(cleo, false, "Profile card"); // of the news
    ASSERT_TRUE(Game.StepUntil([&] { return asked.IsDone(); }, 300));
    GoTo(MetaScreenId::Social);
    EXPECT_FALSE(saved.IsActive());
}

TEST_F(FriendsPage, ShowsNobodyWhoHasAskedAndLeftTheGame)
{
    const std::int64_t bob = Meet("Bob", 12);
    Ask(bob);
    // Removes the profile after the request was sent, so the inbox still holds a request whose
    // sender can't be looked up.
    Server.Write(bob, "/profile", "null");
    ComeHome();
    GoTo(MetaScreenId::Social);
    OpenTab(SocialTab::Requests);
    EXPECT_TRUE(Game.StepUntil(
        [this] { return Get<SocialContactRequestView>().noRequestsDisplay->IsActive(); }, 600));
}

TEST_F(FriendsPage, NamesAlsoWhoHasNoNameYet)
{
    const std::int64_t bob = Meet("", 12);
    Server.Write(bob, "/profile/avatar", "null");
    Ask(bob);
    ASSERT_TRUE(OpenRequests());
    EXPECT_EQ(FirstRequest()->nameText->Content, "Player");
    Tap(FirstRequest()->avatarView->GetButtonView(), 90);
    const auto& card = Game.Root->Stage().Root().GetInTree<PlayerProfileView>();
    EXPECT_EQ(card.playerName->Content, "Player");
    Tap(*card.closeButton);
    Tap(*FirstRequest()->acceptButton);
    EXPECT_TRUE(Game.StepUntil([this] { return Windows() == Names{"Player 12"}; }, 600));
}

// The page clears the window before the server answers and has to put the invitation back if the
// server refuses. The first removal is refused, the second goes through.
TEST_F(FriendsPage, TakesBackAnInvitation)
{
    const std::int64_t bob = Meet("Bob", 12);
    Server.Write(Ann, "/friends",
                 R"({"assignedCount":0,"list":[],"pending":[{"id":)" + std::to_string(bob) +
                     R"(,"since":1,"type":0}]})");
    ComeHome();
    GoTo(MetaScreenId::Social);
    ASSERT_TRUE(Game.StepUntil([this] { return Windows() == Names{"asked"}; }, 600));
    const ButtonView& remove = *Get<SocialContactView>().FriendSlot(0).pendingRemoveButton;
    Server.Spoil("FriendService.RemoveFriend", Tests::Fault::Refused("Later"));
    // With the server frozen, the empty windows below can't come from an answer.
    Server.Freeze();
    // Taps without further frames, so the check sees the page right after the touch.
    Game.Tap(remove);
    EXPECT_EQ(Windows(), Names{}) << "though the server hasn't answered";
    Server.Thaw();
    ASSERT_TRUE(Game.StepUntil([this] { return Game.Get<ErrorPopupView>().IsVisible(); }, 600));
    // The refusal brings the invitation back, so the same button can be tried again.
    EXPECT_EQ(Windows(), Names{"asked"});
    // Lets the popup come in fully before its button is tapped.
    Game.Step(40);
    Tap(*Game.Get<ErrorPopupView>().continueButton);
    // The fault was used up by the first call, so this one reaches the server's list.
    Tap(remove);
    EXPECT_TRUE(Game.StepUntil([this] { return Server.Read(Ann, "/friends/pending") == "[]"; }, 600));
    // Some more frames, in case something late puts the window back.
    Game.Step(60);
    EXPECT_EQ(Windows(), Names{});
}

// Covers both ways in which a friendship can end without Ann's doing: the server tells of it while
// Bob's card is open, or she first meets it when she tries to remove Cleo herself.
TEST_F(FriendsPage, LetsGoOfWhoHasEndedAFriendship)
{
    const std::int64_t bob = Meet("Bob", 12);
    BeFriends({bob, Meet("Cleo", 11)});
    ComeHome();
    GoTo(MetaScreenId::Social);
    // The card taken from the first opening is used again after the second, so the test relies on
    // the stage keeping one card view.
    const auto openCard = [this]() -> const PlayerProfileView&
    {
        Tap(*Get<SocialContactView>().FriendSlot(0).contactButton, 90);
        return Game.Root->Stage().Root().GetInTree<PlayerProfileView>();
    };
    // A friend can be removed and not added. Both buttons are checked, so a card that shows
    // neither or both doesn't count as a friend's.
    const auto isFriend = [](const PlayerProfileView& card)
    { return card.removeButton->Owner().IsActive() && !card.addButton->Owner().IsActive(); };
    ASSERT_TRUE(Game.StepUntil([this] { return Windows() == Names{"Bob 12", "Cleo 11"}; }, 600));
    Game.Step(60); // until they have come to their windows
    const PlayerProfileView& card = openCard();
    ASSERT_TRUE(isFriend(card));
    Server.Call(bob, "FriendService.RemoveFriend", R"({"id":)" + std::to_string(Ann) + "}");
    EXPECT_TRUE(Game.StepUntil([&] { return !isFriend(card); }, 600)) << "while she looks at his card";
    Tap(*card.closeButton);
    ASSERT_TRUE(Game.StepUntil([this] { return Windows() == Names{"Cleo 11"}; }, 600));

    // Of the other one she hasn't heard yet.
    ASSERT_TRUE(isFriend(openCard()));
    // The server's list is emptied first, so the removal asks for a friendship that no longer
    // exists there. The card and the window have to follow all the same.
    Server.Write(Ann, "/friends/list", "[]");
    Tap(*card.removeButton);
    EXPECT_TRUE(Game.StepUntil([&] { return !isFriend(card) && Windows().empty(); }, 600));
}

// Profiles loaded once must not be kept for good: coming back to the page and reopening a card
// both have to bring newer data.
TEST_F(FriendsPage, ShowsFriendsAsTheyAreByNow)
{
    const std::int64_t bob = Meet("Bob", 12);
    BeFriends({bob});
    ComeHome();
    GoTo(MetaScreenId::Social);
    ASSERT_TRUE(Game.StepUntil([this] { return Windows() == Names{"Bob 12"}; }, 600));
    GoTo(MetaScreenId::Home);
    // Changed while she is at home, so returning to the page is what has to fetch the name.
    Server.Write(bob, "/profile/name", R"("Bobby")");
    GoTo(MetaScreenId::Social);
    EXPECT_TRUE(Game.StepUntil([this] { return Windows() == Names{"Bobby 12"}; }, 600));

    const auto openCard = [this]() -> const PlayerProfileView&
    {
        Tap(*Get<SocialContactView>().FriendSlot(0).contactButton, 90);
        return Game.Root->Stage().Root().GetInTree<PlayerProfileView>();
    };
    // Opens and closes the card once before the changes, so that the second opening starts from a
    // card already filled with old values.
    Tap(*openCard().closeButton);
    Server.Write(bob, "/profile/pet/name", R"("Rex")");
    // The count under key 5 is what the card shows as pets saved.
    Server.Write(bob, "/stats/stats", R"({"5":7})");
    const PlayerProfileView& card = openCard();
    EXPECT_TRUE(Game.StepUntil(
        [&] { return card.petName->Content == "Rex" && card.petsSaved->Content == "7"; }, 600));
}

// The new level is written and then the streams are cut, so the page has to ask for the friends'
// state after it reconnects, without Ann touching anything.
TEST_F(FriendsPage, CatchesUpWithFriendsWhenTheConnectionIsBack)
{
    const std::int64_t bob = Meet("Bob", 12);
    BeFriends({bob});
    ComeHome();
    GoTo(MetaScreenId::Social);
    ASSERT_TRUE(Game.StepUntil([this] { return Windows() == Names{"Bob 12"}; }, 600));
    Game.Step(60); // until the server has told how he is
    Server.Write(bob, "/profile/level", "15");
    Server.CutStreams();
    // The limit is twice the usual one, as the game must first connect again.
    EXPECT_TRUE(Game.StepUntil([this] { return Windows() == Names{"Bob 15"}; }, 1200));
}

// The card is opened while the server is down, so the statistics can't be loaded then. They have
// to fill in on the open card after the server returns.
TEST_F(FriendsPage, CompletesAnOpenCardWhenTheConnectionIsBack)
{
    const std::int64_t bob = Meet("Bob", 12);
    BeFriends({bob});
    Server.Write(bob, "/stats", R"({"stats":{"5":7}})");
    ComeHome();
    GoTo(MetaScreenId::Social);
    ASSERT_TRUE(Game.StepUntil([this] { return Windows() == Names{"Bob 12"}; }, 600));
    Game.Step(60);
    Server.Stop();
    const auto& connection = Game.Get<Online::IConnectionHandler>();
    // Waits until the game itself has noticed, or the card might still be opened as if connected.
    ASSERT_TRUE(Game.StepUntil([&] { return !connection.IsConnected(); }));
    Tap(*Get<SocialContactView>().FriendSlot(0).contactButton, 90);
    Server.Start();
    const auto& card = Game.Root->Stage().Root().GetInTree<PlayerProfileView>();
    EXPECT_TRUE(Game.StepUntil([&] { return card.petsSaved->Content == "7"; }, 1200));
}

TEST_F(FriendsPage, TellsHowLongSomebodyHasBeenAtTheDoorByNow)
{
    // Puts the server's position at the game's present time before Bob asks, so that the three
    // hours added below are the whole age of his request.
    Server.Write(Ann, "/lastPosition", std::to_string(Game.Clock.UtcNow().UnixMilliseconds() * 1000));
    Ask(Meet("Bob", 12));
    ASSERT_TRUE(OpenRequests());
    Game.Clock.Advance(std::chrono::hours(3));
    // One frame is enough: the text follows the clock and needs no answer from the server.
    Game.Step();
    EXPECT_EQ(FirstRequest()->timestampText->Content, "3 h ago");
}

// Friends are added on the server and announced by an inbox message. The page must show them at
// once on the open tab, and on return when another tab is open.
TEST_F(FriendsPage, ShowsWhoMovesInMeanwhile)
{
    const std::int64_t bob = Meet("Bob", 12);
    ComeHome();
    GoTo(MetaScreenId::Social);
    ASSERT_EQ(Windows(), Names{});
    // Writes the new list before the message that points to it, so the list is ready when the game
    // reacts. The message names the last id, so the newcomer has to stand at the end and the list
    // can't be empty.
    const auto moveIn = [this](const Ids& friends)
    {
        BeFriends(friends);
        Server.PutIntoInbox(Ann, 101,
                            R"({"fromUserId":)" + std::to_string(friends.back()) +
                                R"(,"operation":2,"fromCode":false})");
    };
    moveIn({bob});
    EXPECT_TRUE(Game.StepUntil([this] { return Windows() == Names{"Bob 12"}; }, 600));

    // She looks elsewhere, and sees it when she turns back.
    OpenTab(SocialTab::Requests);
    const std::int64_t cleo = Meet("Cleo", 40);
    moveIn({bob, cleo});
    // Makes sure that Cleo's profile has been loaded; otherwise the next check would pass simply
    // because nothing had arrived.
    ASSERT_TRUE(
        Game.StepUntil([this] { return Game.Get<IFriendManager>().FriendProfiles().size() == 2; }, 600));
    Game.Step(60);
    // Loading a friend isn't the same as seeing her: while the friends tab is closed, Cleo must
    // not be marked as seen.
    EXPECT_EQ(Game.Get<BackToSocialManager>().LastSeenLevel(cleo), BackToSocialManager::NeverSeen);
    OpenTab(SocialTab::Friends);
    EXPECT_TRUE(Game.StepUntil([this] { return Windows() == Names{"Cleo 40", "Bob 12"}; }, 600));
}

// Asking, taking it back and asking again leaves two messages of Bob's in the inbox. One tap on
// his card has to settle both, or a row or the badge would remain.
TEST_F(FriendsPage, AnswersAllThatSomebodyHasAskedAlsoFromHisCard)
{
    const std::int64_t bob = Meet("Bob", 12);
    Ask(bob);
    Server.Call(bob, "FriendService.RemoveFriend", R"({"id":)" + std::to_string(Ann) + "}");
    Ask(bob); // he has thought better of it
    ASSERT_TRUE(OpenRequests());
    Tap(FirstRequest()->avatarView->GetButtonView(), 90);
    const auto& card = Game.Root->Stage().Root().GetInTree<PlayerProfileView>();
    Tap(*card.addButton);
    EXPECT_TRUE(Game.StepUntil([&] { return FriendsOf(Ann) == Ids{bob} && !FirstRequest(); }, 600));
    EXPECT_TRUE(Game.StepUntil(
        [this] { return !Get<SocialContactRequestView>().notificationBubble->Owner().IsActive(); }, 600));
}

// Two messages from one player must give one row and count as one on the badge. Declining has to
// cover both, or the other would still find a row.
TEST_F(FriendsPage, ShowsAndDeclinesWhoHasAskedTwiceOnce)
{
    const std::int64_t bob = Meet("Bob", 12);
    Ask(bob);
    Server.Call(bob, "FriendService.RemoveFriend", R"({"id":)" + std::to_string(Ann) + "}");
    Ask(bob);
    ASSERT_TRUE(OpenRequests());
    Game.Step(60); // until both would have come
    const auto& requests = Get<SocialContactRequestView>();
    // Hidden rows count here too, so a second row that was merely switched off would fail.
    EXPECT_EQ(requests.requestListContainer->Owner().AllInTree<FriendRequestItemView>().size(), 1);
    EXPECT_EQ(requests.notificationBubble->_amount->Content, "1");
    Tap(*FirstRequest()->declineButton);
    EXPECT_TRUE(Game.StepUntil([&] { return !FirstRequest(); }, 600));
    EXPECT_EQ(FriendsOf(Ann), Ids{});
}

TEST_F(FriendsPage, AsksNothingForWhomTheServerHasMadeAFriend)
{
    const std::int64_t bob = Meet("Bob", 12);
    Ask(bob);
    ASSERT_TRUE(OpenRequests());
    // Makes the friendship on the server alone, while Bob's row still stands on the page. The
    // refresh below is how the game learns of it.
    BeFriends({bob});
    const Engine::Task<> told = Game.Get<IFriendManager>().RefreshFriends();
    EXPECT_TRUE(Game.StepUntil([&] { return !FirstRequest(); }, 600));
    EXPECT_TRUE(Game.StepUntil(
        [this] { return !Get<SocialContactRequestView>().notificationBubble->Owner().IsActive(); }, 600));
}

// The connection breaks during the acceptance. The friendship must still come about, without
// another tap by Ann.
TEST_F(FriendsPage, MakesFriendsThoughTheAnswerGetsLost)
{
    const std::int64_t bob = Meet("Bob", 12);
    Ask(bob);
    ASSERT_TRUE(OpenRequests());
    Server.Spoil("FriendService.SendFriendRequest", Tests::Fault::Cut());
    Tap(*FirstRequest()->acceptButton);
    // A long limit, since the game has to get over the lost connection first.
    ASSERT_TRUE(Game.StepUntil([&] { return Game.Get<IFriendManager>().IsFriend(bob); }, 3600));
    EXPECT_TRUE(Game.StepUntil([&] { return !FirstRequest(); }, 600));
    EXPECT_EQ(FriendsOf(bob), Ids{Ann});
}

// Here the server does what it is asked but its answer is lost. Accepting, declining and removing
// are tried in turn; each has to end as done, with no error shown on the way.
TEST_F(FriendsPage, CallsNothingFailedWhoseAnswerGotLost)
{
    const std::int64_t bob = Meet("Bob", 12);
    Ask(bob);
    Ask(Meet("Cleo", 11));
    ASSERT_TRUE(OpenRequests());
    bool hasFailed = false;
    // Looks after each step and keeps what it has seen, so even a popup that closes again before
    // the end is noticed.
    const auto watching = Game.Stepped.Connect([&] { hasFailed |= Game.Get<ErrorPopupView>().IsVisible(); });
    const auto& friends = Game.Get<IFriendManager>();
    // Counts rows in the whole view, hidden ones included: a row must really be gone, not just out
    // of sight.
    const auto rows = [this]
    { return Get<SocialContactRequestView>().Owner().AllInTree<FriendRequestItemView>().size(); };
    ASSERT_TRUE(Game.StepUntil([&] { return rows() == 2; }, 600));
    Server.Spoil("FriendService.SendFriendRequest", Tests::Fault::Lost());
    Tap(*FirstRequest()->acceptButton);
    EXPECT_TRUE(Game.StepUntil([&] { return friends.IsFriend(bob) && rows() == 1; }, 600));

    OpenTab(SocialTab::Requests);
    Server.Spoil("UserInboxService.Delete", Tests::Fault::Lost());
    Tap(*FirstRequest()->declineButton);
    EXPECT_TRUE(Game.StepUntil([&] { return rows() == 0; }, 600));

    OpenTab(SocialTab::Friends);
    Game.Step(60); // until he has come to his window
    // Bob is now the one friend, so he is behind the first window.
    Tap(*Get<SocialContactView>().FriendSlot(0).contactButton, 90);
    Server.Spoil("FriendService.RemoveFriend", Tests::Fault::Lost());
    Tap(*Game.Root->Stage().Root().GetInTree<PlayerProfileView>().removeButton);
    EXPECT_TRUE(Game.StepUntil([&] { return !friends.IsFriend(bob); }, 600));
    EXPECT_FALSE(hasFailed);
}

TEST_F(FriendsPage, AcceptsWhomItHasAcceptedOnAnotherPhone)
{
    const std::int64_t bob = Meet("Bob", 12);
    Ask(bob);
    ASSERT_TRUE(OpenRequests());
    // Accepts as Ann straight on the server. No frame passes before the tap below, so this game
    // still shows the row and accepts a second time; that has to end like a first acceptance.
    Server.Call(Ann, "FriendService.SendFriendRequest",
                R"({"userId":)" + std::to_string(bob) + R"(,"fromCode":false})");
    Tap(*FirstRequest()->acceptButton);
    EXPECT_TRUE(Game.StepUntil([&] { return !FirstRequest() && Windows() == Names{"Bob 12"}; }, 600));
}

// Taps the three gifts over and over while the inbox answers slowly. The wallet must grow by
// exactly three, and each sender must be seen.
TEST_F(FriendsPage, PaysOutAndShowsEachGiftOnce)
{
    const Ids friends{Meet("Bob", 12), Meet("Cleo", 11), Meet("Dora", 10)};
    BeFriends(friends);
    for (const std::int64_t sender : friends)
        Server.Call(sender, "FriendService.SendSocialGift", R"({"id":)" + std::to_string(Ann) + "}");
    ComeHome();
    GoTo(MetaScreenId::Social);
    const SocialContactView& page = Get<SocialContactView>();
    ASSERT_TRUE(Game.StepUntil([&] { return page.FriendSlot(2).giftSpeechBubble->IsActive(); }, 600));
    // Puts both kinds of gift into one number: a booster counts as 1, a timed one as 15 minutes.
    // With one booster and 29:40 left it gives 1 + 30 / 15 = 3. Rounding up keeps a gift whose
    // time has begun to run: 14:50 counts as 15 minutes, not as 0.
    const auto owned = [this]
    {
        const auto& wallet = Game.Get<ICurrencyInventory>();
        const auto timed =
            std::chrono::ceil<std::chrono::minutes>(wallet.TimeLeft(Consumable::SocialBooster2));
        return wallet.Amount(Consumable::SocialBooster1) + int(timed.count()) / 15;
    };
    std::set<std::string> senders; // by their levels
    // An overlay may be gone again before the test looks, so the senders are collected at each
    // step. Their levels 12, 11 and 10 differ and can serve as names.
    const auto watching = Game.Stepped.Connect(
        [&]
        {
            const auto& overlays = Get<SocialScreenView>();
            for (const auto& overlay : {overlays.giftOverlay, overlays.giftOverlayCollect})
                if (overlay->Owner().IsActive())
                    senders.insert(overlay->avatarContainer->levelText->Content);
        });
    Game.Step(60); // until they have grown
    const int before = owned();
    // Slows three loads, so that the repeated taps fall while the gifts are still on their way.
    Server.Spoil("UserInboxService.Load", Tests::Fault::Late(std::chrono::milliseconds(300)), 3);
    // Nine taps in rounds, so each window is touched again after the others.
    for (int tap = 0; tap < 3; ++tap)
        for (int place = 0; place < 3; ++place)
            Game.Tap(*page.FriendSlot(place).giftButton);
    ASSERT_TRUE(Game.StepUntil([&] { return owned() == before + 3; }, 600));
    // Every kind of gift goes with a touch, if not by itself.
    for (int second = 0; second < 24; ++second)
    {
        Game.Touch({270, 100}, {270, 100});
        Game.Step(60);
    }
    EXPECT_EQ(senders, (std::set<std::string>{"10", "11", "12"}));
    // What must hold when the overlays are through: no input lock is left behind, nothing was paid
    // twice, and home shows the multiplier that the gifts have brought.
    EXPECT_FALSE(Get<WorldInputToggler>().IsAnythingLocked());
    EXPECT_EQ(owned(), before + 3);
    EXPECT_EQ(Get<HomeScreenView>().ShownMultiplier(), Game.Get<PlayPopupController>().CollectMultiplier(1));
}

// One friend, one gift. ComeToIt ends when the gift can be tapped, so each test decides what
// happens between the tap and the server's answer.
class GiftOfAFriend : public FriendsPage
{
protected:
    void ComeToIt()
    {
        const std::int64_t bob = Meet("Bob", 12);
        BeFriends({bob});
        Server.Call(bob, "FriendService.SendSocialGift", R"({"id":)" + std::to_string(Ann) + "}");
        ComeHome();
        GoTo(MetaScreenId::Social);
        const SocialScreenSlotView& slot = Get<SocialContactView>().FriendSlot(0);
        ASSERT_TRUE(Game.StepUntil([&] { return slot.giftSpeechBubble->IsActive(); }, 600));
        Game.Step(60); // until it has grown
    }
    // Taps without stepping on, so that a test can step in while the gift is still being fetched.
    void Open() { Game.Tap(*Get<SocialContactView>().FriendSlot(0).giftButton); }
    // A gift appears on one of two overlays. Either will do, so the tests needn't know which kind
    // Bob has sent.
    bool IsShown()
    {
        const auto& page = Get<SocialScreenView>();
        return page.giftOverlay->Owner().IsActive() || page.giftOverlayCollect->Owner().IsActive();
    }
};

// Another device may have been first.
TEST_F(GiftOfAFriend, IsNotShownWhenItIsGone)
{
    ComeToIt();
    // Empties the inbox on the server while the window still shows the gift. The tap finds nothing
    // to open, and the bubble has to go.
    Server.Write(Ann, "/inbox/messages", "[]");
    Open();
    const SocialScreenSlotView& window = Get<SocialContactView>().FriendSlot(0);
    EXPECT_TRUE(Game.StepUntil([&] { return !window.giftSpeechBubble->IsActive(); }, 300));
}

// The next day, home opens anew.
TEST_F(GiftOfAFriend, IsShownToAPlayerWhoComesBack)
{
    ComeToIt();
    // Holds the gift back until after the jump in time, so that it arrives in a home that has been
    // opened anew.
    Server.Spoil("UserInboxService.Load", Tests::Fault::Late(std::chrono::milliseconds(300)));
    Open();
    Game.Clock.Advance(std::chrono::hours(24));
    // Losing and regaining the focus is how the game notices that a day has passed. The gift
    // tapped before must survive this and still be shown.
    Game.Root->Stage().Screen.FocusChanged.Raise(false);
    Game.Root->Stage().Screen.FocusChanged.Raise(true);
    EXPECT_TRUE(Game.StepUntil([this] { return IsShown(); }, 300));
}

// Ann taps the gift, goes home and taps Play, all before the server answers. The gift must come
// first and the play popup after it; neither tap may be lost.
TEST_F(GiftOfAFriend, IsShownBeforeTheNextLevel)
{
    ComeToIt();
    Server.Freeze();
    Open();
    // The box must vanish at the tap itself, as the frozen server can't have answered.
    EXPECT_FALSE(Get<SocialContactView>().FriendSlot(0).giftBox->IsActive()) << "the tap seems to do nothing";
    GoTo(MetaScreenId::Home);
    Game.Tap(Game.Home().Play);
    Server.Thaw();
    const auto& popup = Game.Get<PlayPopupView>();
    // Stops at whichever comes first; the next check then tells that it wasn't the popup.
    EXPECT_TRUE(Game.StepUntil([&] { return IsShown() || popup.IsShown(); }, 600));
    EXPECT_FALSE(popup.IsShown());
    Game.FramePause = {};
    Game.Step(120); // until he has had time to look
    // Sends the gift off. The popup has to follow from the earlier tap on Play, which isn't
    // repeated.
    Game.Touch({270, 100}, {270, 100});
    EXPECT_TRUE(Game.StepUntil([&] { return popup.IsShown(); }, 600));
    EXPECT_FALSE(IsShown());
}

TEST_F(FriendsPage, TellsOfASupportGiftBeforeThePlayerCanLeave)
{
    const Online::CustomerSupport gift{.compensation = {{.items = {{Consumable::Coin, 50}}}}};
    Server.PutIntoInbox(Ann, Online::CustomerSupport::TypeId, Engine::ToJson(gift));
    // Delays the answer to the deletion, so the message to Ann can't simply wait for it unnoticed.
    Server.Spoil("UserInboxService.Delete", Tests::Fault::Late(std::chrono::milliseconds(600)));
    ComeHome();
    Game.Tap(Game.Home().Play);
    // Just 30 frames after the tap on Play, the popup has to be up already.
    Game.Step(30);
    EXPECT_TRUE(Get<StatusPopupView>().Owner().IsActive());
}

TEST_F(FriendsPage, TakesTapsSoonThoughTheServerIsSilentAboutASupportGift)
{
    ComeHome();
    const Online::CustomerSupport gift{.compensation = {{.items = {{Consumable::Coin, 50}}}}};
    // The deletion gets no answer at all. Input may be locked for a while when the gift comes, but
    // not until an answer arrives.
    Server.Spoil("UserInboxService.Delete", Tests::Fault::Lost());
    Server.PutIntoInbox(Ann, Online::CustomerSupport::TypeId, Engine::ToJson(gift));
    const auto& input = Get<WorldInputToggler>();
    ASSERT_TRUE(Game.StepUntil([&] { return input.IsAnythingLocked(); }, 600));
    // The lock must be gone within 120 frames of being seen.
    EXPECT_TRUE(Game.StepUntil([&] { return !input.IsAnythingLocked(); }, 120));
}

TEST_F(FriendsPage, ShowsASupportGiftThatComesLaterThanHome)
{
    ComeHome();
    GoTo(MetaScreenId::Social);
    const Online::CustomerSupport gift{.compensation = {{.items = {{Consumable::Coin, 50}}}}};
    Server.PutIntoInbox(Ann, Online::CustomerSupport::TypeId, Engine::ToJson(gift));
    // Makes sure that the gift has reached the game, so that the missing popup below means it is
    // held back and not that it is still on its way.
    ASSERT_TRUE(Game.StepUntil([this] { return Game.Get<SupportCompensation>().IsWaiting(); }, 600));
    Game.Step(30);
    const auto isShown = [this] { return Get<StatusPopupView>().Owner().IsActive(); };
    EXPECT_FALSE(isShown()) << "she is busy";
    GoTo(MetaScreenId::Home);
    EXPECT_TRUE(Game.StepUntil(isShown, 600));
}

// She has opened a gift on another device.
TEST_F(FriendsPage, ShowsAGoldRushAtHomeOfWhichTheServerTells)
{
    ComeHome();
    const auto& home = Get<HomeScreenView>();
    // Rules out a rush that was already running, which would make the later 2 meaningless.
    ASSERT_EQ(home.ShownMultiplier(), 1);
    // The end is stored in milliseconds: now plus 600,000 is ten minutes from now.
    Server.Write(Ann, "/wallet/temporalItems",
                 R"({"6":)" + std::to_string(Game.Clock.UtcNow().UnixMilliseconds() + 600'000) + "}");
    Game.Get<ICurrencyInventory>().Deposit(Consumable::Coin, 1, "test"); // asks for the server's copy
    EXPECT_TRUE(Game.StepUntil([&] { return home.ShownMultiplier() == 2; }, 60 * 60));

    const std::chrono::minutes more(10);
    Game.Get<ICurrencyInventory>().Deposit({Consumable::SocialBooster2, more}, "test");
    Game.Step(60);
    // The new ten minutes must be added to what is left. With 9 minutes remaining the countdown
    // reads about 19; had they replaced the rest, it couldn't exceed 10.
    EXPECT_GT(Game.Home().Play.multiplierView->countdownText->ExpireTimeSpan(), more);
}

// She has played on another device.
TEST_F(FriendsPage, OpensAsSoonAsTheServerKnowsThatThePlayerIsFarEnough)
{
    // Overrides the level 20 of the town with one too low for the page, so it opens locked.
    Settle(Ann, "Ann", 100, 10);
    BeFriends({Meet("Bob", 12)});
    ComeHome();
    GoTo(MetaScreenId::Social);
    const SocialScreenView& page = Get<SocialScreenView>();
    EXPECT_FALSE(page.tabs->Owner().IsActive());
    // Raises the level while the page is open. It has to unlock in place, without Ann leaving and
    // returning.
    Game.Get<ILevelProgressionManager>().SetCurrentLevel(20);
    Game.Step(120);
    EXPECT_TRUE(page.tabs->Owner().IsActive());
    EXPECT_FALSE(Game.Root->Stage().Root().FindInTree<MetaScreenLockedView>(Engine::Inactive::Skip))
        << "the door still covers it";
    EXPECT_EQ(Windows(), std::vector<std::string>{"Bob 12"});
}

TEST_F(FriendsPage, KeepsFriendsLivesUntilThereIsRoomForThem)
{
    const std::int64_t bob = Meet("Bob", 12);
    const std::int64_t cleo = Meet("Cleo", 12);
    BeFriends({bob, cleo});
    // Two lives are waiting on the server, one from each friend, while Ann's own are full.
    Server.Write(Ann, "/gatheredLives",
                 R"({"ids":[{"id":)" + std::to_string(bob) + R"(},{"id":)" + std::to_string(cleo) + "}]}");
    ComeHome();
    GoTo(MetaScreenId::Social);
    const SocialScreenSlotView& window = Get<SocialContactView>().FriendSlot(0);
    ASSERT_TRUE(Game.StepUntil([&] { return window.extraLifeIconDisabled->Owner().IsActive(); }, 600));
    Tap(*window.extraLifeIconDisabled);
    // A tap with full lives must play the notice and leave both gifts where they are, hence the
    // sum of 2.
    EXPECT_TRUE(window.fullLivesAnimation->Owner().IsActive());
    EXPECT_EQ(Game.Get<IExtraLifeManager>().SumExtraLives(), 2);

    auto& lives = Game.Get<LifeManager>();
    // Makes room for exactly two: 3 + 2 = 5.
    lives.SetLife(3);
    // Opens the same tab again, so that the windows take in the changed number of lives.
    OpenTab(SocialTab::Friends);
    ASSERT_TRUE(Game.StepUntil([&] { return window.extraLifeIcon->Owner().IsActive(); }, 600));
    Game.Step(60); // until it has grown
    // One frame between the two taps, so the second life sets off while the first is still flying.
    Tap(*window.extraLifeIcon, 1);
    Tap(*Get<SocialContactView>().FriendSlot(1).extraLifeIcon, 1);
    const LifeBarView& bar = *Get<SocialContactView>().livesPanel->lifeBarView;
    // The bar waits for the lives to land: it still reads 3 right after the taps.
    EXPECT_EQ(bar.Amount().Content, "3");
    Game.Step(120);
    EXPECT_EQ(bar.Amount().Content, "5");
    // The icon must be back at its own size; two overlapping pulses could otherwise leave it
    // swollen.
    EXPECT_FLOAT_EQ(bar.IconRect().Owner().LocalScale.x, 1) << "though the second one came at once";
    EXPECT_EQ(lives.Life(), 5);
    EXPECT_EQ(Game.Get<IExtraLifeManager>().SumExtraLives(), 0);
}

// Four players have caught Ann's pets, but three places exist for revenge. After three choices the
// fourth must be turned away and stay in the row.
TEST_F(FriendsPage, TakesRevengeOnThreeAtMost)
{
    UserInteractionHistoryData history;
    for (const char* name : {"Bob", "Cleo", "Dora", "Emil"})
        history.PlayerPetCatchers.push_back(Meet(name, 12));
    ComeHome();
    Game.Get<IMutableStorage<UserInteractionHistoryData>>().Data() = history;
    GoTo(MetaScreenId::Social);
    OpenTab(SocialTab::Revenge);
    const SocialContactView& page = Get<SocialContactView>();
    // Joins the names of the visible entries in order, with a space after each, so one comparison
    // covers who is there and in which order.
    const auto lured = [&]
    {
        std::string names;
        for (const auto& entry : page.revengeHistoryContactByIndex)
            if (entry->Owner().IsActive())
                names += entry->slotView->playerName->Content + " ";
        return names;
    };
    ASSERT_TRUE(Game.StepUntil([&] { return lured() == "Bob Cleo Dora Emil "; }, 300)) << lured();
    // Takes the second entry rather than the first, so that a gap opens in the middle and has to
    // be closed.
    Tap(*page.revengeHistoryContactByIndex[1]->button, 120);
    EXPECT_EQ(lured(), "Bob Dora Emil ");
    EXPECT_EQ(page.burnContactByIndex[0]->playerName->Content, "Cleo");
    EXPECT_TRUE(page.burnContactByIndex[0]->burnFx->IsActive());
    EXPECT_EQ(Game.Get<SaveLureManager>().FindPetLureTarget()->name, "Cleo");
    // With Cleo gone, the three entries left must stand on the first three places, to within one
    // unit.
    for (const auto& [entry, place] : {std::pair(0, 0), {1, 1}, {2, 2}})
        EXPECT_NEAR(page.revengeHistoryContactByIndex[entry]->Owner().WorldPosition().x,
                    page.revengeHistoryContactLayoutRects[place]->Owner().WorldPosition().x, 1);

    // The row closes up after each choice, so entry 0 is first Bob and then Dora. With Cleo that
    // fills the three places.
    Tap(*page.revengeHistoryContactByIndex[0]->button, 120);
    Tap(*page.revengeHistoryContactByIndex[0]->button, 120);
    EXPECT_EQ(Game.Get<SaveLureManager>().GetRevengeTargets().size(), 3u);
    // Emil is now the first entry, but no place is free: he stays and the popup says why.
    Tap(*page.revengeHistoryContactByIndex[0]->button, 120);
    EXPECT_EQ(lured(), "Emil ");
    EXPECT_TRUE(Get<WorldUIController>().slotsFullPopup->Owner().IsActive());
}

// Ann's own pet is a cat.
TEST_F(FriendsPage, LeadsToWhomThePlayerMayLure)
{
    const std::int64_t bob = Meet("Bob", 12);
    BeFriends({Meet("Cleo", 40, 100), bob});
    ComeHome();
    GoTo(MetaScreenId::Social);
    ASSERT_TRUE(Game.StepUntil([this] { return Windows() == Names{"Cleo 40", "Bob 12"}; }, 600));
    const SocialContactView& page = Get<SocialContactView>();
    const auto& tab = Get<SocialScreenController>();
    OpenTab(SocialTab::Revenge);
    Tap(*page.burnContactByIndex[0]->availableButton);
    EXPECT_EQ(tab.Tab(), SocialTab::Friends);
    // Two friends fill windows 0 and 1, so this is the first free one.
    Tap(*page.FriendSlot(2).availableButton);
    EXPECT_EQ(tab.Tab(), SocialTab::Search) << "there she looks for another friend";

    // Bob is taken now and Cleo has a cat like Ann, so no friend is left to choose. The next free
    // place is number 1.
    Game.Get<SaveLureManager>().AddRevengeTarget(bob);
    OpenTab(SocialTab::Revenge);
    Tap(*page.burnContactByIndex[1]->availableButton);
    EXPECT_EQ(tab.Tab(), SocialTab::Search) << "nobody else has a dog";
}

TEST_F(FriendsPage, OffersNoRevengeThatIsPlannedAlready)
{
    const std::vector<std::int64_t> players = {Meet("Bob", 12), Meet("Cleo", 12)};
    ComeHome();
    Game.Get<SaveLureManager>().AddRevengeTarget(players[0]);
    // Bob is both a planned target and a fresh catcher. He keeps his entry but loses his button,
    // while Cleo, who isn't planned, can be chosen.
    Game.Get<IMutableStorage<UserInteractionHistoryData>>().Data().PlayerPetCatchers = players; // Bob again
    GoTo(MetaScreenId::Social);
    OpenTab(SocialTab::Revenge);
    const auto& lured = Get<SocialContactView>().revengeHistoryContactByIndex;
    ASSERT_TRUE(Game.StepUntil([&] { return lured[1]->Owner().IsActive(); }, 300));
    EXPECT_EQ(lured[0]->slotView->playerName->Content, "Bob");
    EXPECT_FALSE(lured[0]->button->Owner().IsActive());
    EXPECT_TRUE(lured[1]->button->Owner().IsActive());
}

// The server deletes the request, but the answers are lost, so the game reports a failure and
// brings the row back. Declining again, with nothing left to delete, must then end well.
TEST_F(FriendsPage, TurnsAwayWhoAsksThoughTheAnswerGetsLost)
{
    Ask(Meet("Bob", 12));
    ASSERT_TRUE(OpenRequests());
    // Two answers are lost, so a second attempt fails like the first and the error popup does
    // appear.
    Server.Spoil("UserInboxService.Delete", Tests::Fault::Lost(), 2);
    Game.Tap(*FirstRequest()->declineButton);
    EXPECT_FALSE(FirstRequest()->Owner().IsActive()) << "or the next row would come under the next tap";
    // Shows that the server has done its part although the game will report an error.
    ASSERT_TRUE(Game.StepUntil([&] { return Server.Read(Ann, "/inbox/messages") == "[]"; }, 600));
    ASSERT_TRUE(Game.StepUntil([this] { return Game.Get<ErrorPopupView>().IsVisible(); }, 900));
    Game.Step(60); // until it has come in
    Tap(*Game.Get<ErrorPopupView>().continueButton);
    EXPECT_TRUE(FirstRequest()->Owner().IsActive());
    Tap(*FirstRequest()->declineButton);
    EXPECT_TRUE(Game.StepUntil([&] { return !FirstRequest(); }, 600));
}

// Goes through what Ann can ask of the server on this page. Each refusal must show the popup,
// leave the page usable and keep the thing in place, since the next steps use it again.
TEST_F(FriendsPage, SaysWhatTheServerRefuses)
{
    const Ids friends{Meet("Bob", 12), Meet("Cleo", 11)};
    BeFriends(friends);
    Server.Call(friends[0], "FriendService.SendSocialGift", R"({"id":)" + std::to_string(Ann) + "}");
    const std::int64_t dora = Meet("Dora", 30);
    Ask(dora);
    ASSERT_TRUE(OpenRequests());
    Game.Step(60);
    const SocialContactView& page = Get<SocialContactView>();
    auto& told = Game.Get<ErrorPopupView>();
    // The fault is laid right before the tap, so it meets that very call. The 40 frames let the
    // popup come in before it is closed, and the trace names the call if something fails.
    const auto expectRefusal = [&](const Engine::Component& touched, const std::string& call)
    {
        SCOPED_TRACE(call);
        Server.Spoil(call, Tests::Fault::Refused("Gone"));
        Tap(touched, 10);
        ASSERT_TRUE(Game.StepUntil([&] { return told.IsVisible(); }, 120));
        Game.Step(40);
        Tap(*told.continueButton);
        EXPECT_FALSE(told.IsVisible());
    };
    expectRefusal(*FirstRequest()->acceptButton, "FriendService.SendFriendRequest");

    // Fills Dora's house with ids 1001 to 1020, twenty friends. This refusal comes from the
    // server's own rule, not from a fault, and it must be told in its own words.
    std::string others; // have moved in with her
    for (int id = 1001; id <= 1020; ++id)
        others += (others.empty() ? R"({"id":)" : R"(,{"id":)") + std::to_string(id) + "}";
    Server.Write(dora, "/friends", R"({"assignedCount":20,"list":[)" + others + R"(],"pending":[]})");
    Tap(*FirstRequest()->acceptButton, 10);
    ASSERT_TRUE(Game.StepUntil([&] { return told.IsVisible(); }, 120));
    EXPECT_EQ(told.titleText->Content, "This player has no free place");
    Game.Step(40);
    Tap(*told.continueButton);

    expectRefusal(*FirstRequest()->declineButton, "UserInboxService.Delete");
    OpenTab(SocialTab::Friends);
    Game.Step(60);
    // Opening a gift deletes its message, so it is refused by the same call as declining.
    expectRefusal(*page.FriendSlot(0).giftButton, "UserInboxService.Delete");
    Tap(*page.giftButton, 60);
    // Bob, level 12, has the first window; the gift goes to Cleo instead.
    expectRefusal(*page.sendGiftOverlay->Find(friends[1])->contactButton, "FriendService.SendSocialGift");
    Tap(*page.sendGiftOverlay->closeButton);
    Tap(*page.FriendSlot(0).contactButton, 90);
    expectRefusal(*Game.Root->Stage().Root().GetInTree<PlayerProfileView>().removeButton,
                  "FriendService.RemoveFriend");
}

// The same actions as above, tried without a server. Each must be refused on the spot, and none
// may be kept and sent when the connection returns.
TEST_F(FriendsPage, SaysWhatNeedsAConnectionAndSendsNothingOfItLater)
{
    const Ids friends{Meet("Bob", 12), Meet("Cleo", 11)};
    BeFriends(friends);
    Server.Call(friends[0], "FriendService.SendSocialGift", R"({"id":)" + std::to_string(Ann) + "}");
    Ask(Meet("Dora", 30));
    ComeHome();
    GoTo(MetaScreenId::Social);
    const SocialContactView& page = Get<SocialContactView>();
    // The gift, like the request below, must have reached the page before the server stops, or
    // there would be nothing to tap.
    ASSERT_TRUE(Game.StepUntil([&] { return page.FriendSlot(0).giftSpeechBubble->IsActive(); }, 600));
    OpenTab(SocialTab::Requests);
    const auto& requests = Get<SocialContactRequestView>().requestListContainer->Owner();
    ASSERT_TRUE(Game.StepUntil([&] { return requests.FindInTree<FriendRequestItemView>(); }, 600));
    Game.Step(60);
    Server.Stop();
    const auto& connection = Game.Get<Online::IConnectionHandler>();
    ASSERT_TRUE(Game.StepUntil([&] { return !connection.IsConnected(); }, 600));

    auto& told = Game.Get<ErrorPopupView>();
    // No fault is needed here: the game has to say by itself that it isn't connected, within 120
    // frames.
    const auto expectRefusal = [&](const Engine::Component& touched)
    {
        SCOPED_TRACE(touched.Owner().Name);
        Tap(touched, 10);
        ASSERT_TRUE(Game.StepUntil([&] { return told.IsVisible(); }, 120));
        Game.Step(40);
        Tap(*told.continueButton);
        EXPECT_FALSE(told.IsVisible());
    };
    expectRefusal(*requests.GetInTree<FriendRequestItemView>().acceptButton);
    expectRefusal(*requests.GetInTree<FriendRequestItemView>().declineButton);
    OpenTab(SocialTab::Friends);
    Game.Step(60);
    expectRefusal(*page.FriendSlot(0).giftButton);
    // Remembered in order to show that a gift that couldn't be sent costs no coin.
    const int coins = Game.Get<ICurrencyInventory>().Amount(Consumable::SocialCoin);
    ASSERT_EQ(coins, 1) << "a new phone brings no second one";
    Tap(*page.giftButton, 60);
    expectRefusal(*page.sendGiftOverlay->Find(friends[1])->contactButton);
    Tap(*page.sendGiftOverlay->closeButton);
    EXPECT_EQ(Game.Get<ICurrencyInventory>().Amount(Consumable::SocialCoin), coins);
    Tap(*page.FriendSlot(0).contactButton, 90);
    const auto& card = Game.Root->Stage().Root().GetInTree<PlayerProfileView>();
    expectRefusal(*card.removeButton);

    // Marks where the messages after the return begin; earlier ones include legitimate requests
    // and gifts.
    const std::size_t before = Server.Messages().size();
    Server.Start();
    ASSERT_TRUE(Game.StepUntil([&] { return connection.IsConnected(); }));
    // Leaves time for anything that was held back to go out.
    Game.Step(600);
    const Names heard = Server.Messages();
    // "FriendService.Send" matches both friend requests and gifts. Other messages are allowed,
    // since reconnecting sends some.
    for (std::size_t i = before; i < heard.size(); ++i)
        EXPECT_FALSE(heard[i].find("FriendService.Send") != Names::value_type::npos ||
                     heard[i].find("FriendService.Remove") != Names::value_type::npos ||
                     heard[i].find("UserInboxService.Delete") != Names::value_type::npos)
            << heard[i];
}

// Signs in as somebody else in the running game. Friends, requests, last seen levels and the
// friend code of Ann must be gone, though the views stay loaded.
TEST_F(FriendsPage, ForgetsThePlayerBefore)
{
    BeFriends({Meet("Bob", 12)});
    Ask(Meet("Cleo", 40, 100));
    ComeHome();
    GoTo(MetaScreenId::Social);
    ASSERT_TRUE(Game.StepUntil([this] { return Windows() == Names{"Bob 12"}; }, 600));
    OpenTab(SocialTab::Requests);
    const auto& requests = Get<SocialContactRequestView>();
    EXPECT_FALSE(requests.noRequestsDisplay->IsActive());
    OpenTab(SocialTab::Search);
    // A reference to the text on the page, so it follows the change of player. The copy below
    // keeps Ann's code for the comparison.
    const std::string& code = Get<SocialSearchView>().ownCodeText->Content;
    const Engine::Button& share = Get<SocialSearchView>().shareButton->SelfButton();
    // The button becomes usable once the code is there, so an empty text isn't copied.
    ASSERT_TRUE(Game.StepUntil([&] { return share.IsInteractable; }, 600));
    const std::string codeOfAnn = code;

    // Another phone is another player to the server, so the next connection signs in as Dora.
    Game.Get<Online::DeviceIdProvider>().SetDeviceId("Dora's phone");
    Server.Write(Meet("Dora", 20), "/progression/currentLevel", "20");
    Game.Get<Online::ISignInService>().SignOut();
    const Engine::Task<> connecting = Game.Get<Online::IConnectionHandler>().Connect();
    EXPECT_TRUE(Game.StepUntil([this] { return Windows().empty(); }, 1200));
    OpenTab(SocialTab::Requests);
    EXPECT_TRUE(requests.noRequestsDisplay->IsActive());
    // Asks for Bob by his phone, which gives the same id that Meet gave.
    EXPECT_EQ(Game.Get<BackToSocialManager>().LastSeenLevel(Server.PlayerOf("Bob's phone")),
              BackToSocialManager::NeverSeen);
    OpenTab(SocialTab::Search);
    EXPECT_TRUE(Game.StepUntil([&] { return share.IsInteractable && code != codeOfAnn; }, 600)) << code;
}

// The lessons are marked as seen and the wallet on the server is empty. The game must take that as
// spent and not hand out the first coin again.
TEST_F(FriendsPage, GivesNoFirstCoinToANewPhone)
{
    Settle(Ann, "Ann", 100, 17);
    Server.Write(Ann, "/wallet/items", "{}"); // she has spent it
    ComeHome();
    EXPECT_EQ(Game.Get<ICurrencyInventory>().Amount(Consumable::SocialCoin), 0);
}

// Ann hasn't had the lessons, so ComeHome arrives from a won level and waits for a friend's
// profile. A test that calls it has to make a friend first.
class FirstFriend : public FriendsPage
{
protected:
    FirstFriend()
        : FriendsPage(false)
    {
    }

    // Returns as soon as the popup shows. For a test that expects none, the frames are the time in
    // which it must stay away.
    bool IsTold(int frames)
    {
        return Game.StepUntil([this] { return Get<SocialUnlockStatusPopupView>().Owner().IsActive(); },
                              frames);
    }
};

// Follows the lesson from the popup to the last panel and home again, then starts the game anew to
// see that it isn't repeated.
TEST_F(FirstFriend, IsShownOnceAndThePlayerComesHome)
{
    BeFriends({Meet("Bob", 12)});
    ComeHome();
    ASSERT_TRUE(IsTold(1200));
    Game.Step(60);
    Tap(*Get<SocialUnlockStatusPopupView>().continueButton);
    const SocialContactView& page = Get<SocialContactView>();
    for (const auto& panel : {page.tutorial1, page.tutorial3})
    {
        ASSERT_TRUE(Game.StepUntil([&] { return panel->Owner().IsActive(); }, 1200));
        // Touches the panel the moment it appears. It must still be there 30 frames later, and the
        // second touch may then close it.
        Game.Touch({270, 100}, {270, 100}); // she can't have read it yet
        Game.Step(30);
        EXPECT_TRUE(panel->Owner().IsActive());
        Game.Touch({270, 100}, {270, 100});
    }
    ASSERT_TRUE(Game.StepUntil([&] { return page.tutorial4->Owner().IsActive(); }, 600));
    EXPECT_EQ(Windows(), Names{"Bob 12"});
    {
        const auto window = Get<WorldInputToggler>().EnableInput(StateLock::WorldEntry); // that he closes now
    }
    Game.Step(30);
    Tap(*Get<NavBarView>().homeTab->button, 120);
    EXPECT_EQ(Get<MetaNavigationController>().CurrentScreenId(), MetaScreenId::Home);
    EXPECT_FALSE(Get<WorldInputToggler>().IsAnythingLocked());
    // Bob was seen during the lesson, so nothing may call Ann back to the page for him.
    EXPECT_EQ(Game.Get<BackToSocialManager>().CalculateNumAlerts(Game.Get<IFriendManager>().FriendProfiles()),
              0);
    Game.Kill();
    ASSERT_TRUE(Game.StepUntilHome());
    EXPECT_FALSE(IsTold(240));
}

TEST_F(FirstFriend, IsExplainedAgainAfterAKill)
{
    BeFriends({Meet("Bob", 12)});
    ComeHome();
    ASSERT_TRUE(IsTold(1200));
    // Counted once the popup is up, so that a coin given again after the restart would show as one
    // more.
    const int coins = Game.Get<ICurrencyInventory>().Amount(Consumable::SocialCoin);
    Game.Step(60);
    Tap(*Get<SocialUnlockStatusPopupView>().continueButton);
    const SocialContactView& lesson = Get<SocialContactView>();
    ASSERT_TRUE(Game.StepUntil([&] { return lesson.tutorial1->Owner().IsActive(); }, 1200));
    // Ends the game in the middle of the lesson. An unfinished lesson has to start over from its
    // popup.
    Game.Kill();
    ASSERT_TRUE(Game.StepUntilIn("World"));
    EXPECT_TRUE(IsTold(1200));
    EXPECT_EQ(Game.Get<ICurrencyInventory>().Amount(Consumable::SocialCoin), coins);
}

TEST_F(FirstFriend, IsOldNewsOnANewPhone)
{
    // The phone knows of no lesson, but level 100 and three friends show that Ann isn't new to
    // this. Neither the popup nor the booster's panel may appear.
    Settle(Ann, "Ann", 100, 100);
    BeFriends({Meet("Bob", 12), Meet("Cleo", 20), Meet("Dora", 30)});
    ComeHome();
    EXPECT_FALSE(IsTold(600));
    EXPECT_FALSE(Get<SocialContactView>().tutorialBooster1->Owner().IsActive());
}

// Who has played without a connection until now gets several friends at once.
TEST_F(FirstFriend, IsShownAmongSeveralToWhoHadNone)
{
    // Starts without ComeHome, which would wait for a friend: the first run has to come home with
    // none.
    ASSERT_TRUE(Game.Agree() && Game.StepUntilHome());
    BeFriends({Meet("Bob", 12), Meet("Cleo", 20), Meet("Dora", 30)});
    // The friends are written between two runs, so the second start finds three where the first
    // had none.
    Game.Restart();
    ASSERT_TRUE(Game.StepUntilIn("World"));
    EXPECT_TRUE(IsTold(1200));
}

// The same level and empty wallet as on the new phone above, but here the lesson is still due. A
// coin is given, and the kill must neither lose it nor bring a second one.
TEST_F(FirstFriend, LeavesOneCoinThoughTheGameIsKilledMeanwhile)
{
    Settle(Ann, "Ann", 100, 17);
    Server.Write(Ann, "/wallet/items", "{}");
    BeFriends({Meet("Bob", 12)});
    ComeHome();
    Game.Kill();
    ASSERT_TRUE(Game.StepUntilIn("World"));
    EXPECT_EQ(Game.Get<ICurrencyInventory>().Amount(Consumable::SocialCoin), 1);
}

} // namespace Vorsk::World
