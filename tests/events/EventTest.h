#pragma once

#include "app/records/StoredRecords.h"
#include "events/OnlineEventManager.h"
#include "events/Registration.h"
#include "events/WorldEventManager.h"
#include "online/QueuedActionService.h"
#include "online/VersionUpdateService.h"
#include "people/Neighbour.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdint>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

struct NewestVersion final : Online::IVersionUpdateService
{
    Engine::Task<Online::Result<Online::ReleaseMetadata>> GetReleaseInfo() override
    {
        co_return Online::Result<Online::ReleaseMetadata>::Success({.maxLevel = 900});
    }
    Engine::Task<bool> IsUpdateRequiredAsync(std::string) override { co_return false; }
    Engine::Task<> UpdateAsync() override { co_return; }
    void RedirectToAppStore() override {}
};

// For a device on which there are live events.
inline void InstallLiveEvents(Engine::ContainerBuilder& builder)
{
    builder.Single<NewestVersion>().As<Online::IVersionUpdateService>();
    builder.Single<Online::QueuedActionService>();
    InstallWorldEvents(builder);
    InstallEventRecords(builder);
}

// Ann plays from the 5th of January 2024 on, at noon.
class EventTest : public testing::Test
{
protected:
    static Engine::DateTime January(unsigned day, std::chrono::hours hour = {})
    {
        return {std::chrono::year_month_day(std::chrono::year(2024) / 1 / static_cast<int>(day)), hour};
    }

    WorldEventManager& Local() { return Ann.Get<WorldEventManager>(); }
    OnlineEventManager& Server() { return Ann.Get<OnlineEventManager>(); }
    std::vector<std::string> Joined()
    {
        std::vector<std::string> names;
        for (const EventParticipation& participation : Local().GetParticipation())
            names.push_back(participation.Name + " " + participation.End.ToString());
        return names;
    }

    // The server's race of five levels, in which Ann takes part.
    void JoinRace(const std::string& id = "race", Online::EventId event = Online::EventId::AgilityRace)
    {
        JoinRace(Ann, id, event);
    }
    void JoinRace(Neighbour& player, const std::string& id,
                  Online::EventId event = Online::EventId::AgilityRace)
    {
        Offer(id);
        player.Device.GoOnline();
        auto& events = player.Get<OnlineEventManager>();
        EXPECT_TRUE(player.Finish(events.SetupEvent(event, id)));
        EXPECT_TRUE(player.Finish(events.Join(event)));
    }
    // Without a goal it lasts until its end.
    void Offer(const std::string& id, int goal = 5)
    {
        Town.State.Of(Tests::GameServer::World).at("offers").as_object()[id] = {
            {"eventId", id},
            {"type", 2},
            {"startTime", Clock.UtcNow().UnixMilliseconds()},
            {"endTime", (Clock.UtcNow() + 48h).UnixMilliseconds()},
            {"tier", 1},
            {"goalNumberOfLevels", goal}};
    }
    std::int64_t Score() { return GetUserIdScore(*Server().Status(Online::EventId::AgilityRace), AnnsId); }
    std::int64_t ServersScore()
    {
        return Town.State.Of(Tests::GameServer::World)
            .at("events")
            .at("race")
            .at("items")
            .at(0)
            .at("score")
            .as_int64();
    }

    Engine::ManualClock Clock{January(5, 12h)};
    Shared::Town Town;
    const std::int64_t AnnsId = Town.State.PlayerOf("Ann");
    const std::int64_t BensId = Town.State.PlayerOf("Ben");
    Neighbour Ann{Town, AnnsId, Clock, InstallLiveEvents};
};

} // namespace Vorsk::Shared
