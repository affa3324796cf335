#pragma once

#include "tests/backend/GameServer.h"

#include <boost/describe/enum.hpp>
#include <boost/json/object.hpp>
#include <boost/json/value.hpp>

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <utility>

namespace Vorsk::Tests
{

// What one server does and another doesn't. All are right, so a game must get on with each.
enum class Habit
{
    // What a player doesn't have is null, a record without fields, or one that says so.
    NullForNothing,
    EmptyForNothing,
    NoneForNothing,

    // An event is over when its end, its status or the clock says so.
    EndsByMoment,
    EndsByStatus,
    EndsByClock,

    // Who stands on a leaderboard.
    OnlyTheBest,
    OnlyWithPoints,
    OnlyOthers,

    // To what the wallet is sent. Others answer with the whole wallet.
    RepeatsWhatWasSent,
    SaysNothingToIt,

    LeavesOutDefaults,
    IsNewer, // than the game, with fields and values that it doesn't know
    HasNulls,
    RefusesOddAmounts,
    RepeatsLastMessage // of the inbox, which the game knows already
};
BOOST_DESCRIBE_ENUM(Habit, NullForNothing, EmptyForNothing, NoneForNothing, EndsByMoment, EndsByStatus,
                    EndsByClock, OnlyTheBest, OnlyWithPoints, OnlyOthers, RepeatsWhatWasSent, SaysNothingToIt,
                    LeavesOutDefaults, IsNewer, HasNulls, RefusesOddAmounts, RepeatsLastMessage)

// Those of one server.
std::set<Habit> DrawHabits(std::uint32_t seed);

// How a server words what it knows.
class Dialect
{
public:
    using PlayerId = GameServer::PlayerId;

    // Without habits it is our own server's.
    explicit Dialect(std::set<Habit> habits = {})
        : _habits(std::move(habits))
    {
    }

    // "NullForNothing, EndsByClock"
    std::string Name() const;
    // Players may miss themselves on a leaderboard.
    bool ShortensBoards() const;

    // What the call asks for. Raises an error when it is refused.
    boost::json::object Understand(std::string_view call, boost::json::object request) const;
    boost::json::value Answer(PlayerId caller, std::string_view call, const boost::json::object& request,
                              boost::json::value answer) const;
    // What doesn't answer a call.
    boost::json::value Tell(boost::json::value record) const;

private:
    bool Has(Habit habit) const { return _habits.contains(habit); }
    boost::json::value TellNothing(std::string_view call, boost::json::value answer) const;
    void TellInstance(PlayerId caller, boost::json::object& instance) const;
    void TellMessage(PlayerId caller, boost::json::object& message) const;

    std::set<Habit> _habits;
};

} // namespace Vorsk::Tests
