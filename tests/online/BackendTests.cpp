#include "ResultOf.h"
#include "engine/base/Json.h"
#include "online/OnlineGame.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Vorsk::Shared::Online
{

namespace
{

using namespace std::chrono_literals;
using Tests::Fault;
using Tests::GameServer;

struct Backend : testing::Test
{
    std::vector<std::string> Calls() const
    {
        std::vector<std::string> calls = Server.Messages();
        std::erase(calls, "ping");
        return calls;
    }

    // Both sides know of the connection.
    bool PlayUntilOnline()
    {
        return Game.PlayUntilConnected() && Game.PlayUntil([this] { return Server.IsOnline(Ann); });
    }

    // The operation is answered, and has sent just this text.
    template <class Request, class Response>
    Response Expect(const std::string& frame, const Operation<Request, Response>& operation,
                    std::type_identity_t<Request> request)
    {
        const std::optional<Result<Response>> result = Game.Finish(operation(request));
        EXPECT_TRUE(result && result->Value) << frame << ": " << (result ? result->ErrorMessage : "no end");
        EXPECT_EQ(Calls().back(), frame);
        return result && result->Value ? *result->Value : Response();
    }

    GameServer Server;
    const GameServer::PlayerId Ann = Server.PlayerOf("Ann's phone");
    const GameServer::PlayerId Bob = Server.PlayerOf("Bob's phone");
    OnlineGame Game{Server};
    IRPCHandler& Rpc = Game.Rpc();
};

TEST_F(Backend, AnswersEveryOperation)
{
    Server.Write(GameServer::World, "/offers/race",
                 R"({"eventId":"race","type":2,"startTime":1,"endTime":4102444800000,"tier":2,)"
                 R"("goalNumberOfLevels":5})");
    Server.Write(Bob, "/inviteCode", R"({"code":"INVBOB","expiryTime":99})");
    ASSERT_TRUE(Game.PlayUntilConnected());
    const WorldEventConfigId race{"race", PluginId::AGILITY_RACE};

    Expect("1:REQ:0:ConsumableService.Load:{}", Rpc.ConsumableService.Load, {});
    const ConsumablesInventory wallet =
        Expect(R"(1:REQ:1:ConsumableService.Append:{"items":{"4":1500,"1":5},"temporalItems":{"1000":60}})",
               Rpc.ConsumableService.Append,
               {{{Consumable::Coin, 1500}, {Consumable::Life, 5}}, {{Consumable::InfiniteLife, 60}}});
    EXPECT_EQ(wallet.items.at(Consumable::Coin), 1500);
    Expect(R"(1:REQ:2:EconomyPluginService.Load:{"id":"summer"})", Rpc.EconomyPluginService.Load, {"summer"});

    Expect(R"(1:REQ:3:FriendService.SendFriendRequest:{"userId":2,"fromCode":true})",
           Rpc.FriendService.SendFriendRequest, {Bob, true});
    const PlayerFriends friends =
        Expect("1:REQ:4:FriendService.LoadFriends:{}", Rpc.FriendService.LoadFriends, {});
    ASSERT_EQ(friends.pending.size(), 1u);
    EXPECT_EQ(friends.pending.front().type, FriendshipType::Code);
    Expect(R"(1:REQ:5:FriendService.RemoveFriend:{"id":2})", Rpc.FriendService.RemoveFriend, {Bob});
    Expect(R"(1:REQ:6:FriendService.RequestSocialGift:{"id":2})", Rpc.FriendService.RequestSocialGift, {Bob});
    Expect(R"(1:REQ:7:FriendService.SendSocialGift:{"id":2})", Rpc.FriendService.SendSocialGift, {Bob});
    const Response stranger = Expect(R"(1:REQ:8:FriendService.AddedToRevengeList:{"id":42})",
                                     Rpc.FriendService.AddedToRevengeList, {42});
    EXPECT_EQ(stranger.error, ErrorCode::NoSuchUser);
    Expect(R"(1:REQ:9:FriendService.GatheredLivesSave:{"ids":[{"id":2},{"id":7}]})",
           Rpc.FriendService.GatheredLivesSave, {{{2}, {7}}});
    EXPECT_EQ(Expect("1:REQ:10:FriendService.GatheredLivesLoad:{}", Rpc.FriendService.GatheredLivesLoad, {})
                  .ids.size(),
              2u);

    Expect("1:REQ:11:InviteCodeService.Create:{}", Rpc.InviteCodeService.Create, {});
    const Response inviter =
        Expect(R"(1:REQ:12:InviteCodeService.Translate:{"code":"INVBOB","expiryTime":0})",
               Rpc.InviteCodeService.Translate, {"INVBOB"});
    EXPECT_EQ(inviter.targetUser.value_or(PlayerId()).id, Bob);

    Expect("1:REQ:13:LevelProgressionService.Save:"
           R"({"currentLevel":12,"endOfContentCurrentLevel":0,"attempt":2,"levelStreak":3})",
           Rpc.LevelProgressionService.Save, {12, 0, 2, 3});
    EXPECT_EQ(
        Expect("1:REQ:14:LevelProgressionService.Load:{}", Rpc.LevelProgressionService.Load, {}).attempt, 2);
    Expect(R"(1:REQ:15:PluginStateService.Load:{"ids":[4,5]})", Rpc.PluginStateService.Load,
           {{PluginId::DUEL, PluginId::ECONOMY}});

    Expect("1:REQ:16:SaveLureService.LureTargets:{}", Rpc.SaveLureService.LureTargets, {});
    Expect("1:REQ:17:SaveLureService.SaveTargets:{}", Rpc.SaveLureService.SaveTargets, {});
    Expect(R"(1:REQ:18:SaveLureService.NotifyLure:{"id":2,"time":5})", Rpc.SaveLureService.NotifyLure,
           {Bob, 5});
    Expect(R"(1:REQ:19:SaveLureService.NotifySave:{"id":2,"time":6})", Rpc.SaveLureService.NotifySave,
           {Bob, 6});

    EXPECT_TRUE(Expect(R"(1:REQ:20:StoreService.Purchase:{"amount":4.99,"currency":"EUR","receipt":"r:1"})",
                       Rpc.StoreService.Purchase, {4.99f, "EUR", "r:1"})
                    .success);
    EXPECT_EQ(Expect("1:REQ:21:StoreService.LoadPurchaseHistory:{}", Rpc.StoreService.LoadPurchaseHistory, {})
                  .numPurchases,
              1);
    Expect(R"(1:REQ:22:TrackingService.SessionStart:{"id":9007199254740993})",
           Rpc.TrackingService.SessionStart, {9007199254740993});

    Server.PutIntoInbox(Ann, 102, R"({"fromUserId":2})");
    const UserInbox inbox =
        Expect(R"(1:REQ:23:UserInboxService.Load:{"position":0})", Rpc.UserInboxService.Load, {});
    ASSERT_EQ(inbox.messages.size(), 1u);
    EXPECT_EQ(inbox.messages.front().type, ReceivedSocialGiftMessage::TypeId);
    EXPECT_EQ(Engine::FromJson<ReceivedSocialGiftMessage>(*inbox.messages.front().content).fromUserId, Bob);
    EXPECT_TRUE(Expect(R"(1:REQ:24:UserInboxService.Delete:{"position":1})", Rpc.UserInboxService.Delete, {1})
                    .success);

    const PlayerAvatar avatar{1, 2, 3, 4, 5, 6, 7, 8, 9};
    const std::string avatarJson =
        R"({"headId":1,"skinToneId":2,"hairId":3,"hairColorId":4,"eyeColorId":5,"eyeBrowId":6,)"
        R"("accessoryId":7,"facialHairId":8,"facialHairColorId":9})";
    Expect("1:REQ:25:UserProfileService.SaveAvatar:" + avatarJson, Rpc.UserProfileService.SaveAvatar, avatar);
    Expect(R"(1:REQ:26:UserProfileService.SaveNameAndAvatar:{"name":"Ann","avatar":)" + avatarJson + "}",
           Rpc.UserProfileService.SaveNameAndAvatar, {"Ann", avatar});
    Expect(R"(1:REQ:27:UserProfileService.SaveName:{"id":1,"name":"Än:n \"A\""})",
           Rpc.UserProfileService.SaveName, {Ann, "Än:n \"A\""});
    Expect(R"(1:REQ:28:UserProfileService.SavePet:)"
           R"({"name":"Rex","type":200,"bodyId":1,"patternId":2,"colorId":3})",
           Rpc.UserProfileService.SavePet, {"Rex", PetType::Dog, 1, 2, 3});
    const UserProfile profile =
        Expect("1:REQ:29:UserProfileService.Load:{}", Rpc.UserProfileService.Load, {});
    EXPECT_EQ(profile.name, "Än:n \"A\"");
    EXPECT_TRUE(Engine::RecordsEqual(profile.avatar, std::optional(avatar)));
    EXPECT_EQ(profile.pet.value_or(PlayerPet()).type, PetType::Dog);
    const UserProfile other = Expect(R"(1:REQ:30:UserProfileService.LoadUserProfile:{"id":2})",
                                     Rpc.UserProfileService.LoadUserProfile, {Bob});
    EXPECT_FALSE(other.pet);

    Expect(R"(1:REQ:31:UserStatisticsService.Append:{"stats":{"5":2,"1":1}})",
           Rpc.UserStatisticsService.Append, {{{Statistic::PetsSaved, 2}, {Statistic::LevelsCleared, 1}}});
    EXPECT_EQ(Expect("1:REQ:32:UserStatisticsService.Load:{}", Rpc.UserStatisticsService.Load, {})
                  .stats.at(Statistic::PetsSaved),
              2);
    Expect(R"(1:REQ:33:UserStatisticsService.LoadUserStats:{"id":2})",
           Rpc.UserStatisticsService.LoadUserStats, {Bob});

    Expect("1:REQ:34:WorldEventDuelService.Progress:"
           R"({"numberOfMoves":20,"level":7,"progressContext":0,"lvGiud":"a-b","lvVersion":3,"petType":100})",
           Rpc.WorldEventDuelService.Progress, {20, 7, ProgressContext::Normal, "a-b", 3, PetType::Cat});
    Expect("1:REQ:35:WorldEventDuelService.GetLevels:{\"levels\":["
           R"({"level":7,"progressContext":0,"lvGiud":"a-b","lvVersion":3,"requestedPetType":200}]})",
           Rpc.WorldEventDuelService.GetLevels, {{{7, ProgressContext::Normal, "a-b", 3, PetType::Dog}}});
    Expect(R"(1:REQ:36:WorldEventLureService.PetLureAttemptByEventId:{"id":"race"})",
           Rpc.WorldEventLureService.PetLureAttemptByEventId, {"race"});
    Expect(R"(1:REQ:37:WorldEventLureService.PetLuredByEventId:{"eventId":"race","userId":2})",
           Rpc.WorldEventLureService.PetLuredByEventId, {"race", Bob});

    const std::string raceJson = R"({"id":"race","type":2})";
    EXPECT_EQ(Expect("1:REQ:38:WorldEventService.Get:" + raceJson, Rpc.WorldEventService.Get, race).tier, 2);
    Expect("1:REQ:39:WorldEventService.Join:" + raceJson, Rpc.WorldEventService.Join, race);
    Expect("1:REQ:40:WorldEventService.Status:" + raceJson, Rpc.WorldEventService.Status, race);
    EXPECT_EQ(Expect(R"(1:REQ:41:WorldEventService.Progress:{"eventId":"race","type":2,"count":4})",
                     Rpc.WorldEventService.Progress, {"race", PluginId::AGILITY_RACE, 4})
                  .items.front()
                  .score,
              4);
    Expect("1:REQ:42:WorldEventService.Loose:" + raceJson, Rpc.WorldEventService.Loose, race);
    Expect("1:REQ:43:WorldEventService.Close:" + raceJson, Rpc.WorldEventService.Close, race);
    Expect(R"(1:REQ:44:AdminService.ResetProgress:{"id":1})", Rpc.AdminService.ResetProgress, {Ann});
}

