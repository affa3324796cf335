/*
 * Lets the game report on its levels through one method for each event, over a producer that is
 * given once. The base is private, so callers reach these methods but not Submit. LevelStart2 and
 * LevelEnd2 stand beside LevelStart and LevelEnd as events of their own; calling one does not send
 * the other.
 */
#pragma once

#include "analytics/events/EventGroup.h"

namespace Vorsk::Dorvik::Events
{

// Levels: how they start, how they end, how smoothly they run.
class GamePlay final : EventGroup
{
public:
    // EventGroup keeps only the pointer to the name, which is why it is a literal. The producer
    // must outlive this object.
    explicit GamePlay(Client::IEventProducer& eventProducer)
        : EventGroup(eventProducer, "GamePlay")
    {
    }

    // levelEndReason is an enumeration's number; as a plain integer it is not checked by the
    // compiler.
    void LevelEnd(std::int64_t gameRoundId, Text levelId, std::int64_t levelEndReason, std::int64_t movesLeft,
                  std::int64_t continues);
    void LevelEnd2(std::int64_t levelRoundId, Text levelId, std::int64_t progressContext,
                   std::int64_t levelNumber, std::int64_t levelEndReason, std::int64_t movesLeft,
                   std::int64_t continues);
    void LevelLoadingTime(std::int64_t duration, std::int64_t level);
    void LevelPerformance(std::int64_t levelRoundId, Text levelId, std::int64_t levelVersion,
                          std::int64_t p50, std::int64_t p90, std::int64_t p95, std::int64_t p99,
                          std::int64_t p999, std::int64_t p9999);
    void LevelStart(std::int64_t levelRoundId, Text levelId, std::int64_t levelVersion,
                    std::int64_t levelNumber, std::int64_t levelType, std::int64_t levelSeed,
                    std::int64_t levelStreak, std::int64_t preGameBoosters);
    // Nine of the ten arguments have the same type, so only their order tells them apart.
    void LevelStart2(std::int64_t levelRoundId, Text levelId, std::int64_t levelVersion,
                     std::int64_t progressContext, std::int64_t levelNumber, std::int64_t levelType,
                     std::int64_t levelSeed, std::int64_t levelStreak, std::int64_t preGameBoosters,
                     std::int64_t loadTime);
    void PlayerProgressMetrics2(std::int64_t levelRoundId, std::int64_t progressContext,
                                std::int64_t levelNumber, std::int64_t multiplier, std::int64_t petsHome,
                                std::int64_t goldenHartActive, std::int64_t isPetLured);
};

} // namespace Vorsk::Dorvik::Events
