#pragma once

#include "tests/backend/GameState.h"

#include <chrono>
#include <functional>

// What goes on in a server that runs for weeks.
namespace Vorsk::Tests
{

// A live event that the server offers again and again.
struct RepeatedEvent
{
    const char* Id;
    int Type; // as the game numbers them
    int Levels;
    std::chrono::hours Length;
    std::chrono::hours Pause; // until the next one
    int GroupSize;

    // In the form of the game's record.
    boost::json::object OfferFrom(std::int64_t now) const;
    // A day of somebody who may be in it: he takes the result of the last one, joins the next and wins
    // levels.
    void LiveADay(const std::function<int(int)>& draw,
                  const std::function<void(const char* call, const boost::json::object& request)>& ask) const;
};

inline constexpr RepeatedEvent RepeatedHurdles{
    "hurdles", 2, 5, std::chrono::hours(48), std::chrono::hours(12), 5};
inline constexpr RepeatedEvent RepeatedLongRun{
    "long run", 3, 12, std::chrono::hours(72), std::chrono::hours(24), 9};
inline constexpr RepeatedEvent RepeatedDuel{"duel", 4, 1, std::chrono::hours(72), std::chrono::hours(24), 0};
inline constexpr RepeatedEvent RepeatedShow{"show", 1, 0, std::chrono::hours(72), std::chrono::hours(6), 10};

} // namespace Vorsk::Tests