TEST_F(Backend, TellsWhatHappens)
{
    std::vector<std::string> heard;
    const auto hear = [&](auto& notification)
    { return notification.Connect([&](const auto& payload) { heard.push_back(Engine::ToJson(payload)); }); };
    const Engine::Connection connections[] = {
        hear(Rpc.FriendService.OnFriendOnline),  hear(Rpc.FriendService.OnFriendProgression),
        hear(Rpc.SaveLureService.OnPetLured),    hear(Rpc.TraceService.OnServerLog),
        hear(Rpc.UserInboxService.OnNewMessage), hear(Rpc.WorldEventService.OnUserJoined)};
    ASSERT_TRUE(PlayUntilOnline());

    const std::pair<const char*, const char*> notifications[] = {
        {"FriendService.OnFriendOnline", R"({"id":2,"online":true})"},
        {"FriendService.OnFriendProgression", R"({"id":2,"level":31})"},
        {"SaveLureService.OnPetLured", R"({"byUserId":2,"time":5})"},
        {"TraceService.OnServerLog", R"({"logs":["12:30 up","again"]})"},
        {"UserInboxService.OnNewMessage", R"({"position":8})"},
        {"WorldEventService.UserJoined", R"({"instanceId":"race-1","eventId":"race","userId":2})"}};
    std::vector<std::string> sent;
    for (const auto& [name, payload] : notifications)
    {
        Server.Notify(Ann, name, payload);
        sent.emplace_back(payload);
    }
    EXPECT_TRUE(Game.PlayUntil([&] { return heard.size() == std::size(notifications); }));
    EXPECT_EQ(heard, sent);
}

