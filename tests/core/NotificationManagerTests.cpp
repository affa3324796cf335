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

TEST_F(NotificationManagerTest, KeepsTheLastReminderOfEachKindUntilThePlayerIsBack)
{
    const Engine::DateTime time = Engine::DateTime::FromUnixMilliseconds(1'700'000'000'000);
    Manager.ScheduleSimpleNotification(0, "Lives", "are full", time);
    Manager.ScheduleSimpleNotification(1, "Race", "starts", time);
    Manager.ScheduleSimpleNotification(0, "Lives", "are full soon", time);
    ASSERT_EQ(Device.Scheduled.size(), 2u);
    EXPECT_EQ(Device.Scheduled[0].Title, "Race");
    EXPECT_EQ(Device.Scheduled[1].Text, "are full soon");
    EXPECT_EQ(Device.Scheduled[1].Time, time);
    EXPECT_EQ(Device.Scheduled[1].Time.Kind(), Engine::DateTimeKind::Local);
    Callbacks.OnFocusedGained.Raise();
    EXPECT_TRUE(Device.Scheduled.empty());
}

TEST_F(NotificationManagerTest, ForgetsTheRemindersOfARunThatTheDeviceHasEnded)
{
    Manager.ScheduleSimpleNotification(0, "Lives", "are full", {});
    const NotificationManager next(Device, Callbacks, Clock);
    EXPECT_TRUE(Device.Scheduled.empty());
}

} // namespace Vorsk::Core
