#include "analytics/AbTestingHandler.h"
#include "analytics/GameRoundStatistics.h"
#include "analytics/GameRoundStatisticsApi.h"
#include "analytics/ScriptedPlayer.h"
#include "analytics/SessionIdProvider.h"
#include "analytics/SessionInfoTracker.h"
#include "analytics/TutorialFunnelManager.h"
#include "analytics/events/AbTestTracking.h"
#include "analytics/events/Onboarding.h"
#include "analytics/events/PlayerLifecycle.h"
#include "core/KeyValueStore.h"
#include "core/SharedEngineCallbacks.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Notifications.h"
#include "engine/net/IHttpClient.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

class Sessions : public testing::Test
{
protected:
    void LookAwayFor(std::chrono::nanoseconds time)
    {
        Callbacks.OnFocusedLost.Raise();
        Clock.Advance(time);
        Callbacks.OnFocusedGained.Raise();
    }

    std::string Start()
    {
        return "TrackingService.SessionStart {\"id\":" + std::to_string(Provider.GetSession()) + "}";
    }

    Engine::ManualClock Clock;
    Core::SharedEngineCallbacks Callbacks;
    SessionIdProvider Provider{Clock, Callbacks};
    Tests::ReportedTexts Reported;
    Dorvik::Events::PlayerLifecycle Lifecycle{Reported};
    Tests::ScriptedBackend Backend;
    Tests::EnglishOnAGoodPhone Details;
    Tests::ScriptedApplication Application;
    Engine::ScriptedDevice Phone = Tests::SomePhone();
    Engine::ScriptedNotifications Notifications;
};

TEST_F(Sessions, EndWhenThePlayerStaysAwayForAQuarterOfAnHour)
{
    const std::int64_t first = Provider.GetSession();
    EXPECT_GT(first, 0);
    LookAwayFor(900s);
    EXPECT_EQ(Provider.GetSession(), first);

    std::int64_t told = 0;
    const auto changed = Provider.SessionChangeCallback().Connect([&](std::int64_t id) { told = id; });
    LookAwayFor(901s);
    EXPECT_GT(told, 0);
    EXPECT_NE(told, first);
    EXPECT_EQ(Provider.GetSession(), told);
}

