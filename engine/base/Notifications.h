#pragma once

#include "engine/base/DateTime.h"

#include <string>
#include <vector>

namespace Engine
{

// Whether the game may post notifications.
enum class NotificationPermission
{
    NotRequested = 0,
    Allowed = 1,
    Denied = 2,
    DeniedDontAskAgain = 3,
    RequestPending = 4,
    NotificationsBlockedForApp = 5
};

struct Notification
{
    int Id = 0; // replaces the one before it that has the same
    std::string Channel{};
    std::string Title{};
    std::string Text{};
    DateTime Time{}; // when the player sees it
};

// What the device shows the player while the game is closed.
class INotificationDevice
{
public:
    virtual ~INotificationDevice() = default;

    // The player can switch each channel off in the device's settings.
    virtual void AddChannel(const std::string& id, const std::string& name,
                            const std::string& description) = 0;
    virtual void Schedule(const Notification& notification) = 0;
    // The scheduled ones, and those that are shown.
    virtual void CancelAll() = 0;

    virtual NotificationPermission Permission() const = 0;
    // The permission is RequestPending until the player has answered.
    virtual void RequestPermission() = 0;
    // The device's own page of settings for the game's notifications.
    virtual void OpenSettings() = 0;
};

// Desktops end a game that is closed, so nobody would remind the player.
class NoNotifications : public INotificationDevice
{
public:
    void AddChannel(const std::string&, const std::string&, const std::string&) override {}
    void Schedule(const Notification&) override {}
    void CancelAll() override {}
    NotificationPermission Permission() const override { return NotificationPermission::DeniedDontAskAgain; }
    void RequestPermission() override {}
    void OpenSettings() override {}
};

// For tests: keeps what is scheduled, and the player answers a request as told.
class ScriptedNotifications final : public INotificationDevice
{
public:
    std::vector<Notification> Scheduled;
    std::vector<std::string> Channels;
    NotificationPermission Status = NotificationPermission::NotRequested;
    int SettingsOpened = 0;

    void AnswerRequest(bool isAllowed)
    {
        Status = isAllowed ? NotificationPermission::Allowed : NotificationPermission::Denied;
    }

    void AddChannel(const std::string& id, const std::string&, const std::string&) override
    {
        Channels.push_back(id);
    }
    void Schedule(const Notification& notification) override
    {
        std::erase_if(Scheduled, [&](const Notification& each) { return each.Id == notification.Id; });
        Scheduled.push_back(notification);
    }
    void CancelAll() override { Scheduled.clear(); }
    NotificationPermission Permission() const override { return Status; }
    void RequestPermission() override { Status = NotificationPermission::RequestPending; }
    void OpenSettings() override { ++SettingsOpened; }
};

} // namespace Engine
