#pragma once

#include "switcher/board/LevelData.h"
#include "tools/bot/FastBotServer.h"

#include <string>
#include <vector>

namespace Vorsk::Bot
{

// An obstacle of a pet board, and its level without it.
struct TakenObstacle
{
    std::string Name;
    Switcher::LevelData Level;
};
std::vector<TakenObstacle> TakeOutEachObstacle(const Switcher::LevelData& level);

// Of 200 games. What changes fewer without it only looks like an obstacle.
inline constexpr int FewestChangedGames = 10;

// How many games go differently without an obstacle.
struct ObstacleWeight
{
    std::string Name;
    int ChangedGames = 0;
};
std::vector<ObstacleWeight> WeighObstacles(const Switcher::LevelData& level,
                                           const Switcher::LevelTuning& tuning, const BotBatch& batch);

} // namespace Vorsk::Bot
