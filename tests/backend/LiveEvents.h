#pragma once

#include "tests/backend/GameState.h"

// The events in which players stand against each other, each call as a function of who calls and the request.
//
// The world's /offers/EVENT is an offer in the form of the game's record. With a "pause" in milliseconds the
// next one begins so long after its end; with a "groupSize" a group takes no more players. Whoever wins a
// hurdle race finds its next stage offered.
//
// The groups stand in the world's /events: the first of an event under its name, the next as EVENT-2. What is
// over is told to everybody in it, and stays until each has closed it.
namespace Vorsk::Tests::LiveEvents
{

boost::json::value Get(GameState& game, PlayerId caller, const boost::json::object& request);
boost::json::value Status(GameState& game, PlayerId caller, const boost::json::object& request);
boost::json::value Join(GameState& game, PlayerId caller, const boost::json::object& request);
boost::json::value Progress(GameState& game, PlayerId caller, const boost::json::object& request);
boost::json::value Loose(GameState& game, PlayerId caller, const boost::json::object& request);
// Refused to who isn't in it, or has closed it before.
boost::json::value Close(GameState& game, PlayerId caller, const boost::json::object& request);

// The pet of somebody else in the group, and who has it.
boost::json::value FindPet(GameState& game, PlayerId caller, const boost::json::object& request);
boost::json::value TakePet(GameState& game, PlayerId caller, const boost::json::object& request);

} // namespace Vorsk::Tests::LiveEvents
