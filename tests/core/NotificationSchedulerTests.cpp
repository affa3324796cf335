#include "core/DateTimeProvider.h"
#include "core/NotificationManager.h"
#include "core/NotificationScheduler.h"
#include "core/RetentionNotification.h"
#include "core/SharedEngineCallbacks.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Notifications.h"

#include <gtest/gtest.h>

#include <chrono>
#include <stdexcept>

namespace Vorsk::Core
{

namespace
{

using namespace std::chrono_literals;

// On the player's own clock.
Engine::DateTime January(unsigned day, Engine::DateTime::Duration timeOfDay)
{
    return {std::chrono::year(2024) / 1 / static_cast<int>(day), timeOfDay, Engine::DateTimeKind::Local};
}

struct Reminders : testing::Test
{
    Reminders()
    {
        Scheduler.SetupLocalizationText([](const std::string& key) { return key; });
    }

    Engine::ScriptedNotifications Device;
    SharedEngineCallbacks Callbacks;
    Engine::FrameClock Frames;
    NotificationManager Manager{Device, Callbacks, Frames};
    Engine::ManualClock Clock{January(5, 21h).ToUtc()};
    RealDateTimeProvider Dates{Clock};
    NotificationScheduler Scheduler{Manager, Callbacks};
    RetentionNotification Invitations{Scheduler, Dates, Callbacks};
};

} // namespace

TEST_F(Reminders, InviteWhoeverHasLeftToComeBack)
{
    Callbacks.OnFocusedLost.Raise();
    ASSERT_EQ(Device.Scheduled.size(), 4u);
    for (const auto& [index, day] : {std::pair(0, 7u), {1, 10u}, {2, 12u}, {3, 19u}})
        EXPECT_EQ(Device.Scheduled[static_cast<std::size_t>(index)].Time, January(day, 19h));
    EXPECT_EQ(Device.Scheduled[1].Title, "Notifications_ComeBack5DInActiveTitle");
    EXPECT_EQ(Device.Scheduled[1].Text, "Notifications_ComeBack5DInActive");
}

TEST_F(Reminders, LetLateStartsWaitUntilTheNextDay)
{
    using Schedule = void (NotificationScheduler::*)(const Engine::DateTime&);
    const struct
    {
        Schedule Remind;
        Engine::DateTime Start;
        Engine::DateTime Reminder;
    } cases[]{
        {&NotificationScheduler::ScheduleAgilityRaceStart, January(5, 19h + 45min), January(5, 19h + 45min)},
        {&NotificationScheduler::ScheduleAgilityRaceStart, January(5, 21h + 30min + 15s),
         January(6, 19h + 15s)},
        {&NotificationScheduler::ScheduleEnduranceRaceStart, January(30, 19h), January(31, 18h)},
        {&NotificationScheduler::ScheduleDuelRaceStart, January(5, 18h).ToUtc(), January(6, 17h)},
        {&NotificationScheduler::ScheduleFullLifeReached, January(5, 23h), January(5, 23h)},
    };
    for (const auto& [remind, start, reminder] : cases)
    {
        (Scheduler.*remind)(start);
        EXPECT_EQ(Device.Scheduled.back().Time, reminder) << reminder.ToString();
    }
}

TEST_F(Reminders, AreScheduledEachTimeUntilTheyAreRemoved)
{
    const auto remind = [this] { Scheduler.ScheduleDailyMissionReset(January(6, 0h)); };
    Scheduler.QueueNotification(QueueNotificationCategory::WorldMission, remind);
    EXPECT_THROW(Scheduler.QueueNotification(QueueNotificationCategory::WorldMission, remind),
                 std::invalid_argument);
    const auto leaveAndReturn = [this]
    {
        Callbacks.OnFocusedLost.Raise();
        const std::size_t reminders = Device.Scheduled.size();
        Callbacks.OnFocusedGained.Raise();
        return reminders;
    };
    EXPECT_EQ(leaveAndReturn(), 5u) << "the missions and four invitations";
    EXPECT_EQ(leaveAndReturn(), 5u);
    Scheduler.RemoveQueuedNotification(QueueNotificationCategory::WorldMission);
    EXPECT_EQ(leaveAndReturn(), 4u);
}

TEST_F(Reminders, OfEachKindAppear)
{
    Callbacks.OnFocusedLost.Raise();
    for (const auto remind :
         {&NotificationScheduler::ScheduleFullLifeReached, &NotificationScheduler::ScheduleDailyMissionReset,
          &NotificationScheduler::SchedulePetSaveFourHourLeft,
          &NotificationScheduler::SchedulePetLureFourHourLeft, &NotificationScheduler::ScheduleEoCOneDayLeft,
          &NotificationScheduler::ScheduleAgilityRaceStart,
          &NotificationScheduler::ScheduleEnduranceRaceStart, &NotificationScheduler::ScheduleDuelRaceStart})
        (Scheduler.*remind)(January(6, 12h));
    EXPECT_EQ(Device.Scheduled.size(), 12u);
}

} // namespace Vorsk::Core