// Whatever the server does, the call ends with a clear error, and the next one works.
TEST_F(Backend, SurvivesEveryFault)
{
    Game.Speed = 10;
    const struct
    {
        const char* Name;
        Fault What;
        const char* Error;
        bool Disconnects = false;
    } cases[] = {{"late", Fault::Late(10s), "Websocket Timeout"},
                 {"lost", Fault::Lost(), "Websocket Timeout"},
                 {"cut off", Fault::Cut(), "Websocket Timeout", true},
                 {"for another call", Fault::WrongId(), "Websocket Timeout"},
                 {"garbage", Fault::Garbage(), "JSON"},
                 {"oversized", Fault::Oversized(20 << 20), "Websocket Timeout", true},
                 {"refused", Fault::Refused("No: not today"), "No: not today"},
                 {"refused without a word", Fault::Refused(""), "The backend gave no reason"},
                 {"closed", Fault::Closed(1011), "Websocket Timeout", true}};
    for (const auto& [name, fault, error, disconnects] : cases)
    {
        SCOPED_TRACE(name);
        ASSERT_TRUE(Game.PlayUntilConnected());
        bool hasReconnected = false;
        const auto connected =
            Game.Get<IConnectionHandler>().OnConnected.Connect([&] { hasReconnected = true; });
        Server.Spoil("UserProfileService.Load", fault);
        const auto spoiled = Game.Finish(Rpc.UserProfileService.Load({}));
        ASSERT_TRUE(spoiled);
        EXPECT_THAT(spoiled->ErrorMessage, testing::HasSubstr(error));
        EXPECT_FALSE(spoiled->Value);
        if (disconnects)
            ASSERT_TRUE(Game.PlayUntil([&] { return hasReconnected; }));

        ASSERT_TRUE(Game.PlayUntilConnected());
        const auto next = Game.Finish(Rpc.UserProfileService.Load({}));
        ASSERT_TRUE(next && next->Value);
        EXPECT_EQ(next->Value->id, Ann);
    }
    EXPECT_THAT(Game.LogText, testing::HasSubstr("refused UserProfileService.Load: No: not today"));
}

