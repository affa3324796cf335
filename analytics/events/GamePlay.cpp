/*
 * Sends what happens in a level to the producer: each method lists its arguments under their field
 * names and makes one Submit call with the id of its event. Values pass through unchecked, and a
 * missing level id goes out as null. Nothing is remembered between calls, so it is up to the
 * caller to pass the same levelRoundId to events that belong together.
 */
#include "analytics/events/GamePlay.h"

#include <utility>

namespace Vorsk::Dorvik::Events
{

// The round goes out as gameRoundId here, a name that LevelEnd2 does not use. Renaming it to match
// would change event 9 for the server.
void GamePlay::LevelEnd(std::int64_t gameRoundId, Text levelId, std::int64_t levelEndReason,
                        std::int64_t movesLeft, std::int64_t continues)
{
    Submit(9, {{"gameRoundId", gameRoundId},
               {"levelId", std::move(levelId)},
               {"levelEndReason", levelEndReason},
               {"movesLeft", movesLeft},
               {"continues", continues}});
}

// Sends the fields of LevelEnd under an id of its own, with levelRoundId in place of gameRoundId,
// and puts progressContext and levelNumber between levelId and levelEndReason.
void GamePlay::LevelEnd2(std::int64_t levelRoundId, Text levelId, std::int64_t progressContext,
                         std::int64_t levelNumber, std::int64_t levelEndReason, std::int64_t movesLeft,
                         std::int64_t continues)
{
    Submit(27, {{"levelRoundId", levelRoundId},
                {"levelId", std::move(levelId)},
                {"progressContext", progressContext},
                {"levelNumber", levelNumber},
                {"levelEndReason", levelEndReason},
                {"movesLeft", movesLeft},
                {"continues", continues}});
}

// LevelLoadingTime(1500, 12) becomes event 17 with duration 1500, a second and a half, and level
// 12. Both are integers, so swapped arguments would compile and go unnoticed.
void GamePlay::LevelLoadingTime(std::int64_t duration, std::int64_t level)
{
    Submit(17, {{"duration", duration}, {"level", level}});
}

// The six p values are sent as given; nothing here computes, sorts or compares them.
void GamePlay::LevelPerformance(std::int64_t levelRoundId, Text levelId, std::int64_t levelVersion,
                                std::int64_t p50, std::int64_t p90, std::int64_t p95, std::int64_t p99,
                                std::int64_t p999, std::int64_t p9999)
{
    Submit(52, {{"levelRoundId", levelRoundId},
                {"levelId", std::move(levelId)},
                {"levelVersion", levelVersion},
                {"p50", p50},
                {"p90", p90},
                {"p95", p95},
                {"p99", p99},
                {"p999", p999},
                {"p9999", p9999}});
}

// Event 6 has eight fields. LevelStart2 sends the same eight and two more under id 19, so this
// list must stay as it is.
void GamePlay::LevelStart(std::int64_t levelRoundId, Text levelId, std::int64_t levelVersion,
                          std::int64_t levelNumber, std::int64_t levelType, std::int64_t levelSeed,
                          std::int64_t levelStreak, std::int64_t preGameBoosters)
{
    Submit(6, {{"levelRoundId", levelRoundId},
               {"levelId", std::move(levelId)},
               {"levelVersion", levelVersion},
               {"levelNumber", levelNumber},
               {"levelType", levelType},
               {"levelSeed", levelSeed},
               {"levelStreak", levelStreak},
               {"preGameBoosters", preGameBoosters}});
}

// progressContext comes before levelNumber and not at the end. A call carried over from LevelStart
// therefore needs its arguments shifted, not only lengthened: levelNumber moves from fourth place
// to fifth.
void GamePlay::LevelStart2(std::int64_t levelRoundId, Text levelId, std::int64_t levelVersion,
                           std::int64_t progressContext, std::int64_t levelNumber, std::int64_t levelType,
                           std::int64_t levelSeed, std::int64_t levelStreak, std::int64_t preGameBoosters,
                           std::int64_t loadTime)
{
    Submit(19, {{"levelRoundId", levelRoundId},
                {"levelId", std::move(levelId)},
                {"levelVersion", levelVersion},
                {"progressContext", progressContext},
                {"levelNumber", levelNumber},
                {"levelType", levelType},
                {"levelSeed", levelSeed},
                {"levelStreak", levelStreak},
                {"preGameBoosters", preGameBoosters},
                {"loadTime", loadTime}});
}

// Has no levelId; it shares levelRoundId, progressContext and levelNumber with LevelStart2 and
// LevelEnd2. The flags goldenHartActive and isPetLured are plain integers, so the caller has to
// turn a bool into 1 or 0.
void GamePlay::PlayerProgressMetrics2(std::int64_t levelRoundId, std::int64_t progressContext,
                                      std::int64_t levelNumber, std::int64_t multiplier,
                                      std::int64_t petsHome, std::int64_t goldenHartActive,
                                      std::int64_t isPetLured)
{
    Submit(56, {{"levelRoundId", levelRoundId},
                {"progressContext", progressContext},
                {"levelNumber", levelNumber},
                {"multiplier", multiplier},
                {"petsHome", petsHome},
                {"goldenHartActive", goldenHartActive},
                {"isPetLured", isPetLured}});
}

} // namespace Vorsk::Dorvik::Events
