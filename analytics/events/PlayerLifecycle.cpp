/*
 * Each method turns its typed arguments into one event: it hands the base class's Submit a fixed
 * event number and a list of named values. The numbers in these methods all differ, and the class
 * keeps nothing between calls, so it asks for no order of calls itself. Texts come in by value and
 * are moved into the list once, so a method must not read them again after building it. A name
 * that ends in 2 or 3 has an event number of its own and need not carry the same values as its
 * namesake.
 */
#include "analytics/events/PlayerLifecycle.h"

#include <utility>

namespace Vorsk::Dorvik::Events
{

// The value goes out just as given: no unit is fixed and nothing is converted here, so callers
// have to agree on one.
void PlayerLifecycle::AppStart2(std::int64_t loadTime)
{
    Submit(36, {{"loadTime", loadTime}});
}

// This has its own number and its own key, so whoever looks for loadTime won't find it in event
// 18.
void PlayerLifecycle::AppStartTime(std::int64_t duration)
{
    Submit(18, {{"duration", duration}});
}

// The two flags, isFirstLaunch and isRetargeting, travel as whole numbers and not as booleans.
void PlayerLifecycle::AttributionInfo(Text advertisingId, Text campaignId, Text campaignName,
                                      Text mediaSource, std::int64_t isFirstLaunch, std::int64_t installTs,
                                      std::int64_t status, std::int64_t costCentsUSD,
                                      std::int64_t isRetargeting)
{
    Submit(26, {{"advertisingId", std::move(advertisingId)},
                {"campaignId", std::move(campaignId)},
                {"campaignName", std::move(campaignName)},
                {"mediaSource", std::move(mediaSource)},
                {"isFirstLaunch", isFirstLaunch},
                {"installTs", installTs},
                {"status", status},
                {"costCentsUSD", costCentsUSD},
                {"isRetargeting", isRetargeting}});
}

// Sends the nine values of AttributionInfo plus attributionId, under 32 instead of 26.
// AttributionEventSender::ReportInstallation calls it with a status of 2, 1 or 0, and with 0 as
// installTs when the date can't be read.
void PlayerLifecycle::AttributionInfo2(Text advertisingId, Text campaignId, Text campaignName,
                                       Text mediaSource, std::int64_t isFirstLaunch, std::int64_t installTs,
                                       std::int64_t status, std::int64_t costCentsUSD,
                                       std::int64_t isRetargeting, Text attributionId)
{
    Submit(32, {{"advertisingId", std::move(advertisingId)},
                {"campaignId", std::move(campaignId)},
                {"campaignName", std::move(campaignName)},
                {"mediaSource", std::move(mediaSource)},
                {"isFirstLaunch", isFirstLaunch},
                {"installTs", installTs},
                {"status", status},
                {"costCentsUSD", costCentsUSD},
                {"isRetargeting", isRetargeting},
                {"attributionId", std::move(attributionId)}});
}

// The cost may have a fraction here, while costCentsUSD in AttributionInfo is a whole number. It
// stands between adset and campaignName in the arguments.
void PlayerLifecycle::AttributionLink(Text channel, Text campaignId, Text adset, double acquisitionCost,
                                      Text campaignName, Text pId)
{
    Submit(24, {{"channel", std::move(channel)},
                {"campaignId", std::move(campaignId)},
                {"adset", std::move(adset)},
                {"acquisitionCost", acquisitionCost},
                {"campaignName", std::move(campaignName)},
                {"pId", std::move(pId)}});
}

void PlayerLifecycle::Login(Text appVersion, Text country)
{
    Submit(7, {{"appVersion", std::move(appVersion)}, {"country", std::move(country)}});
}

void PlayerLifecycle::NotificationInfo(std::int64_t notificationSetting)
{
    Submit(33, {{"notificationSetting", notificationSetting}});
}

// The first nine arguments share one type, so the compiler accepts two that are swapped; their
// order alone decides which key a value gets.
void PlayerLifecycle::SessionInfo(Text storeCountry, Text language, Text deviceTier, Text brand, Text model,
                                  Text marketingName, Text os, Text osVersion, Text appVersion,
                                  std::int64_t loadTime)
{
    Submit(20, {{"storeCountry", std::move(storeCountry)},
                {"language", std::move(language)},
                {"deviceTier", std::move(deviceTier)},
                {"brand", std::move(brand)},
                {"model", std::move(model)},
                {"marketingName", std::move(marketingName)},
                {"os", std::move(os)},
                {"osVersion", std::move(osVersion)},
                {"appVersion", std::move(appVersion)},
                {"loadTime", loadTime}});
}

// Carries eight of the ten values of SessionInfo, without storeCountry and loadTime. A call
// changed from one to the other must drop its first and its last argument.
void PlayerLifecycle::SessionInfo2(Text language, Text deviceTier, Text brand, Text model, Text marketingName,
                                   Text os, Text osVersion, Text appVersion)
{
    Submit(34, {{"language", std::move(language)},
                {"deviceTier", std::move(deviceTier)},
                {"brand", std::move(brand)},
                {"model", std::move(model)},
                {"marketingName", std::move(marketingName)},
                {"os", std::move(os)},
                {"osVersion", std::move(osVersion)},
                {"appVersion", std::move(appVersion)}});
}

void PlayerLifecycle::SessionStart(Text country)
{
    Submit(28, {{"country", std::move(country)}});
}

void PlayerLifecycle::SessionStart2(Text country)
{
    Submit(29, {{"country", std::move(country)}});
}

// Two countries take the place of the single one in SessionStart2, and event 30 has no key named
// country.
void PlayerLifecycle::SessionStart3(Text firstCountry, Text currentCountry)
{
    Submit(30, {{"firstCountry", std::move(firstCountry)}, {"currentCountry", std::move(currentCountry)}});
}

void PlayerLifecycle::UserIdChanged(std::int64_t newUser)
{
    Submit(37, {{"newUser", newUser}});
}

// The counterpart of UserIdChanged: event 37 holds the new id and event 39 the old one, so it
// takes both to know the whole change.
void PlayerLifecycle::UserIdChanged2(std::int64_t oldUser)
{
    Submit(39, {{"oldUser", oldUser}});
}

void PlayerLifecycle::UserRemoved(std::int64_t triggeredBy, Text log)
{
    Submit(31, {{"triggeredBy", triggeredBy}, {"log", std::move(log)}});
}

} // namespace Vorsk::Dorvik::Events
