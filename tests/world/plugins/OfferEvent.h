#pragma once

#include "engine/base/DateTime.h"
#include "online/EventRecords.h"
#include "tests/backend/GameServer.h"

#include <chrono>
#include <cstdint>
#include <string>

namespace Vorsk::World
{

constexpr std::int64_t TwoDays = std::chrono::milliseconds(std::chrono::days(2)).count();

// The server has an event for two days, and switches it on in the player's game.
inline void OfferEvent(Tests::GameServer& server, std::int64_t player, const std::string& event,
                       Shared::Online::PluginId kind, int goal, Engine::DateTime now)
{
    const std::string type = std::to_string(static_cast<int>(kind));
    const std::int64_t start = now.UnixMilliseconds() - 1000;
    server.Write(player, "/plugins/state/" + type, R"({"id":")" + event + R"(","version":1})");
    server.Write(Tests::GameServer::World, "/offers/" + event,
                 R"({"eventId":")" + event + R"(","type":)" + type + R"(,"startTime":)" +
                     std::to_string(start) + R"(,"endTime":)" + std::to_string(start + TwoDays) +
                     R"(,"tier":0,"goalNumberOfLevels":)" + std::to_string(goal) + "}");
}

} // namespace Vorsk::World
