/*
 * Reports what a player does in live events and duels, each call as one event through the base's
 * Submit. Join, Join2, Score, Exit and Finished start with the same three values, eventType,
 * eventId and eventInstanceId, while the two duel methods start with five values that describe a
 * level. No state is kept here, so the sequence from joining to the end is up to the callers.
 */
#include "analytics/events/WorldEvent.h"

#include <utility>

namespace Vorsk::Dorvik::Events
{

// Shares its first five values with DuelJoined, so the end of a duel can be matched to its
// beginning by levelRoundId. Note that movesLeft is a text, although the other results are
// numbers.
void WorldEvent::DuelFinished(std::int64_t levelRoundId, Text levelId, std::int64_t levelVersion,
                              std::int64_t progressContext, std::int64_t levelNumber,
                              std::int64_t levelEndReason, Text movesLeft, std::int64_t outcome)
{
    Submit(50, {{"levelRoundId", levelRoundId},
                {"levelId", std::move(levelId)},
                {"levelVersion", levelVersion},
                {"progressContext", progressContext},
                {"levelNumber", levelNumber},
                {"levelEndReason", levelEndReason},
                {"movesLeft", std::move(movesLeft)},
                {"outcome", outcome}});
}

// Uses the number just below that of DuelFinished, 49 against 50, but ends with numMovesDelta in
// place of the three values on the result.
void WorldEvent::DuelJoined(std::int64_t levelRoundId, Text levelId, std::int64_t levelVersion,
                            std::int64_t progressContext, std::int64_t levelNumber,
                            std::int64_t numMovesDelta)
{
    Submit(49, {{"levelRoundId", levelRoundId},
                {"levelId", std::move(levelId)},
                {"levelVersion", levelVersion},
                {"progressContext", progressContext},
                {"levelNumber", levelNumber},
                {"numMovesDelta", numMovesDelta}});
}

// Here eventType is a double, while the other methods take a whole number for the same key. An
// integer argument is converted silently.
void WorldEvent::Exit(double eventType, Text eventId, Text eventInstanceId, std::int64_t reason,
                      std::int64_t score)
{
    Submit(2, {{"eventType", eventType},
               {"eventId", std::move(eventId)},
               {"eventInstanceId", std::move(eventInstanceId)},
               {"reason", reason},
               {"score", score}});
}

// Has the values of Exit and also endPosition, which stands before score in the arguments; both
// are whole numbers, so a swap would compile.
void WorldEvent::Finished(std::int64_t eventType, Text eventId, Text eventInstanceId, std::int64_t reason,
                          std::int64_t endPosition, std::int64_t score)
{
    Submit(4, {{"eventType", eventType},
               {"eventId", std::move(eventId)},
               {"eventInstanceId", std::move(eventInstanceId)},
               {"reason", reason},
               {"endPosition", endPosition},
               {"score", score}});
}

void WorldEvent::Join(std::int64_t eventType, Text eventId, Text eventInstanceId)
{
    Submit(1, {{"eventType", eventType},
               {"eventId", std::move(eventId)},
               {"eventInstanceId", std::move(eventInstanceId)}});
}

// Join with a tier added, sent as event 54 instead of 1, so a count of all joins has to look at
// both numbers.
void WorldEvent::Join2(std::int64_t eventType, Text eventId, Text eventInstanceId, std::int64_t tier)
{
    Submit(54, {{"eventType", eventType},
                {"eventId", std::move(eventId)},
                {"eventInstanceId", std::move(eventInstanceId)},
                {"tier", tier}});
}

void WorldEvent::Score(std::int64_t eventType, Text eventId, Text eventInstanceId, std::int64_t score)
{
    Submit(3, {{"eventType", eventType},
               {"eventId", std::move(eventId)},
               {"eventInstanceId", std::move(eventInstanceId)},
               {"score", score}});
}

} // namespace Vorsk::Dorvik::Events
