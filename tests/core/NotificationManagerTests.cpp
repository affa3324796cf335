#include "core/NotificationManager.h"
#include "core/SharedEngineCallbacks.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Notifications.h"

#include <gtest/gtest.h>

#include <chrono>

namespace Vorsk::Core
{

namespace
{

using Engine::NotificationPermission;

struct NotificationManagerTest : testing::Test
{
    Engine::ScriptedNotifications Device;
    SharedEngineCallbacks Callbacks;
    Engine::FrameClock Clock;
    NotificationManager Manager{Device, Callbacks, Clock};
};

} // namespace

TEST_F(NotificationManagerTest, WaitsForThePlayersAnswerAndAsksOnlyOnce)
{
    EXPECT_TRUE(Manager.ShouldRequestUserPermission());
    const Engine::Task<> request = Manager.RequestUserPermission(false);
    Clock.Step(std::chrono::milliseconds(16));
    EXPECT_FALSE(request.IsDone() || Manager.ShouldRequestUserPermission());
    Device.AnswerRequest(false);
    Clock.Step(std::chrono::milliseconds(16));
    EXPECT_TRUE(request.IsDone());
    EXPECT_FALSE(Manager.ShouldRequestUserPermission() || Manager.HasNotificationsPermissions());
}

TEST_F(NotificationManagerTest, OpensTheDevicesSettingsWhereOnlyTheyCanChangeTheAnswer)
{
    Device.Status = NotificationPermission::NotificationsBlockedForApp;
    EXPECT_TRUE(Manager.ShouldRequestUserPermission());
    EXPECT_TRUE(Manager.RequestUserPermission(false).IsDone());
    Device.Status = NotificationPermission::Denied;
    EXPECT_TRUE(Manager.RequestUserPermission(true).IsDone());
    EXPECT_EQ(Device.SettingsOpened, 2);
}

TEST_F(NotificationManagerTest, KeepsTheLastReminderUntilThePlayerIsBack)
{
    const Engine::DateTime time = Engine::DateTime::FromUnixMilliseconds(1'700'000'000'000);
    Manager.ScheduleSimpleNotification("Lives", "are full", time);
    Manager.ScheduleSimpleNotification("Race", "starts", time);
    ASSERT_EQ(Device.Scheduled.size(), 1u);
    EXPECT_EQ(Device.Scheduled[0].Title, "Race");
    EXPECT_EQ(Device.Scheduled[0].Time, time);
    EXPECT_EQ(Device.Scheduled[0].Time.Kind(), Engine::DateTimeKind::Local);
    Callbacks.OnFocusedGained.Raise();
    EXPECT_TRUE(Device.Scheduled.empty());
}

} // namespace Vorsk::Core
