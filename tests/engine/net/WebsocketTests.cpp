/*
 * Drives a websocket against the fixture's game server and compares the events it raises with an
 * expected list. The handlers write them into Happened in the order in which they come. Open,
 * error and close arrive with a delivery of the main worker, which PlayUntil makes again and
 * again, but messages come only from DispatchMessages. A typical test opens the connection,
 * disturbs it from the server's side or through a clock that pretends sleep, and then waits for an
 * end state.
 */
#include "engine/net/NetworkFixture.h"
#include "engine/net/Websocket.h"

#include <gmock/gmock.h>

#include <atomic>
#include <chrono>
#include <memory>
#include <optional>
#include <vector>

namespace Engine
{
namespace
{

using testing::ElementsAre;
using testing::StartsWith;

// The phone may sleep, and with it all timers.
struct PhoneClock final : IClock
{
    // Raising Slept makes the time jump as after a sleep: this clock has gone on, while the timers
    // have not run down.
    std::chrono::nanoseconds Monotonic() const override { return SystemClock().Monotonic() + Slept.load(); }
    DateTime UtcNow() const override { return DateTime::UtcNow(); }
    std::chrono::minutes LocalOffset() const override { return {}; }

    std::atomic<std::chrono::nanoseconds> Slept = {};
};

// A player's websocket; what it raises is written down.
struct WebsocketTest : NetworkTest
{
    WebsocketTest()
    {
        _connections.push_back(Socket->OnOpen.Connect([this] { Happened.push_back("open"); }));
        _connections.push_back(Socket->OnError.Connect(
            [this](std::string_view error) { Happened.push_back("error: " + std::string(error)); }));
        _connections.push_back(Socket->OnClose.Connect(
            [this](WebsocketCloseCode code)
            { Happened.push_back("close " + std::to_string(static_cast<int>(code))); }));
        _connections.push_back(Socket->OnMessage.Connect([this](std::string_view text)
                                                         { Happened.push_back(std::string(text)); }));
        Socket->SetHeaders({{"Authorization", "Bearer " + Server.TokenOf(Player)}});
    }

    bool Open()
    {
        Socket->Connect();
        // The server must know the player too, because tests go on to send to its stream or to cut
        // it.
        return PlayUntil([&] { return Socket->State() == WebsocketState::Open && Server.IsOnline(Player); });
    }

    bool HasEnded() const
    {
        return Socket->State() == WebsocketState::Closed || Socket->State() == WebsocketState::Aborted;
    }

    std::vector<std::string> TakeHappened() { return std::exchange(Happened, {}); }