TEST_F(Sessions, AreReportedOnceToAnalyticsAndBackend)
{
    Backend.GoOnline();
    SessionInfoTracker tracker(Lifecycle, Details, Phone, Application, Notifications, Provider, Backend.Rpc,
                               Backend);
    EXPECT_THAT(Reported.Events,
                ElementsAre("PlayerLifecycle 34: language=en deviceTier=Standard brand=Brand model=Phone 3 "
                            "marketingName=Phone 3 os=Android osVersion=Android 14 appVersion=1.24.3"));
    EXPECT_THAT(Backend.Calls, ElementsAre(Start()));

    LookAwayFor(1h);
    EXPECT_THAT(Reported.Events, SizeIs(2));
    EXPECT_THAT(Backend.Calls, ElementsAre(testing::_, Start()));

    Notifications.AnswerRequest(true);
    tracker.AppStart(1'234);
    tracker.AppStart(5'678);
    Reported.Events.erase(Reported.Events.begin(), Reported.Events.begin() + 2);
    EXPECT_THAT(Reported.Events, ElementsAre("PlayerLifecycle 36: loadTime=1234",
                                             "PlayerLifecycle 33: notificationSetting=1"));
}

TEST_F(Sessions, ThatBeginOfflineAreToldToTheBackendAtTheNextConnection)
{
    const SessionInfoTracker tracker(Lifecycle, Details, Phone, Application, Notifications, Provider,
                                     Backend.Rpc, Backend);
    LookAwayFor(1h);
    EXPECT_THAT(Backend.Calls, IsEmpty());
    Backend.GoOnline();
    EXPECT_THAT(Backend.Calls, ElementsAre(Start(), Start()));
    Backend.GoOnline();
    EXPECT_THAT(Backend.Calls, SizeIs(2));
}

TEST(Onboarding, ReportsTheStepsThatHaveANumber)
{
    Tests::ReportedTexts reported;
    Dorvik::Events::Onboarding events(reported);
    TutorialFunnelManager funnel(events);
    std::vector<std::string> errors;
    const Engine::LogSink log([&](Engine::LogLevel, std::string_view line) { errors.emplace_back(line); });

    funnel.TutorialFunnel(TutorialFunnelSteps::PetCutSceneStart, "skipped");
    funnel.LevelTutorialFunnel(1, 0);
    funnel.LevelTutorialFunnel(1, 4);
    funnel.LevelTutorialFunnel(14, 0);
    funnel.ConsumableTutorialFunnel(Online::Consumable::InGameBooster2, 1);
    EXPECT_THAT(
        reported.Events,
        ElementsAre("Onboarding 13: stepId=50 stepName=PetCutSceneStart value=skipped",
                    "Onboarding 13: stepId=0 stepName=Lvl1ClickThroughTakeover value=",
                    "Onboarding 13: stepId=4 stepName=Lvl1FourthMove value=",
                    "Onboarding 13: stepId=1500 stepName=Lvl14FirstMove value=",
                    "Onboarding 13: stepId=1601 stepName=InGameBooster2TutorialBoosterPressed value="));
    EXPECT_THAT(errors, IsEmpty());

    reported.Events.clear();
    funnel.LevelTutorialFunnel(7, 0);
    funnel.LevelTutorialFunnel(30, 0);
    funnel.ConsumableTutorialFunnel(Online::Consumable::Coin, 0);
    EXPECT_THAT(errors, IsEmpty());
    funnel.LevelTutorialFunnel(1, 5);
    EXPECT_THAT(errors, ElementsAre("Tutorial step 5 not found in dictionary"));
    EXPECT_THAT(reported.Events, IsEmpty());
}

TEST(AbTesting, GivesAPlayerOneGroupForGood)
{
    Tests::ReportedTexts reported;
    Dorvik::Events::AbTestTracking events(reported);
    Engine::MemoryPreferences preferences;
    Core::PreferencesKeyValueStore store(preferences);
    AbTestingHandler handler(events, store);
    int levelsRead = 0;
    const auto assigned = handler.GroupAssigned().Connect([&](AbTestGroup) { ++levelsRead; });
    EXPECT_FALSE(handler.HasGroup());

    handler.TryAssignGroup();
    const int group = preferences.GetInt(AbTestingGroupPrefKey);
    EXPECT_TRUE(group >= 1 && group <= 4) << group;
    handler.TryAssignGroup();
    EXPECT_EQ(handler.GetGroup(), static_cast<AbTestGroup>(group));
    EXPECT_EQ(levelsRead, 1);
    EXPECT_THAT(reported.Events, ElementsAre("AbTestTracking 8: abtest=LevelTest1 version=0 casenum=" +
                                             std::to_string(group)));
}

} // namespace Vorsk::Shared

namespace Vorsk::Switcher
{

using namespace std::chrono_literals;

class Rounds : public testing::Test
{
protected:
    Engine::FrameClock Clock;
    Tests::ScriptedApplication Application;
    Engine::ScriptedDevice Phone = Tests::SomePhone();
    GameRoundStatistics Statistics{Clock, Application, Phone};
};

TEST_F(Rounds, CountBoostersContinuesAndTime)
{
    Clock.Step(10s);
    Statistics.NewRound("level", 3, true, false, true);
    Statistics.InGameBooster(2);
    Statistics.InGameBooster(0);
    Statistics.InGameBooster(2);
    Statistics.EndOfGameContinue();
    Statistics.EndOfGameContinue();
    Clock.Step(90s);
    Statistics.LevelFail(0.4f, 3, 0);
    const GameRound& round = Statistics.GameRound();
    EXPECT_EQ(round.PreGameBoostersUsed, 5);
    EXPECT_EQ(round.InGameBoostersUsed, 2049);
    EXPECT_EQ(round.Continues, 2);
    EXPECT_EQ(round.Duration, 90'000);
    EXPECT_EQ(round.RemainingBlockers, 3);

    Statistics.NewRound("level", 3, false, false, false);
    Statistics.LevelCleared(7);
    EXPECT_EQ(round.LevelProgression, 1);
    EXPECT_EQ(round.Moves, 7);
    EXPECT_EQ(round.Continues + round.PreGameBoostersUsed + round.InGameBoostersUsed, 0);
}

struct ScriptedWeb final : Engine::IHttpClient
{
    Engine::Task<Engine::HttpResponse> SendAsync(Engine::HttpRequest request) override
    {
        Request = std::move(request);
        co_return Answer;
    }
    Engine::HttpRequest Request;
    Engine::HttpResponse Answer;
};

TEST_F(Rounds, CanBeUploadedAsAForm)
{
    ScriptedWeb web;
    GameRoundStatisticsApi api([] { return "secret"; }, "https://game", web);
    Statistics.NewRound("7b-level", 3, false, false, false);
    Statistics.LevelFail(0.4f, 3, 0);

    web.Answer = {.Status = 200};
    std::vector<std::string> outcomes;
    const auto record = [&]() -> Engine::Task<>
    {
        try
        {
            outcomes.push_back(co_await api.RecordGameRound(Statistics.GameRound()) ? "taken" : "refused");
        }
        catch (const std::exception& error)
        {
            outcomes.push_back(error.what());
        }
    };
    const Engine::Task<> taken = record();
    EXPECT_EQ(web.Request.Url, "https://game/api/round/record");
    EXPECT_THAT(web.Request.Headers, testing::ElementsAre(testing::Pair("Authorization", "Bearer secret")));
    const std::string boundary = web.Request.ContentType.substr(web.Request.ContentType.find('=') + 1);
    EXPECT_TRUE(web.Request.Body.starts_with("--" + boundary + "\r\n"));
    EXPECT_TRUE(web.Request.Body.ends_with("\r\n--" + boundary + "--\r\n"));
    EXPECT_THAT(web.Request.Body, testing::HasSubstr("name=\"levelProgression\"\r\n\r\n0.4\r\n"));

    web.Answer = {.Status = 500, .Error = "500 Internal Server Error"};
    const Engine::Task<> refused = record();
    web.Answer = {.Error = "No connection"};
    const Engine::Task<> unanswered = record();
    EXPECT_THAT(outcomes, testing::ElementsAre("taken", "refused", "No connection"));
}

} // namespace Vorsk::Switcher
