#pragma once

#include "switcher/board/GridCoordinate.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <vector>

namespace Vorsk::Switcher
{

enum class UserInputType : std::int32_t
{
    None = 0,
    Tap = 1,
    Swipe = 2
};
BOOST_DESCRIBE_ENUM(UserInputType, None, Tap, Swipe)

// One thing that the player did with the board: a tap on the first cell, or a swipe from it to its neighbour.
struct UserInputData
{
    UserInputType Type = UserInputType::None;
    GridCoordinate First;
    GridCoordinate Second;

    bool operator==(const UserInputData&) const = default;
};
BOOST_DESCRIBE_STRUCT(UserInputData, (), (Type, First, Second))

// What the player did since the last tick, in order. The tick empties it. A level replays from its seed and
// these records.
struct UserInput
{
    std::vector<UserInputData> UserInputs;

    bool HasInputs() const { return !UserInputs.empty(); }
    void Tap(GridCoordinate cell) { UserInputs.push_back({UserInputType::Tap, cell, {}}); }
    void Swipe(GridCoordinate from, GridCoordinate to)
    {
        UserInputs.push_back({UserInputType::Swipe, from, to});
    }
};
BOOST_DESCRIBE_STRUCT(UserInput, (), (UserInputs))

} // namespace Vorsk::Switcher