    const GameServer::PlayerId Player = Server.PlayerOf("phone");
    // Declared before the socket, and so still alive while that is destroyed.
    std::vector<std::string> Happened;
    const std::shared_ptr<PhoneClock> Clock = std::make_shared<PhoneClock>();
    std::optional<Websocket> Socket{std::in_place, Net, Server.StreamUrl(), Clock};

private:
    std::vector<Connection> _connections;
};

TEST_F(WebsocketTest, MessagesWaitForTheirDispatchAndKeepTheirOrder)
{
    ASSERT_TRUE(Open());
    Socket->Send("ping");
    Socket->Send("1:REQ:0:FriendService.GatheredLivesLoad:{}");
    Socket->Send("ping");
    ASSERT_TRUE(PlayUntil([&] { return Server.Messages().size() == 3; }));
    // Gives the answers time to arrive, so that their absence after the delivery shows that they
    // wait for DispatchMessages.
    std::this_thread::sleep_for(20ms);
    Main.Deliver();
    EXPECT_THAT(TakeHappened(), ElementsAre("open"));

    ASSERT_TRUE(PlayUntil(
        [&]
        {
            Socket->DispatchMessages();
            return Happened.size() == 3;
        }));
    EXPECT_THAT(Happened,
                ElementsAre("pong", R"(1:RES:0:FriendService.GatheredLivesLoad:{"ids":[]})", "pong"));
}

TEST_F(WebsocketTest, AHandlerThatFailsEndsOnlyItsOwnMessage)
{
    const Connection failing =
        Socket->OnMessage.Connect([](std::string_view) { throw std::runtime_error("No"); });
    ASSERT_TRUE(Open());
    Socket->Send("ping");
    Socket->Send("ping");
    EXPECT_TRUE(PlayUntil(
        [&]
        {
            Socket->DispatchMessages();
            // One open and two pongs. The second pong is written only if the exception neither
            // leaves DispatchMessages nor drops the rest of the queue.
            return Happened.size() == 3;
        }));
}

TEST_F(WebsocketTest, EveryAttemptEndsAndCanBeFollowedByAnother)
{
    struct Case
    {
        const char* Name;
        std::function<void()> Prepare;
        const char* Error;
    };
    const Case cases[] = {
        {"refused", [&] { Server.Spoil("/v1/stream", Fault::Refused("", 401)); },
         "error: Opening the websocket failed: 401 Unauthorized"},
        {"cut", [&] { Server.Spoil("/v1/stream", Fault::Cut()); }, "error: Opening the websocket failed: "},
        {"server gone", [&] { Server.Stop(); }, "error: Connecting failed: Connection refused"},
    };
    for (const Case& attempt : cases)
    {
        SCOPED_TRACE(attempt.Name);
        attempt.Prepare();
        Socket->Connect();
        EXPECT_EQ(Socket->State(), WebsocketState::Connecting);
        ASSERT_TRUE(PlayUntil([&] { return HasEnded(); }));
        EXPECT_EQ(Socket->State(), WebsocketState::Aborted);
        // A failed attempt raises an error and then 1006, the code that stands for a connection
        // lost without a close frame.
        EXPECT_THAT(TakeHappened(), ElementsAre(StartsWith(attempt.Error), "close 1006"));
    }
    Server.Start();
    EXPECT_TRUE(Open());
    EXPECT_THAT(Happened, ElementsAre("open"));
}

TEST_F(WebsocketTest, AnAttemptEndsWhenTheServerNeverAnswers)
{
    NetworkSettings settings = SettingsFor(Server);
    settings.HandshakeTimeout = 1s;
    Network impatient(Main, settings);
    // The new socket has neither the handlers nor the header of the fixture, so the test looks
    // only at its state.
    Socket.emplace(impatient, Server.StreamUrl());
    Server.Freeze();
    Socket->Connect();
    EXPECT_TRUE(PlayUntil([&] { return HasEnded(); }));
    Server.Thaw();
    // The socket uses the local network and has to go before it; the fixture's own destructor
    // would come too late.
    Socket.reset();
}

TEST_F(WebsocketTest, AHeaderThatIsNotValidFailsTheAttempt)
{
    Socket->SetHeaders({{"Cookie", "a\nb"}});
    Socket->Connect();
    ASSERT_TRUE(PlayUntil([&] { return HasEnded(); }));
    EXPECT_THAT(Happened, ElementsAre("error: The address or a header is not valid", "close 1006"));
    EXPECT_TRUE(Server.Requests().empty());
}

TEST_F(WebsocketTest, TellsHowAnOpenConnectionEnded)
{
    struct Case
    {
        const char* Name;
        std::function<void()> End;
        const char* Close;
    };
    // The limits come from SettingsFor: 10001 characters are one too many for MaxReceivedSize, and
    // the frozen server has to be given up for its silence, with a SilenceTimeout of 2s.
    const Case cases[] = {
        {"closed normally", [&] { Server.CloseStreams(1000); }, "close 1000"},
        {"closed with a code", [&] { Server.CloseStreams(4001); }, "close 4001"},
        {"closed without hanging up", [&] { Server.CloseStreamsAndStay(4001); }, "close 4001"},
        {"cut", [&] { Server.CutStreams(); }, "close 1006"},
        {"message too long", [&] { Server.SendRaw(Player, std::string(10001, 'x')); }, "close 1006"},
        {"server gone", [&] { Server.Stop(); }, "close 1006"},
        {"server silent", [&] { Server.Freeze(); }, "close 1006"},
    };
    for (const Case& ending : cases)
    {
        SCOPED_TRACE(ending.Name);
        ASSERT_TRUE(Open());
        ending.End();
        ASSERT_TRUE(PlayUntil([&] { return HasEnded(); }));
        // Unlike a failed attempt, the loss of an open connection raises no error event.
        EXPECT_THAT(TakeHappened(), ElementsAre("open", ending.Close));
        Server.Stop();
        Server.Start();
    }
}

TEST_F(WebsocketTest, AQuietConnectionStaysOpen)
{
    ASSERT_TRUE(Open());
    // Longer than the SilenceTimeout of 2s: a live server without messages must not count as
    // silent.
    std::this_thread::sleep_for(3s);
    Main.Deliver();
    EXPECT_EQ(Socket->State(), WebsocketState::Open);
}

// Nobody knows what became of the old one meanwhile.
TEST_F(WebsocketTest, ANewConnectionFollowsANightInThePocket)
{
    ASSERT_TRUE(Open());
    Clock->Slept = 9h;
    Socket->DispatchMessages();
    ASSERT_TRUE(PlayUntil([&] { return HasEnded(); }));
    EXPECT_THAT(TakeHappened(), ElementsAre("open", "close 1000")) << "a failure would hold up the next one";

    // The clock stays 9h ahead, which must not end the new connection as well.
    ASSERT_TRUE(Open());
    Server.SendRaw(Player, "hello");
    ASSERT_TRUE(PlayUntil(
        [&]
        {
            Socket->DispatchMessages();
            return Happened.size() > 1;
        }));
    EXPECT_THAT(Happened, ElementsAre("open", "hello"));
}

TEST_F(WebsocketTest, AServerThatHangsUpOnASleepingPhoneIsNoFailure)
{
    for (const bool looksFirst : {false, true}) // or hears of the end before it looks for messages
    {
        ASSERT_TRUE(Open());
        Server.CutStreams();
        std::this_thread::sleep_for(100ms); // until the network knows
        // Added, not set: the second round needs a jump of its own, from 1min to 2min.
        Clock->Slept = Clock->Slept.load() + 1min;
        // Looking first meets the jump of the clock before the cut is delivered; otherwise
        // PlayUntil delivers first. Without the sleep the same cut gives 1006.
        if (looksFirst)
            Socket->DispatchMessages();
        ASSERT_TRUE(PlayUntil([&] { return HasEnded(); }));
        EXPECT_THAT(TakeHappened(), ElementsAre("open", "close 1000")) << "looks first: " << looksFirst;
    }
}

// It would wake the phone again and again.
TEST_F(WebsocketTest, NoConnectionOutlastsALongStayInTheBackground)
{
    ASSERT_TRUE(Open());
    Clock->Slept = 1h;
    // DispatchMessages isn't called here, so the connection has to end without anybody looking for
    // messages.
    EXPECT_TRUE(PlayUntil([&] { return HasEnded() && !Server.IsOnline(Player); }));
    EXPECT_THAT(TakeHappened(), ElementsAre("open", "close 1000")) << "a failure would hold up the next one";
}

TEST_F(WebsocketTest, ClosingEndsAfterTheCloseEvent)
{
    EXPECT_TRUE(Socket->CloseAsync().IsDone());

    ASSERT_TRUE(Open());
    const Task<> closing = Socket->CloseAsync();
    EXPECT_EQ(Socket->State(), WebsocketState::Closing);
    ASSERT_TRUE(PlayUntil([&] { return closing.IsDone(); }));
    EXPECT_EQ(Socket->State(), WebsocketState::Closed);
    EXPECT_THAT(TakeHappened(), ElementsAre("open", "close 1000"));

    ASSERT_TRUE(Open());
    // A frozen server doesn't answer the close, so the wait has to end by itself. The code is
    // still 1000, as the close was wanted.
    Server.Freeze();
    const Task<> closingUnanswered = Socket->CloseAsync();
    ASSERT_TRUE(PlayUntil([&] { return closingUnanswered.IsDone(); }));
    EXPECT_THAT(TakeHappened(), ElementsAre("open", "close 1000"));

    // The server is still frozen, so the attempt can't open before it is given up. It ends without
    // an error event.
    Socket->Connect();
    const Task<> givingUp = Socket->CloseAsync();
    ASSERT_TRUE(PlayUntil([&] { return givingUp.IsDone(); }));
    EXPECT_THAT(TakeHappened(), ElementsAre("close 1000"));
    Server.Thaw();
}

TEST_F(WebsocketTest, AWantedCloseIsNormalWhenTheServerCutsTheConnection)
{
    Server.CutWhoeverCloses();
    ASSERT_TRUE(Open());
    const Task<> closing = Socket->CloseAsync();
    ASSERT_TRUE(PlayUntil([&] { return closing.IsDone(); }));
    EXPECT_THAT(TakeHappened(), ElementsAre("open", "close 1000"));
}

TEST_F(WebsocketTest, ACloseHandlerMayConnectAgain)
{
    // Connects from inside the close event, so the socket must be ready for a new attempt by the
    // time it raises that event.
    const Connection again = Socket->OnClose.Connect([&](WebsocketCloseCode) { Socket->Connect(); });
    ASSERT_TRUE(Open());
    const Task<> closing = Socket->CloseAsync();
    ASSERT_TRUE(PlayUntil([&] { return Happened.size() == 3; }));
    // Done although the socket is open again: the task follows the close event, not the current
    // state.
    EXPECT_TRUE(closing.IsDone());
    EXPECT_THAT(Happened, ElementsAre("open", "close 1000", "open"));
}

TEST_F(WebsocketTest, NothingIsRaisedAfterItsEnd)
{
    ASSERT_TRUE(Open());
    Server.CloseStreams(1000);
    // Time for the close to reach the main worker's queue, from which it must not be raised once
    // the socket is gone.
    std::this_thread::sleep_for(50ms);
    Socket.reset();
    Main.Deliver();
    EXPECT_THAT(Happened, ElementsAre("open"));
}

TEST_F(WebsocketTest, AConnectionClosesWithItsWebsocket)
{
    ASSERT_TRUE(Open());
    const Task<> closing = Socket->CloseAsync();
    Socket.reset();
    EXPECT_TRUE(PlayUntil([&] { return !Server.IsOnline(Player); }));
    // With the socket gone the task stays undone, so whoever awaited it would not be resumed.
    EXPECT_FALSE(closing.IsDone());
}

} // namespace
} // namespace Engine
