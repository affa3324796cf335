/*
 * Plays the inbox of one player against a test server: gifts are put in on the server, the game
 * plays until it has loaded them, and the tests compare what the handler heard, what the client
 * keeps and what the server still has. The fixture's handler and load counter are tied to the
 * services of one run, so Start must follow each Game.Restart. The server, the list of heard
 * messages and the device's stored data last through restarts.
 */
#include "online/IInboxManager.h"
#include "online/ISignInService.h"
#include "online/OnlineGame.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Vorsk::Shared::Online
{

namespace
{

using testing::ElementsAre;
using Tests::GameServer;

constexpr int giftType = ReceivedSocialGiftMessage::TypeId;

struct InboxOfAnn : testing::Test
{
    InboxOfAnn() { Start(); }

    // What the game registers at each start: a gift of player 7 is taken at once, the others stay.
    void Start()
    {
        // Loads counts from 0 in each run, while Heard goes on, so that a test can see what is
        // told again after a restart.
        Loads = 0;
        Game.Get<IInboxManager>().RegisterHandler<ReceivedSocialGiftMessage>(
            [this](const MessageId& id, const ReceivedSocialGiftMessage& gift)
            {
                Heard.push_back(id.SequenceId);
                return gift.fromUserId == 7;
            });
        Loaded = Game.Get<IInboxManager>().OnInboxLoaded().Connect([this] { ++Loads; });
    }

    // The first message of an inbox gets position 1, the next one 2, and the tests look for these
    // numbers in Heard.
    void Send(int from)
    {
        Server.PutIntoInbox(Ann, giftType, R"({"fromUserId":)" + std::to_string(from) + "}");
    }

    std::vector<std::int64_t> Givers()
    {
        std::vector<std::int64_t> givers;
        for (const auto& [id, gift] : Game.Get<IInboxManager>().Messages<ReceivedSocialGiftMessage>())
            givers.push_back(gift.fromUserId);
        return givers;
    }

    // Counts the requests the server has received since it was made, so a test compares two
    // readings.
    int Asked() const
    {
        return static_cast<int>(
            std::ranges::count_if(Server.Messages(), [](const std::string& message)
                                  { return message.find("UserInboxService.Load") != std::string::npos; }));
    }

    GameServer Server;
    const GameServer::PlayerId Ann = Server.PlayerOf("Ann's phone");
    OnlineGame Game{Server};
    std::vector<std::int64_t> Heard;
    int Loads = 0;
    Engine::Connection Loaded;
};

TEST_F(InboxOfAnn, HearsOfEachMessageOnceARun)
{
    Send(5);
    ASSERT_TRUE(Game.PlayUntil([&] { return Loads == 1; }));
    Send(6);
    ASSERT_TRUE(Game.PlayUntil([&] { return Loads == 2; }));
    EXPECT_THAT(Heard, ElementsAre(1, 2));
    EXPECT_THAT(Givers(), ElementsAre(5, 6));

    IInboxManager& inbox = Game.Get<IInboxManager>();
    // This handler would take all gifts if it replaced the first one. It must change nothing: gift
    // 3 is still told to the first.
    inbox.RegisterHandler<ReceivedSocialGiftMessage>([](const MessageId&, const auto&) { return true; });
    const Engine::Task<bool> first = inbox.FetchMessages();
    const Engine::Task<bool> second = inbox.FetchMessages();
    ASSERT_TRUE(Game.PlayUntil([&] { return first.IsDone() && second.IsDone(); }));
    // Two fetches that overlap and bring nothing new still report a load each, so Loads goes from
    // 2 to 4.
    EXPECT_EQ(Loads, 4);
    const int asked = Asked();
    // Position 2 is known already, so this notice must cause no request. The gift of player 8 gets
    // position 3 and causes the single one that is counted below.
    Server.Notify(Ann, "UserInboxService.OnNewMessage", R"({"position":2})");
    Send(8);
    ASSERT_TRUE(Game.PlayUntil([&] { return Loads == 5; }));
    EXPECT_EQ(Asked(), asked + 1) << "nobody asks for what is known";
    EXPECT_THAT(Heard, ElementsAre(1, 2, 3)) << "the first handler stays";

    Game.Restart();
    Start();
    ASSERT_TRUE(Game.PlayUntil([&] { return Loads == 1; }));
    EXPECT_THAT(Heard, ElementsAre(1, 2, 3, 1, 2, 3));
}

TEST_F(InboxOfAnn, DeletesWhatIsHandledAndForgetsThatItWasSeen)
{
    Send(5);
    ASSERT_TRUE(Game.PlayUntil([&] { return Loads == 1; }));
    Send(7);
    // Both gifts are heard, but the handler takes the one from player 7, so only that of player 5
    // is left.
    ASSERT_TRUE(Game.PlayUntil([&] { return Heard.size() == 2 && Givers().size() == 1; }));

    const MessageId left{giftType, 1};
    Game.Get<IInboxManager>().MarkMessageAsSeen(left);
    Game.Restart();
    Start();
    IInboxManager& inbox = Game.Get<IInboxManager>();
    EXPECT_TRUE(inbox.HasSeenMessage(left));
    // Finish gives an empty optional when the task does not end in time. Comparing with false
    // therefore also proves that it ended.
    EXPECT_EQ(Game.Finish(inbox.DeleteMessage(left)), false) << "no connection yet";
    EXPECT_TRUE(inbox.HasSeenMessage(left));
    ASSERT_TRUE(Game.PlayUntil([&] { return Loads == 1; }));
    EXPECT_EQ(Game.Finish(inbox.DeleteMessage(left)), true);
    EXPECT_FALSE(inbox.HasSeenMessage(left));
    EXPECT_FALSE(inbox.Message<ReceivedSocialGiftMessage>(left));
    // The gift of player 7 must be gone from the server too, though no test code deletes it: the
    // handler's true is enough.
    EXPECT_EQ(Server.Read(Ann, "/inbox"), R"({"messages":[]})");
}

TEST_F(InboxOfAnn, ForgetsWhatAnotherDeviceHasDeleted)
{
    Send(5);
    ASSERT_TRUE(Game.PlayUntil([&] { return Loads == 1; }));
    Server.Call(Ann, "UserInboxService.Delete", R"({"position":1})");
    IInboxManager& inbox = Game.Get<IInboxManager>();
    inbox.MarkMessageAsSeen({giftType, 1});
    // The message is no longer on the server, so the deletion fails, but the client drops its own
    // copy all the same.
    EXPECT_EQ(Game.Finish(inbox.DeleteMessage({giftType, 1})), false);
    EXPECT_THAT(Givers(), ElementsAre());
    EXPECT_TRUE(inbox.HasSeenMessage({giftType, 1})) << "a server that has only failed would send it again";
}

TEST_F(InboxOfAnn, LooksAgainWhenTheAnswerIsLost)
{
    Game.Speed = 20;
    // The fault is in place before the test plays a frame, so that the first load can meet it.
    // Speed shortens the wait for the time-out.
    Server.Spoil("UserInboxService.Load", Tests::Fault::Lost());
    Send(5);
    EXPECT_TRUE(Game.PlayUntil([&] { return Loads > 0; }));
    EXPECT_THAT(Givers(), ElementsAre(5));
}

TEST_F(InboxOfAnn, GoesOnAfterAMessageThatCannotBeRead)
{
    // The unreadable message takes position 1 and never reaches the handler, so the gift after it
    // is heard as 2.
    Server.PutIntoInbox(Ann, giftType, R"("a text in place of a gift")");
    Send(5);
    ASSERT_TRUE(Game.PlayUntil([&] { return Loads > 0; }));
    EXPECT_THAT(Heard, ElementsAre(2));
    EXPECT_THAT(Givers(), ElementsAre(5));
}

// Positions of one player mean nothing in the inbox of another.
TEST_F(InboxOfAnn, StartsAnewForAnotherPlayer)
{
    Send(5);
    Send(6);
    ASSERT_TRUE(Game.PlayUntil([&] { return Givers().size() == 2; }));

    const auto bob = Server.PlayerOf("Bob's phone");
    // Bob's first gift has position 1, while Ann's inbox has come to 2. A client that kept Ann's
    // position would take it for known.
    Server.PutIntoInbox(bob, giftType, R"({"fromUserId":9})");
    Game.Preferences.SetString("DeviceId", "Bob's phone");
    Game.Get<ISignInService>().SignOut();
    const Engine::Task<> connecting = Game.Get<IConnectionHandler>().Connect();
    ASSERT_TRUE(Game.PlayUntil([&] { return Heard.size() == 3; }));
    EXPECT_THAT(Givers(), ElementsAre(9));
}

} // namespace
} // namespace Vorsk::Shared::Online
