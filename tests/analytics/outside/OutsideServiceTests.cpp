#include "analytics/IEventDispatcherHandler.h"
#include "analytics/LevelParameters.h"
#include "analytics/ScriptedPlayer.h"
#include "analytics/TrackingService.h"
#include "analytics/events/GamePlay.h"
#include "analytics/events/Meta.h"
#include "analytics/events/Onboarding.h"
#include "analytics/events/PlayerLifecycle.h"
#include "analytics/outside/AppAnalyticsEventSender.h"
#include "analytics/outside/AttributionEventSender.h"
#include "analytics/outside/AttributionFunnelLogger.h"
#include "analytics/outside/IAppAnalyticsSdk.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace Vorsk::Shared
{

using testing::ElementsAre;
using testing::IsEmpty;

struct ScriptedAttributionSdk final : IAttributionSdk
{
    void SetCustomerUserId(const std::string& id) override { Calls.push_back("user " + id); }
    void Initialize(const std::string& developerKey) override { Calls.push_back("key " + developerKey); }
    void Start() override { Calls.push_back("start"); }
    void SendEvent(const std::string& name, const Values& values) override
    {
        std::string call = name;
        for (const auto& [key, value] : values)
            call += " " + key + "=" + value.value_or("none");
        Calls.push_back(call);
    }
    std::string DeviceId() const override { return "their-id"; }

    void KnowInstallation(const Values& data) { _conversionDataReceived.Raise(data); }

    std::vector<std::string> Calls;
};

struct ScriptedAppAnalyticsSdk final : IAppAnalyticsSdk
{
    void LogEvent(StandardEvent event, const Parameters& parameters) override
    {
        std::string call(Engine::EnumName(event));
        for (const auto& [parameter, value] : parameters)
            call += " " + std::string(Engine::EnumName(parameter)) + "=" + Engine::ToJson(value);
        Calls.push_back(call);
    }
    std::vector<std::string> Calls;
};

// Events go straight from the groups to the senders.
class OutsideServices : public testing::Test,
                        protected IEventDispatcherHandler,
                        protected Dorvik::Client::IEventProducer
{
protected:
    Engine::Connection Add(std::function<void(const Dorvik::Client::RawEvent&)> dispatcher) override
    {
        return Journaled.Connect(std::move(dispatcher));
    }
    void Submit(std::int64_t id, std::int32_t, std::string, Dorvik::Client::Fields fields) override
    {
        Journaled.Raise({.arg = std::move(fields), .id = id});
    }

    // What the two services hear of a report.
    std::vector<std::string> AttributionOf(const std::function<void()>& report)
    {
        Attribution.Calls.clear();
        AppAnalytics.Calls.clear();
        report();
        return Attribution.Calls;
    }

    enum Reason
    {
        Cleared,
        Failed
    };
    std::vector<std::string> AttributionOfLevelEnd(std::int64_t level, Reason reason,
                                                   bool isEndOfContent = false)
    {
        return AttributionOf([&] { GamePlay.LevelEnd2(1, "id", isEndOfContent, level, reason, 5, 0); });
    }

    Engine::Event<const Dorvik::Client::RawEvent&> Journaled;
    Tests::ReportedTexts Reported;
    Dorvik::Events::PlayerLifecycle Lifecycle{Reported};
    Dorvik::Events::GamePlay GamePlay{*this};
    Dorvik::Events::Meta Meta{*this};
    Dorvik::Events::Onboarding Onboarding{*this};
    Tests::ScriptedSignIn SignIn;
    Tests::ScriptedBackend Backend;
    AnalyticsSettings Settings{.AttributionKey = "developer"};
    ScriptedAttributionSdk Attribution;
    ScriptedAppAnalyticsSdk AppAnalytics;
    AttributionEventSender AttributionSender{Attribution, Settings, Lifecycle, *this, SignIn, Backend};
    AppAnalyticsEventSender AppAnalyticsSender{AppAnalytics, *this};
};

TEST_F(OutsideServices, HearOfLevels)
{
    EXPECT_THAT(AttributionOfLevelEnd(40, Cleared),
                ElementsAre("af_level_achieved af_level=40 af_score=1", "level_40_achieved"));
    EXPECT_THAT(AppAnalytics.Calls, ElementsAre("LevelEnd LevelName=40 Success=\"true\""));
    for (const std::int64_t level : {41, 410})
        EXPECT_THAT(AttributionOfLevelEnd(level, Cleared), testing::SizeIs(1));

    EXPECT_THAT(AttributionOfLevelEnd(40, Cleared, true), testing::SizeIs(1));
    EXPECT_THAT(AppAnalytics.Calls, IsEmpty());

    EXPECT_THAT(AttributionOfLevelEnd(40, Failed), IsEmpty());
    EXPECT_THAT(AppAnalytics.Calls, ElementsAre("LevelEnd LevelName=40 Success=\"false\""));

    EXPECT_THAT(AttributionOf([&] { GamePlay.LevelStart2(1, "id", 1, 0, 12, 0, 0, 0, 0, 0); }), IsEmpty());
    EXPECT_THAT(AppAnalytics.Calls, ElementsAre("LevelStart LevelName=12"));
}

TEST_F(OutsideServices, HearOfTheTutorialAndOfNewNames)
{
    EXPECT_THAT(AttributionOf([&] { Onboarding.TutorialFunnel(0, "First", ""); }), IsEmpty());
    EXPECT_THAT(AppAnalytics.Calls, ElementsAre("TutorialBegin"));
    EXPECT_THAT(AttributionOf([&] { Onboarding.TutorialFunnel(1500, "Last", ""); }),
                ElementsAre("af_tutorial_completion af_tutorial_id=1500 af_content=Last af_success=true"));
    EXPECT_THAT(AppAnalytics.Calls, ElementsAre("TutorialComplete"));
    EXPECT_THAT(AttributionOf(
                    [&]
                    {
                        Meta.UiInteraction("AvatarNameChanged", "Accepted");
                        Meta.UiInteraction("PetNameChanged", "Accepted");
                        Meta.UiInteraction("Play", "Clicked");
                    }),
                ElementsAre("avatar_name_changed", "pet_name_changed"));
}

TEST_F(OutsideServices, HearOfPurchases)
{
    EXPECT_THAT(AttributionOf([&] { Meta.PurchaseCompleted("order", 4, 4.99, "EUR", "coins"); }),
                ElementsAre("af_purchase af_revenue=4.99 af_currency=EUR af_quantity=1 af_content_id=coins "
                            "af_order_id=order af_receipt_id=none"));
    EXPECT_THAT(AppAnalytics.Calls,
                ElementsAre("Purchase Currency=\"EUR\" Value=4.99 TransactionId=\"order\" Items=\"coins\""));

    EXPECT_THAT(AttributionOf([&] { Meta.PurchaseCompleted("order", 4, 4.99, "EUR", std::nullopt); }),
                ElementsAre(testing::HasSubstr("af_content_id=none")));
    EXPECT_THAT(AppAnalytics.Calls, IsEmpty());
}

TEST_F(OutsideServices, KnowWhereAPlayerCameFromOnceTheyAreOnline)
{
    SignIn.SignInAs(7);
    EXPECT_THAT(Attribution.Calls, IsEmpty());
    Backend.GoOnline();
    Backend.GoOnline();
    EXPECT_THAT(Attribution.Calls, ElementsAre("user 7", "key developer", "user 7", "start"));

    Attribution.KnowInstallation({{"campaign", "Spring"},
                                  {"media_source", std::nullopt},
                                  {"is_first_launch", "True"},
                                  {"install_time", "1970-01-02 00:00:00.250"},
                                  {"cost_cents_USD", "12"},
                                  {"af_status", "ORGANIC"}});
    Attribution.KnowInstallation({{"af_status", "Non-organic"}, {"cost_cents_USD", "a lot"}});
    EXPECT_THAT(
        Reported.Events,
        ElementsAre(
            "PlayerLifecycle 32: advertisingId= campaignId= campaignName=Spring mediaSource= "
            "isFirstLaunch=1 installTs=86400250 status=1 costCentsUSD=12 isRetargeting=0 "
            "attributionId=their-id",
            "PlayerLifecycle 32: advertisingId= campaignId= campaignName= mediaSource= isFirstLaunch=0 "
            "installTs=0 status=2 costCentsUSD=0 isRetargeting=0 attributionId=their-id"));
}

} // namespace Vorsk::Shared

namespace Vorsk::Analytics::Api
{

TEST(AttributionFunnel, NamesLevelsAndEditors)
{
    Shared::ScriptedAttributionSdk sdk;
    AttributionFunnelLogger funnel(sdk);
    LevelEndParameters level;
    level.Id = "id";
    level.Level = 9;
    level.Type = LevelType::Grolt;
    level.Reason = LevelEndReason::Quit;
    level.Progress = 0.5f;
    funnel.LevelEnd(level);
    funnel.PlayerPet(EditorStep::Step1, {});
    funnel.PlayerPet(EditorStep::End, {});
    funnel.PlayerPet(
        EditorStep::End,
        Shared::Online::PlayerPet{.type = Shared::Online::PetType::Cat, .patternId = 3, .colorId = 7});
    EXPECT_THAT(sdk.Calls,
                testing::ElementsAre(
                    "level_end level_id=id level_version=0 level_number=9 level_type=2 level_end_reason=2 "
                    "moves_left=0 blockers_left=0 level_duration=0 level_progress=0.5 continues=0",
                    "pet_editor_step_1", "pet_editor_end pet_type=100 pet_pattern=3 pet_color=7"));
}

} // namespace Vorsk::Analytics::Api
