/*
 * Gives callers one method for each event, so that a forgotten value fails to compile and the keys
 * are spelt in one place. The class derives privately from EventGroup, so callers reach the named
 * methods through it but not the Submit beneath them.
 */
#pragma once

#include "analytics/events/EventGroup.h"

namespace Vorsk::Dorvik::Events
{

// Starts of the app, sessions, sign-ins and where the player came from.
class PlayerLifecycle final : EventGroup
{
public:
    // Passes the producer and the group's name to the base; the class adds no fields of its own.
    explicit PlayerLifecycle(Client::IEventProducer& eventProducer)
        : EventGroup(eventProducer, "PlayerLifecycle")
    {
    }

    void AppStart2(std::int64_t loadTime);
    void AppStartTime(std::int64_t duration);
    void AttributionInfo(Text advertisingId, Text campaignId, Text campaignName, Text mediaSource,
                         std::int64_t isFirstLaunch, std::int64_t installTs, std::int64_t status,
                         std::int64_t costCentsUSD, std::int64_t isRetargeting);
    // AttributionEventSender uses this one to report the installation data that comes back from
    // the attribution service.
    void AttributionInfo2(Text advertisingId, Text campaignId, Text campaignName, Text mediaSource,
                          std::int64_t isFirstLaunch, std::int64_t installTs, std::int64_t status,
                          std::int64_t costCentsUSD, std::int64_t isRetargeting, Text attributionId);
    void AttributionLink(Text channel, Text campaignId, Text adset, double acquisitionCost, Text campaignName,
                         Text pId);
    void Login(Text appVersion, Text country);
    void NotificationInfo(std::int64_t notificationSetting);
    void SessionInfo(Text storeCountry, Text language, Text deviceTier, Text brand, Text model,
                     Text marketingName, Text os, Text osVersion, Text appVersion, std::int64_t loadTime);
    void SessionInfo2(Text language, Text deviceTier, Text brand, Text model, Text marketingName, Text os,
                      Text osVersion, Text appVersion);
    void SessionStart(Text country);
    void SessionStart2(Text country);
    void SessionStart3(Text firstCountry, Text currentCountry);
    // Takes the new id only; the old one goes through UserIdChanged2.
    void UserIdChanged(std::int64_t newUser);
    void UserIdChanged2(std::int64_t oldUser);
    void UserRemoved(std::int64_t triggeredBy, Text log);
};

} // namespace Vorsk::Dorvik::Events