TEST(Answers, AreTakenForNoOtherRecord)
{
    struct Answering final : IRequestSender
    {
        Engine::Task<Result<std::string>> SendTextAsync(std::string_view, std::string) override
        {
            co_return Result<std::string>::Success(Text);
        }
        std::string Text;
    };
    Answering server;
    const auto ask = [&](const char* text)
    {
        server.Text = text;
        return ResultOf(server.SendRequest<ConsumablesInventory>("ConsumableService.Load", Empty()));
    };
    EXPECT_TRUE(ask(R"({"message":"Too many requests"})").IsInDoubt);
    EXPECT_TRUE(ask(R"({"new":1})").Value) << "it is empty, and the server newer";
    EXPECT_EQ(ask(R"({"items":{"4":9},"new":1})").Value->items.at(Consumable::Coin), 9);
    EXPECT_TRUE(ask("{}").Value);
}

TEST_F(Backend, IgnoresWhatIsNoMessage)
{
    ASSERT_TRUE(PlayUntilOnline());
    for (const char* text :
         {"pong", "", ":::::", "FATAL:NOT:0:TraceService.OnServerLog:{}", "1:REQ:0:x:{}", "1:RES:0:x",
          "1:RES:zero:x:{}", "1:ERR:-1:x:", "1:RES:99999999999:x:{}", "1:NOT:0:Unknown.Name:{}",
          "1:NOT:0:TraceService.OnServerLog:{\"logs\":7}", "1:NOT:0:TraceService.OnServerLog:{"})
        Server.SendRaw(Ann, text);
    EXPECT_TRUE(Game.Finish(Rpc.UserProfileService.Load({}))->Value);
}

