#include "analytics/FastClock.h"
#include "analytics/Registration.h"
#include "analytics/ScriptedPlayer.h"
#include "analytics/TrackingService.h"
#include "analytics/client/RawEvent.h"
#include "analytics/outside/CrashReportService.h"
#include "analytics/outside/LoggedSdks.h"
#include "analytics/outside/Registration.h"
#include "core/SharedEngineCallbacks.h"
#include "engine/base/Container.h"
#include "engine/base/Json.h"
#include "engine/base/Notifications.h"
#include "online/OnlineGame.h"
#include "tests/backend/IngestionServer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Vorsk::Shared
{

// All services as the application puts them together, and both servers.
TEST(WholeGame, ReportsUnderThePlayerWhoSignsIn)
{
    Tests::GameServer backend;
    Tests::IngestionServer ingestion;
    Online::OnlineGame game(backend);
    game.Environment.DorvikEndpoint = ingestion.Url();
    game.Environment.DorvikAuthToken = "token";

    Tests::FastClock clock;
    Engine::ScriptedDevice phone = Tests::SomePhone();
    const auto install = [&](Engine::ContainerBuilder& builder)
    {
        builder.Instance(std::make_unique<AnalyticsSettings>());
        builder.Instance(clock).As<Engine::IClock>();
        builder.Single<Core::SharedEngineCallbacks>();
        builder.Instance(phone).As<Engine::IDevice>();
        builder.Single<Engine::NoNotifications>().As<Engine::INotificationDevice>();
        builder.Single<Tests::EnglishOnAGoodPhone>().As<ISessionDetails>();
        builder.Single<LoggedAttributionSdk>().As<IAttributionSdk>();
        builder.Single<LoggedAppAnalyticsSdk>().As<IAppAnalyticsSdk>();
        builder.Single<CrashReporting::NoOpCrashReportService>().As<CrashReporting::ICrashReportService>();
        InstallAnalytics(builder);
        InstallOutsideServices(builder);
    };
    Engine::Scope services(install, &game.Get<Engine::Scope>());
    services.Start();
    services.Get<SessionInfoTracker>().AppStart(1'500);
    const Engine::Task<> connecting = game.Get<Online::IConnectionHandler>().Connect();

    EXPECT_TRUE(game.PlayUntil(
        [&]
        {
            services.Tick();
            return ingestion.Events().size() == 3;
        }));
    std::vector<std::int64_t> ids;
    for (const std::string& event : ingestion.Events())
    {
        const auto read = Engine::FromJson<Dorvik::Client::RawEvent>(event);
        ids.push_back(read.id);
        EXPECT_EQ(read.user, backend.PlayerOf("Ann's phone"));
    }
    EXPECT_THAT(ids, testing::UnorderedElementsAre(34, 36, 33));
    EXPECT_TRUE(
        game.PlayUntil([&] { return game.LogText.find("Attribution: started") != std::string::npos; }));
}

} // namespace Vorsk::Shared
