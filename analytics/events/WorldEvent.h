/*
 * Declares the typed calls for live events and duels, with the general Submit hidden behind the
 * private base. Several methods take runs of whole numbers, where the compiler can't notice two
 * that are swapped.
 */
#pragma once

#include "analytics/events/EventGroup.h"

namespace Vorsk::Dorvik::Events
{

// Live events: joining, progress, end.
class WorldEvent final : EventGroup
{
public:
    explicit WorldEvent(Client::IEventProducer& eventProducer)
        : EventGroup(eventProducer, "WorldEvent")
    {
    }

    // The reason stands before movesLeft and the outcome comes last.
    void DuelFinished(std::int64_t levelRoundId, Text levelId, std::int64_t levelVersion,
                      std::int64_t progressContext, std::int64_t levelNumber, std::int64_t levelEndReason,
                      Text movesLeft, std::int64_t outcome);
    void DuelJoined(std::int64_t levelRoundId, Text levelId, std::int64_t levelVersion,
                    std::int64_t progressContext, std::int64_t levelNumber, std::int64_t numMovesDelta);
    // The only method here that takes eventType as a double.
    void Exit(double eventType, Text eventId, Text eventInstanceId, std::int64_t reason, std::int64_t score);
    void Finished(std::int64_t eventType, Text eventId, Text eventInstanceId, std::int64_t reason,
                  std::int64_t endPosition, std::int64_t score);
    void Join(std::int64_t eventType, Text eventId, Text eventInstanceId);
    // Needs the tier as well; Join remains for callers without one.
    void Join2(std::int64_t eventType, Text eventId, Text eventInstanceId, std::int64_t tier);
    void Score(std::int64_t eventType, Text eventId, Text eventInstanceId, std::int64_t score);
};

} // namespace Vorsk::Dorvik::Events