TEST_F(Backend, IsReachedAgainAfterTheClockWasSetBack)
{
    ASSERT_TRUE(PlayUntilOnline());
    Game.Speed = 10;
    Server.CutStreams();
    ASSERT_TRUE(Game.PlayUntil([&] { return !Game.Get<IConnectionHandler>().IsConnected(); }));
    Game.Clock.SetUtcNow(Game.Clock.UtcNow() - 1h);
    ASSERT_TRUE(Game.PlayUntilConnected());
    EXPECT_TRUE(Game.Finish(Rpc.UserProfileService.Load({}))->Value);
    EXPECT_TRUE(Game.PlayUntil([&] { return Server.Messages().back() == "ping"; })) << "after 15 s";
}

TEST(BackendWithTls, IsReachedOnlyWhenItProvesItsName)
{
    GameServer server(GameServer::Security::Tls);
    OnlineGame stranger{server};
    stranger.Speed = 10;
    EXPECT_TRUE(stranger.PlayUntil([&] { return stranger.LogText.find("certificate") != std::string::npos; }))
        << stranger.LogText;
    EXPECT_FALSE(stranger.Get<IConnectionHandler>().IsConnected());
    EXPECT_TRUE(server.Requests().empty()) << "nothing is said before the certificate is checked";

    OnlineGame game{server, {.TrustedCertificates = server.Certificate()}};
    EXPECT_TRUE(game.PlayUntilConnected()) << game.LogText;
}

// A server that takes connections and never answers, as a half-open connection looks from here.
TEST_F(Backend, IsGivenUpWhenItFallsSilent)
{
    OnlineGame game{Server, {.HandshakeTimeout = 1s, .SilenceTimeout = 1s}};
    game.Speed = 10;
    ASSERT_TRUE(game.PlayUntilConnected());
    Server.Freeze();
    EXPECT_EQ(game.Finish(game.Rpc().UserProfileService.Load({}))->ErrorMessage, "Websocket Timeout");
    EXPECT_TRUE(game.PlayUntil([&] { return !game.Get<IConnectionHandler>().IsConnected(); }));
    EXPECT_EQ(game.Finish(game.Rpc().UserProfileService.Load({}))->ErrorMessage, "Websocket not connected");
    Server.Thaw();
    ASSERT_TRUE(game.PlayUntilConnected());
    EXPECT_TRUE(game.Finish(game.Rpc().UserProfileService.Load({}))->Value);
}

} // namespace
} // namespace Vorsk::Shared::Online
